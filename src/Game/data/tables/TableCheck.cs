/*
 * Checks the raw bytes of a table and gathers faults as text, without building a DataTable.
 * FaultsOf goes in stages: encoding, line ends and header first, then the columns, then the rows.
 * Each stage runs only if the earlier ones found nothing, because it relies on what they
 * established. CheckRows takes its lines from the same TableText that the header was read from, so
 * it starts at the first row.
 */
namespace Meridel;

/// <summary>
/// Looks for faults in a table before it is packed. The game itself is lenient: it drops a bad row and goes on.
/// </summary>
internal static class TableCheck
{
    /// <summary>One line for each fault, which names its place in the file. None for a sound table.</summary>
    /// <param name="record">The class of the rows, for a table that the game does not know by name.</param>
    public static List<string> FaultsOf(string table, ReadOnlySpan<byte> utf8, Type? record = null)
    {
        var faults = new List<string>();
        if (utf8.StartsWith(TableText.ByteOrderMark))
            faults.Add($"{table}: begins with a byte-order mark");
        if (TextEncoding.FaultyLine(utf8) is { } line)
            faults.Add($"{table}, line {line}: is not UTF-8");
        // Each CR LF holds one LF, so the counts differ as soon as an LF stands alone: 3 against 2
        // for one such line. A last line without any ending passes.
        if (utf8.Count((byte)'\n') != utf8.Count("\r\n"u8))
            faults.Add($"{table}: has lines that do not end with CR LF");

        using var lines = new TableText(utf8);
        if (!TableHeader.TryRead(lines, out var header))
            faults.Add($"{table}: has no lines with the names and types of its columns");
        else if (header.Names.Length != header.Types.Length)
            faults.Add($"{table}: has {header.Names.Length} column names and {header.Types.Length} types");
        else if (header.IndexColumn < 0)
            faults.Add($"{table}: has no column with a \"!\" before its name, which would hold the keys");

        // The column check indexes Types by the position of Names, so it needs a header that was
        // read and has equal counts.
        if (faults.Count > 0)
            return faults;

        CheckColumns(table, header, record is null ? CTableDataMng.ShapeOf(table) : new RecordShape(record), faults);
        if (faults.Count == 0)
            CheckRows(table, header.Define(table), lines, faults);
        return faults;
    }

    /// <summary>
    /// Stricter than Row, which fills by position and compares types alone. If two Int columns are
    /// swapped, each row still parses but fills the wrong properties; comparing names finds that.
    /// </summary>
    private static void CheckColumns(string table, in TableHeader header, RecordShape? shape, List<string> faults)
    {
        for (var i = 0; i < header.Names.Length; i++)
        {
            var type = DataTableDefine.ParseColumnType(header.Types[i]);
            if (type == DataTableDefine.ColumnType.None)
                faults.Add($"{table}, column {header.Names[i]}: there is no type \"{header.Types[i]}\"");
            // IndexOf gives the first place of the name, so only repeats are reported: in A, B, A
            // the third column finds 0, which is less than 2. Look-ups by name reach only the
            // first of them.
            if (Array.IndexOf(header.Names, header.Names[i]) < i)
                faults.Add($"{table}, column {header.Names[i]}: comes twice");
            // Columns beyond the record's properties are allowed; rows keep them as plain values.
            if (shape is null || i >= shape.Columns.Length)
                continue;

            var column = shape.Columns[i];
            if (header.Names[i] != column.Name || type != column.Type)
                faults.Add(
                    $"{table}, column {i + 1}: is {header.Names[i]} ({header.Types[i]}), but must be {column.Name} ({column.Type})");
        }

        // Without a shape the left side is null and the comparison false, so a table of plain rows
        // passes.
        if (shape?.Columns.Length > header.Names.Length)
            faults.Add($"{table}: has {header.Names.Length} columns, but needs {shape.Columns.Length}");
    }

    private static void CheckRows(string table, DataTableDefine define, TableText lines, List<string> faults)
    {
        var keys = new HashSet<int>();
        var cells = new int[define.CellNum + 2]; // one more than there should be, so that it is noticed
        while (lines.Next(out var text))
        {
            var line = new TableLine(text, cells);
            // The count must be exact, while the game only needs the line to reach its last usable
            // column. The line is then skipped, since a short one would lack cells that the loop
            // below reads.
            if (line.Count != define.CellNum)
            {
                faults.Add($"{table}, line {lines.LineNumber}: does not have {define.CellNum} cells");
                continue;
            }

            foreach (var column in define.Columns)
            {
                var cell = line[column.Cell];
                try
                {
                    var value = CellType.Of(column.ColumnType).Parse(cell);
                    // The key must come from an Int column, though Row reads it as an int whatever
                    // the column's type. A repeated key is a fault because DataTable.Load would
                    // let the later row replace the earlier.
                    if (column.Cell == define.GetIndexColumn() && (value is not int key || !keys.Add(key)))
                        faults.Add($"{table}, line {lines.LineNumber}: the key {cell} is no int or comes twice");
                }
                catch (Exception e) when (e is FormatException or OverflowException)
                {
                    // The loop goes on with the next column, so one line can give several faults.
                    // Other kinds of exception are not caught and end the check.
                    faults.Add($"{table}, line {lines.LineNumber}, column {column.ColumnName}: \"{cell}\" is no {column.ColumnType}");
                }
            }
        }
    }
}
