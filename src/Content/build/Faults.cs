namespace Meridel.Content;

/// <summary>Everything that is wrong with the sources. Nothing is written while there is a fault.</summary>
internal sealed class Faults
{
    private readonly SortedSet<string> _lines = new(StringComparer.Ordinal);

    public IReadOnlyCollection<string> Lines => _lines;

    public void Add(object where, string fault) => _lines.Add($"{where}: {fault}");
}
