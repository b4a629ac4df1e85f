using System.Text;

namespace Game.Tests;

internal static class TestTables
{
    public static byte[] Text(params string[] lines) => Encoding.UTF8.GetBytes(string.Join("\r\n", lines) + "\r\n");

    /// <summary>Loads a table of a known name. Each row gives its first columns; what is missing of the others is 0.</summary>
    public static void Load(ENUM_TABLE_TYPE table, params string[] rows)
    {
        var name = CTableDataMng.TableName(table)!;
        var columns = CTableDataMng.ShapeOf(name)!.Columns;
        var lines = new List<string>
        {
            "!" + string.Join('\t', columns.Select(column => column.Name)),
            string.Join('\t', columns.Select(column => column.Type)),
            "notes",
        };
        foreach (var row in rows)
            lines.Add(row + string.Concat(Enumerable.Repeat("\t0", columns.Length - row.Split('\t').Length)));

        DataTableManager.Instance.LoadTable(name, Text([.. lines]));
    }
}
