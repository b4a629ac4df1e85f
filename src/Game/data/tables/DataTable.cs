using System.Globalization;
using System.Text;

namespace Meridel;

/// <summary>A loaded table: its rows by key, in the order in which the keys first appear.</summary>
public sealed class DataTable(DataTableDefine define)
{
    private const int HeaderLines = 3;

    private readonly Dictionary<int, Row> _tableData = [];
    private Row? _lastRow; // battle code asks for the same row again and again

    public DataTableDefine GetDefine() => define;
    public Dictionary<int, Row> GetData() => _tableData;

    /// <summary>The record of a row, null when there is no such row.</summary>
    public object? GetRowData(int index) => GetRow(index)?.GetStructData();

    public Row? GetRow(int index)
    {
        if (_lastRow is { } last && last.Index == index)
            return last;

        return _tableData.TryGetValue(index, out var row) ? _lastRow = row : null;
    }

    /// <summary>A single value. The key is a number as text.</summary>
    public object? GetData(string? szIndex, int columnIndex)
    {
        var index = szIndex is null ? 0 : int.Parse(szIndex, CultureInfo.InvariantCulture);
        return index < 0 ? null : GetRow(index)?.GetColData(columnIndex);
    }

    public bool GetData(string? szIndex, string columnName, out bool data) => Read(szIndex, columnName, CellType.Bool, out data);
    public bool GetData(string? szIndex, string columnName, out int data) => Read(szIndex, columnName, CellType.Int, out data);
    public bool GetData(string? szIndex, string columnName, out uint data) => Read(szIndex, columnName, CellType.UInt, out data);
    public bool GetData(string? szIndex, string columnName, out short data) => Read(szIndex, columnName, CellType.Short, out data);
    public bool GetData(string? szIndex, string columnName, out ushort data) => Read(szIndex, columnName, CellType.UShort, out data);
    public bool GetData(string? szIndex, string columnName, out byte data) => Read(szIndex, columnName, CellType.Byte, out data);
    public bool GetData(string? szIndex, string columnName, out sbyte data) => Read(szIndex, columnName, CellType.SByte, out data);
    public bool GetData(string? szIndex, string columnName, out long data) => Read(szIndex, columnName, CellType.Long, out data);
    public bool GetData(string? szIndex, string columnName, out ulong data) => Read(szIndex, columnName, CellType.ULong, out data);
    public bool GetData(string? szIndex, string columnName, out float data) => Read(szIndex, columnName, CellType.Float, out data);
    public bool GetData(string? szIndex, string columnName, out string data) => Read(szIndex, columnName, CellType.String, out data);

    /// <summary>For scripts, which name no type: the value comes in its column's own. Null when there is no such column.</summary>
    public bool GetData(string? szIndex, string columnName, out object? data)
    {
        var column = define.GetColumnIndex(columnName);
        var value = GetData(szIndex, column);
        data = value ?? (column < 0 ? null : CellType.Of(define.GetColumnType(column)).Default);
        return value is not null;
    }

    public bool GetDataBool(string? szIndex, string columnName) => Read(szIndex, columnName, CellType.Bool);
    public int GetDataInt(string? szIndex, string columnName) => Read(szIndex, columnName, CellType.Int);
    public uint GetDataUInt(string? szIndex, string columnName) => Read(szIndex, columnName, CellType.UInt);
    public short GetDataShort(string? szIndex, string columnName) => Read(szIndex, columnName, CellType.Short);
    public ushort GetDataUShort(string? szIndex, string columnName) => Read(szIndex, columnName, CellType.UShort);
    public byte GetDataByte(string? szIndex, string columnName) => Read(szIndex, columnName, CellType.Byte);
    public sbyte GetDataSByte(string? szIndex, string columnName) => Read(szIndex, columnName, CellType.SByte);
    public long GetDataLong(string? szIndex, string columnName) => Read(szIndex, columnName, CellType.Long);
    public ulong GetDataULong(string? szIndex, string columnName) => Read(szIndex, columnName, CellType.ULong);
    public float GetDataFloat(string? szIndex, string columnName) => Read(szIndex, columnName, CellType.Float);
    public string GetDataString(string? szIndex, string columnName) => Read(szIndex, columnName, CellType.String);

    /// <summary>Fills the table anew from all its lines, of which the first three are its header.</summary>
    public void Load(string[] rowDataList) => Load(rowDataList, CTableDataMng.ShapeOf(define.GetTableName()));

    /// <summary>The same, with records of this class.</summary>
    public void Load(Type rowObjectType, string[] rowDataList) => Load(rowDataList, new RecordShape(rowObjectType));

    /// <summary>Fills the table from the lines after its header. A bad row costs itself alone.</summary>
    /// <param name="record">The class of the rows, null for plain ones.</param>
    internal void Load(TableText lines, RecordShape? record)
    {
        _tableData.Clear();
        _lastRow = null;
        _tableData.EnsureCapacity(lines.LineCount);
        var cells = new int[define.CellNum + 1];
        while (lines.Next(out var text))
        {
            var row = new Row(record);
            try
            {
                if (row.ParseString(new TableLine(text, cells), define))
                    _tableData[row.Index] = row;
            }
            catch (Exception e)
            {
                Repo.LogError($"{e.Message}::::Parse row failed, 数据表:{define.GetTableName()}, 行:{text}");
            }
        }
    }

    private void Load(string[] lines, RecordShape? record)
    {
        var text = string.Join("\r\n", lines[Math.Min(HeaderLines, lines.Length)..]);
        using var rows = new TableText(Encoding.UTF8.GetBytes(text));
        Load(rows, record);
    }

    /// <summary>A value of exactly this type. For any other, false and what stands for a missing one.</summary>
    internal bool Read<T>(string? szIndex, string columnName, CellType<T> type, out T data)
    {
        var value = GetData(szIndex, define.GetColumnIndex(columnName));
        data = value is T known ? known : type.Missing;
        return value is T;
    }

    private T Read<T>(string? szIndex, string columnName, CellType<T> type)
    {
        Read(szIndex, columnName, type, out var data);
        return data;
    }
}
