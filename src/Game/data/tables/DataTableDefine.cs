namespace Meridel;

/// <summary>The header of a table: its name and columns.</summary>
/// <param name="columnNum">How many columns to make room for.</param>
public sealed class DataTableDefine(string tableName, int indexColumn, int columnNum)
{
    private readonly List<ColumnDefine> _columnList = new(columnNum);
    private readonly Dictionary<string, ColumnDefine> _columnDict = new(columnNum);
    private int _cells;

    /// <param name="tableFile">Not used.</param>
    public DataTableDefine(string tableName, string? tableFile, int indexColumn, int columnNum)
        : this(tableName, indexColumn, columnNum) { }

    /// <summary>Each has the table keyword of its name, and the same in lower case.</summary>
    public enum ColumnType { None, Bool, Int, UInt, Short, UShort, Byte, SByte, Long, ULong, Float, String }

    /// <summary>A column. Its index counts the usable ones; its cell is the place in a line.</summary>
    public sealed record ColumnDefine(string ColumnName, ColumnType ColumnType, int ColumnIndex, int Cell);

    internal List<ColumnDefine> Columns => _columnList;

    /// <summary>How many cells a whole line has.</summary>
    internal int CellNum => Math.Max(_cells, indexColumn + 1);

    public static ColumnType ParseColumnType(string? columnType) => columnType switch
    {
        "bool" or "Bool" => ColumnType.Bool,
        "int" or "Int" => ColumnType.Int,
        "uint" or "UInt" => ColumnType.UInt,
        "short" or "Short" => ColumnType.Short,
        "ushort" or "UShort" => ColumnType.UShort,
        "byte" or "Byte" => ColumnType.Byte,
        "sbyte" or "SByte" => ColumnType.SByte,
        "long" or "Long" => ColumnType.Long,
        "ulong" or "ULong" => ColumnType.ULong,
        "float" or "Float" => ColumnType.Float,
        "string" or "String" => ColumnType.String,
        _ => ColumnType.None,
    };

    public string GetTableName() => tableName;
    public int GetIndexColumn() => indexColumn;
    public int GetColumnNum() => _columnList.Count;

    /// <summary>-1 when there is none of this name.</summary>
    public int GetColumnIndex(string columnName) => _columnDict.GetValueOrDefault(columnName)?.ColumnIndex ?? -1;
    public ColumnType GetColumnType(string columnName) => _columnDict.GetValueOrDefault(columnName)?.ColumnType ?? ColumnType.None;
    public ColumnType GetColumnType(int columnNum) =>
        (uint)columnNum < (uint)_columnList.Count ? _columnList[columnNum].ColumnType : ColumnType.None;

    /// <summary>Adds the column of the next cell. One of an unknown type is passed over.</summary>
    public bool AddColumn(string columnName, string columnType)
    {
        var cell = _cells++;
        var type = ParseColumnType(columnType);
        if (type == ColumnType.None)
        {
            Repo.LogError($"Invalid column type, tableName:{tableName}, columnName:{columnName}, columnType:{columnType}.");
            return false;
        }

        var column = new ColumnDefine(columnName, type, _columnList.Count, cell);
        _columnList.Add(column);
        _columnDict.TryAdd(columnName, column);
        return true;
    }
}
