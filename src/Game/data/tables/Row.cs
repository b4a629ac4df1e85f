/*
 * Holds one parsed line of a table, as a record object, as an array of boxed values, or both.
 * ParseString fills the record first and adds the plain array only when the table has more columns
 * than the record has properties; without a record class it fills the array alone. GetColData then
 * reads from the array if there is one, otherwise from the record's properties. A row that failed
 * to parse may be partly filled, so callers must heed the result, as DataTable.Load does by
 * storing only rows that gave true.
 */
namespace Meridel;

/// <summary>
/// A row of a table: its record, and its plain values where the table has no record class or more columns than that.
/// </summary>
public sealed class Row
{
    private readonly RecordShape? _shape;
    private readonly object? _structData;
    private object?[]? _plainData;

    internal Row(RecordShape? shape = null)
    {
        _shape = shape;
        // Made before any cell is read, so the record exists even if parsing fails later, with its
        // properties as the constructor left them.
        _structData = shape?.Create();
    }

    /// <summary>The row's key; -1 until it is read.</summary>
    public int Index { get; private set; } = -1;

    public object? GetStructData() => _structData;
    public object?[]? GetPlainData() => _plainData;

    /// <summary>The value of a column, null when the row has none there.</summary>
    public object? GetColData(int column)
    {
        // The array covers all usable columns, so it goes first: with 5 columns and 3 properties,
        // column 4 exists only there. It is filled separately, so later changes to the record do
        // not show in it. The cast to uint also turns away -1, which GetColumnIndex gives for an
        // unknown name.
        if (_plainData is { } plain)
            return (uint)column < (uint)plain.Length ? plain[column] : null;

        return _shape is { } shape && (uint)column < (uint)shape.Columns.Length
            ? shape.Columns[column].Get(_structData!)
            : null;
    }

    public bool ParseString(string rawData, DataTableDefine tableDefine) => ParseString(Cut(rawData, tableDefine), tableDefine);

    /// <summary>Fills the record alone; false for a row that has none.</summary>
    public bool ParseStringStructData(string rawData, DataTableDefine tableDefine) =>
        _shape is not null && ParseStringStructData(Cut(rawData, tableDefine), tableDefine, _shape);

    /// <summary>Fills the plain values alone.</summary>
    public bool ParseStringPlainData(string rawData, DataTableDefine tableDefine) =>
        ParseStringPlainData(Cut(rawData, tableDefine), tableDefine);

    /// <summary>Reads the row. A bad cell is logged and gives false; a key that is no number raises an exception.</summary>
    internal bool ParseString(in TableLine line, DataTableDefine define)
    {
        if (_shape is null)
            return ParseStringPlainData(line, define);

        // The record step refuses more properties than columns, so unequal counts here mean extra
        // columns. Only then is the line parsed a second time, into plain values.
        return ParseStringStructData(line, define, _shape)
            && (_shape.Columns.Length == define.GetColumnNum() || ParseStringPlainData(line, define));
    }

    /// <summary>
    /// Each call gets its own array, whereas DataTable.Load uses one for all its lines. It must
    /// have one place more than the line has cells.
    /// </summary>
    private static TableLine Cut(string line, DataTableDefine define) => new(line, new int[define.CellNum + 1]);

    private bool ParseStringStructData(in TableLine line, DataTableDefine define, RecordShape shape)
    {
        var table = define.GetTableName();
        if (define.GetIndexColumn() >= line.Count)
        {
            Repo.LogError($"Parse row failed, 无效的索引列, 表:{table}, 索引列:{define.GetIndexColumn()}.");
            return false;
        }

        // Outside the try, so a bad key reaches the caller as an exception. Set before the checks
        // below, so that their messages can name the row.
        Index = CellType.Int.Parser(line[define.GetIndexColumn()]);
        var columns = define.Columns;
        var fields = shape.Columns;
        // AddColumn numbers cells in rising order, so the last column lies furthest right and
        // testing it covers the others. With usable columns in cells 0 and 2, a line of two cells
        // fails.
        if (columns.Count > 0 && columns[^1].Cell >= line.Count)
        {
            Repo.LogError($"Parse row failed, 列数不足, 表:{table}, 索引:{Index}.");
            return false;
        }

        if (fields.Length == 0)
        {
            Repo.LogError($"Parse row failed, 解析行结构体失败, 表:{table}, 需要列数:{columns.Count}, 实际列数:0.");
            return false;
        }

        // Fewer properties than columns is allowed. This test also keeps columns[c] within range
        // in the loop and in the catch below.
        if (fields.Length > columns.Count)
        {
            Repo.LogError($"Parse row failed, 列数不匹配, 表:{table}, "
                + $"defineColumnNum:{columns.Count}, realColumnNum:{fields.Length}.");
            return false;
        }

        // Declared outside the try so that the catch can tell which column failed.
        var c = 0;
        try
        {
            for (; c < fields.Length; c++)
            {
                var (column, field) = (columns[c], fields[c]);
                // Fill parses by the property's type and would not notice a different column type.
                // The match is exact, and an enum counts as its underlying type: one based on byte
                // needs a Byte column.
                if (column.ColumnType != field.Type)
                    throw new InvalidCastException($"{field.Name} is filled from a column of type {field.Type}");

                field.Fill(_structData!, line[column.Cell]);
            }

            return true;
        }
        catch (Exception e)
        {
            Repo.LogError($"Parse row failed, 表:{table}, 索引:{Index}, columnNum:{c}, "
                + $"columnType:{columns[c].ColumnType}, columnData:{line[columns[c].Cell]}");
            Repo.LogException(e);
            return false;
        }
    }

    private bool ParseStringPlainData(in TableLine line, DataTableDefine define)
    {
        var table = define.GetTableName();
        if (define.GetIndexColumn() >= line.Count)
        {
            Repo.LogError($"Read row failed, invalid index column, tableName:{table}, indexColumn:{define.GetIndexColumn()}.");
            return false;
        }

        Index = CellType.Int.Parser(line[define.GetIndexColumn()]);
        var columns = define.Columns;
        _plainData = new object?[columns.Count];
        for (var c = 0; c < columns.Count; c++)
        {
            // Raises an exception instead of giving false, unlike a bad cell. After a successful
            // record step it cannot happen, since that has already checked the last column.
            if (columns[c].Cell >= line.Count)
                throw new InvalidDataException($"Column {columns[c].ColumnName} has no cell");

            var cell = line[columns[c].Cell];
            try
            {
                // Parsed by the column's declared type, which is also the type the typed getters
                // of DataTable later demand.
                _plainData[c] = CellType.Of(columns[c].ColumnType).Parse(cell);
            }
            catch (Exception e)
            {
                Repo.LogError($"Read row failed, invalid data, tableName:{table}, indexColumn:{Index}, columnNum:{c}, "
                    + $"columnType:{columns[c].ColumnType}, columnData:{cell}");
                Repo.LogException(e);
                return false;
            }
        }

        return true;
    }
}
