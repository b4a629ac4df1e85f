/*
 * Sorts files by their asset paths into scripts and tables, and lets the others pass unread. A
 * table without faults goes into the shared Tables, and one with faults is marked there as left
 * out. Each file must therefore have gone through Check before other checks ask Tables for rows.
 */
using Lua;

namespace Meridel.Content;

/// <summary>Scripts must compile and tables must load: the game would only drop them.</summary>
/// <param name="tables">Takes the sound ones.</param>
internal sealed class TextCheck(Tables tables, Faults faults)
{
    private readonly LuaState _lua = LuaState.Create();
    private readonly Dictionary<string, SourceFile> _modules = [];

    public void Check(SourceFile file)
    {
        if (file.Asset.StartsWith("lua/", StringComparison.Ordinal))
            CheckScript(file);
        else if (file.Asset.StartsWith("exceldata/", StringComparison.Ordinal))
            CheckTable(file, file.Stem);
        else if (file.Asset == "language/internal.txt")
            CheckTable(file, "TextInternal", typeof(SLanguageInternalData));
        else if (file.Asset.StartsWith("language/game/", StringComparison.Ordinal))
            CheckTable(file, "text");
    }

    private void CheckScript(SourceFile file)
    {
        var module = StartPack.Lua.NameOf($"assets/restemp/{file.Asset}.bytes")!;
        if (!_modules.TryAdd(module, file))
            faults.Add(file, $"is the module \"{module}\", just as {_modules[module]}");

        if (TextEncoding.FaultyLine(file.Bytes) is { } line)
            faults.Add(file, $"line {line}: is not UTF-8");

        try
        {
            // Load compiles the script without running it. The "@" marks the name as that of a
            // file, so messages start with its path, and "t" admits only source text.
            _lua.Load(file.Bytes, "@" + file.Path, "t");
        }
        catch (LuaCompileException e)
        {
            faults.Add(file, e.Message);
        }
    }

    private void CheckTable(SourceFile file, string table, Type? record = null)
    {
        // The given name picks the format, but the table is kept under the stem of its file. So
        // the languages are all checked as "text" and still stay apart.
        var found = TableCheck.FaultsOf(table, file.Bytes, record);
        foreach (var fault in found)
            faults.Add(file, fault);

        if (found.Count == 0)
            tables.Add(file);
        else
            tables.LeaveOut(file);
    }
}
