namespace Meridel;

/// <summary>The first three lines of a table: names, types, and a line for its authors.</summary>
internal readonly struct TableHeader
{
    public string[] Names { get; private init; }
    public string[] Types { get; private init; }

    /// <summary>The column that holds the rows' keys: the first whose name begins with "!"; -1 for none.</summary>
    public int IndexColumn { get; private init; }

    /// <summary>Reads the header; false when names or types are not there.</summary>
    public static bool TryRead(TableText lines, out TableHeader header)
    {
        header = default;
        if (!lines.Next(out var nameLine) || !lines.Next(out var typeLine))
            return false;

        var names = Words(nameLine);
        var index = Array.FindIndex(names, name => name.StartsWith('!'));
        if (index >= 0)
            names[index] = names[index][1..];

        header = new() { Names = names, Types = Words(typeLine), IndexColumn = index };
        lines.Next(out _);
        return true;
    }

    public DataTableDefine Define(string table)
    {
        var define = new DataTableDefine(table, IndexColumn, Names.Length);
        for (var i = 0; i < Names.Length; i++)
            define.AddColumn(Names[i], Types[i]);
        return define;
    }

    private static string[] Words(ReadOnlySpan<char> line) =>
        Array.ConvertAll(line.ToString().Split('\t', StringSplitOptions.RemoveEmptyEntries), word => word.Trim());
}
