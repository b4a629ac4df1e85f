/*
 * Turns the bytes of table files into DataTable objects, keeps them in one dictionary by name and
 * answers look-ups by table, row key and column. LoadTable reads the header, lets DataTable.Load
 * take the remaining lines from the same TableText and only then stores the result. The typed
 * getters end in Read, which finds the table through GetTable and leaves the matching of row,
 * column and type to DataTable.Read. GetTable remembers the table it found last, so code that
 * changes the dictionary must also reset that memory. Look-ups in a table not yet loaded give
 * null, or false and a default.
 */
namespace Meridel;

/// <summary>Reads the game's tables and keeps them by name.</summary>
public sealed class DataTableManager
{
    private readonly Dictionary<string, DataTable> _dataTableList = [];
    private DataTable? _lastTable; // of two look-ups in a row, the second is mostly in the same table

    public static DataTableManager Instance { get; } = new();

    /// <summary>Reads a table and keeps it under its name. One that cannot be read leaves the earlier one in place.</summary>
    public void LoadTable(string name, byte[] data)
    {
        using var lines = new TableText(data);
        if (!TableHeader.TryRead(lines, out var header))
        {
            Repo.LogError(ELogType.Load, $"Table Format Error: {name}");
        }
        else if (header.Names.Length != header.Types.Length)
        {
            // Names and types are paired by position, so a header with unequal counts is refused
            // before Define builds columns from it.
            Repo.LogError(
                $"Load table failed, {name}, column name count({header.Names.Length}) and type count({header.Types.Length}) not equal.");
        }
        else if (header.IndexColumn < 0)
        {
            Repo.LogError($"数据表没有索引列 {name}。(第一行带感叹号 ! 的视为索引列)");
        }
        else
        {
            // TryRead has already taken the header from lines, so Load goes on with the first row.
            // ShapeOf picks the record class by table name; with null the rows keep plain values
            // only.
            var table = new DataTable(header.Define(name));
            table.Load(lines, CTableDataMng.ShapeOf(name));
            // Stored only after Load has returned, so an exception on the way keeps the earlier
            // table. Bad rows do not count as failure: a table that lost every row still replaces
            // the earlier one.
            _dataTableList[name] = table;
            // The remembered table may be the one just replaced. GetTable asks it before the
            // dictionary, so without this reset it would go on handing out the old rows.
            _lastTable = null;
        }
    }

    /// <summary>Reads a table with records of this class, without keeping it; null when that fails.</summary>
    public DataTable? CreateTableByData(string name, Type rowObjectType, byte[] data)
    {
        using var lines = new TableText(data);
        // A missing header gives null without a log entry here; the two later failures are logged.
        if (!TableHeader.TryRead(lines, out var header))
            return null;

        if (header.Names.Length != header.Types.Length)
        {
            Repo.LogError($"Load table failed, {name}, column name and type count not equal.");
            return null;
        }

        if (header.IndexColumn < 0)
        {
            Repo.LogError($"数据表没有索引列 {name}。");
            return null;
        }

        // Neither the dictionary nor _lastTable is touched, so GetTable does not find this table.
        // The caller's class is used even if ShapeOf would give another for the name.
        var table = new DataTable(header.Define(name));
        table.Load(lines, new RecordShape(rowObjectType));
        return table;
    }

    public DataTable? GetTable(string? tableName)
    {
        // Works only while a table's define carries the same name as its dictionary key, which is
        // why LoadTable passes one name to both.
        if (_lastTable is { } last && last.GetDefine().GetTableName() == tableName)
            return last;

        // A miss leaves _lastTable as it was, so asking for an unknown table does not cost the
        // next look-up its shortcut. A null name must be caught here because the dictionary would
        // throw on it.
        return tableName is not null && _dataTableList.TryGetValue(tableName, out var table) ? _lastTable = table : null;
    }

    /// <summary>
    /// Gives the kept record itself, so a change to it is seen by later readers. Null also when the
    /// table's rows have no record class.
    /// </summary>
    public object? GetRowData(string? tableName, int index) => GetTable(tableName)?.GetRowData(index);
    public Dictionary<int, Row>? GetData(string? tableName) => GetTable(tableName)?.GetData();

    /// <summary>
    /// The type asked for must be the column's own, since nothing is converted: an int read from a
    /// Short column gives false and -1, even if the cell holds 5.
    /// </summary>
    public bool GetData(string? tableName, string? index, string columnName, out bool data) =>
        Read(tableName, index, columnName, CellType.Bool, out data);
    public bool GetData(string? tableName, string? index, string columnName, out int data) =>
        Read(tableName, index, columnName, CellType.Int, out data);
    public bool GetData(string? tableName, string? index, string columnName, out uint data) =>
        Read(tableName, index, columnName, CellType.UInt, out data);
    public bool GetData(string? tableName, string? index, string columnName, out short data) =>
        Read(tableName, index, columnName, CellType.Short, out data);
    public bool GetData(string? tableName, string? index, string columnName, out ushort data) =>
        Read(tableName, index, columnName, CellType.UShort, out data);
    public bool GetData(string? tableName, string? index, string columnName, out byte data) =>
        Read(tableName, index, columnName, CellType.Byte, out data);
    public bool GetData(string? tableName, string? index, string columnName, out sbyte data) =>
        Read(tableName, index, columnName, CellType.SByte, out data);
    public bool GetData(string? tableName, string? index, string columnName, out long data) =>
        Read(tableName, index, columnName, CellType.Long, out data);
    public bool GetData(string? tableName, string? index, string columnName, out ulong data) =>
        Read(tableName, index, columnName, CellType.ULong, out data);
    public bool GetData(string? tableName, string? index, string columnName, out float data) =>
        Read(tableName, index, columnName, CellType.Float, out data);
    public bool GetData(string? tableName, string? index, string columnName, out string data) =>
        Read(tableName, index, columnName, CellType.String, out data);

    /// <summary>For scripts, which name no type: the value comes in its column's own. Null when there is no such column.</summary>
    public bool GetData(string? tableName, string? index, string columnName, out object? data)
    {
        // Stands for an unknown table. Once the table is found, its own GetData overwrites this,
        // with the column's default if only the row is missing.
        data = null;
        return GetTable(tableName) is { } table && table.GetData(index, columnName, out data);
    }

    /// <summary>
    /// These forms drop the success flag, so a missing value looks like a real one: GetDataInt
    /// gives -1 and GetDataUInt 0 for an unknown table, row or column.
    /// </summary>
    public bool GetDataBool(string? tableName, string? index, string columnName) => Read(tableName, index, columnName, CellType.Bool);
    public int GetDataInt(string? tableName, string? index, string columnName) => Read(tableName, index, columnName, CellType.Int);
    public uint GetDataUInt(string? tableName, string? index, string columnName) => Read(tableName, index, columnName, CellType.UInt);
    public short GetDataShort(string? tableName, string? index, string columnName) => Read(tableName, index, columnName, CellType.Short);
    public ushort GetDataUShort(string? tableName, string? index, string columnName) =>
        Read(tableName, index, columnName, CellType.UShort);
    public byte GetDataByte(string? tableName, string? index, string columnName) => Read(tableName, index, columnName, CellType.Byte);
    public sbyte GetDataSByte(string? tableName, string? index, string columnName) => Read(tableName, index, columnName, CellType.SByte);
    public long GetDataLong(string? tableName, string? index, string columnName) => Read(tableName, index, columnName, CellType.Long);
    public ulong GetDataULong(string? tableName, string? index, string columnName) => Read(tableName, index, columnName, CellType.ULong);
    public float GetDataFloat(string? tableName, string? index, string columnName) => Read(tableName, index, columnName, CellType.Float);
    public string GetDataString(string? tableName, string? index, string columnName) =>
        Read(tableName, index, columnName, CellType.String);

    private bool Read<T>(string? tableName, string? index, string columnName, CellType<T> type, out T data)
    {
        // Set first because the call after && is skipped when there is no table. A null index
        // means key 0, a negative one finds nothing, and text that is no number raises an
        // exception, but only once the table is found.
        data = type.Missing;
        return GetTable(tableName) is { } table && table.Read(index, columnName, type, out data);
    }

    private T Read<T>(string? tableName, string? index, string columnName, CellType<T> type)
    {
        Read(tableName, index, columnName, type, out var data);
        return data;
    }
}
