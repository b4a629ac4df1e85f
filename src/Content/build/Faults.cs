using System.Text.Json;

namespace Meridel.Content;

/// <summary>Everything that is wrong with the sources. Nothing is written while there is a fault.</summary>
internal sealed class Faults
{
    private readonly SortedSet<string> _lines = new(StringComparer.Ordinal);

    public IReadOnlyCollection<string> Lines => _lines;

    public void Add(object where, string fault) => _lines.Add($"{where}: {fault}");

    /// <summary>With the line as an editor counts it: the reader's own text ends with one that counts from 0.</summary>
    public static string TextOf(JsonException fault)
    {
        var text = fault.Message.Split([" Path: ", " LineNumber: "], StringSplitOptions.None)[0];
        return fault.LineNumber is { } line ? $"line {line + 1}: {text}" : text;
    }
}
