using System.Globalization;
using System.Text;

namespace Meridel.Content;

/// <summary>All files below content/ that go into the package, in order of their paths.</summary>
internal sealed class Sources
{
    private readonly Dictionary<string, SourceFile> _byPath = [];

    public List<SourceFile> Files { get; } = [];

    public IEnumerable<SourceFile> Assets => Files.Where(file => !file.IsSetting);

    public static Sources Read(string folder, Faults faults)
    {
        var sources = new Sources();
        foreach (var file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
        {
            var path = Path.GetRelativePath(folder, file).Replace('\\', '/');

            // What serves to make other files, and what the system leaves behind.
            if (path.StartsWith("recipes/") || path.Split('/').Any(part => part.StartsWith('.')))
                continue;

            sources.Files.Add(new SourceFile(path, File.ReadAllBytes(file)));
        }

        sources.AddEnglish();
        sources.Sort();
        foreach (var file in sources.Files)
            sources.Enter(file, faults);

        return sources;
    }

    /// <summary>The file at an asset path, with or without extension.</summary>
    public SourceFile? Find(string path) => _byPath.GetValueOrDefault(AssetPath.Split(path).Path.ToLowerInvariant());

    public IEnumerable<SourceFile> Below(string folder) => Files.Where(file => file.Asset.StartsWith(folder, StringComparison.Ordinal));

    /// <summary>Packs what was made from a file in its place.</summary>
    public void Replace(SourceFile file, IReadOnlyCollection<SourceFile> made, Faults faults)
    {
        Files.Remove(file);
        Files.AddRange(made);
        Sort();
        foreach (var part in made)
            Enter(part, faults);
    }

    // Not the order of the disk, nor that of a language.
    private void Sort() => Files.Sort((a, b) => string.CompareOrdinal(a.Asset, b.Asset));

    // What nobody has translated yet is said in English: a whole language, or single texts.
    private void AddEnglish()
    {
        if (Files.Find(file => file.Asset == PathOf(Kind.Text.Place)) is not { } english)
            return;

        foreach (var path in Language.LanguageFileName.Select(PathOf))
        {
            if (Files.Find(file => file.Asset == path) is { } texts)
                texts.Bytes = [.. texts.Bytes, .. MissingIn(texts.Bytes, english.Bytes)];
            else
                Files.Add(new SourceFile(path, english.Bytes, english));
        }

        static string PathOf(string texts) => $"language/game/{texts}.txt";
    }

    private static byte[] MissingIn(byte[] texts, byte[] english)
    {
        var present = RowsOf(texts).Select(row => row.Id).ToHashSet();
        var missing = RowsOf(english).Where(row => !present.Contains(row.Id)).Select(row => $"\r\n{row.Line}");
        return Encoding.UTF8.GetBytes(string.Concat(missing));
    }

    // A broken line is no row: its fault is told where it stands, and nowhere else.
    private static IEnumerable<(int Id, string Line)> RowsOf(byte[] table)
    {
        foreach (var line in Encoding.UTF8.GetString(table).Split("\r\n"))
        {
            var isUtf8 = !line.Contains('\uFFFD');
            if (isUtf8 && line.Split('\t') is [var id, _] && int.TryParse(id, CultureInfo.InvariantCulture, out var number))
                yield return (number, line);
        }
    }

    private void Enter(SourceFile file, Faults faults)
    {
        if (file.Bytes.Length == 0)
            faults.Add(file, "is empty");

        if (file.Path.Contains(','))
            faults.Add(file, "has a \",\" in its path, which separates columns in the lists of files");

        if (!_byPath.TryAdd(file.Asset, file))
        {
            faults.Add(file, $"differs only in letter case from {_byPath[file.Asset]}");
            return;
        }

        var stem = Path.ChangeExtension(file.Asset, null);
        if (stem != file.Asset && !_byPath.TryAdd(stem, file))
            faults.Add(file, $"differs only in its extension from {_byPath[stem]}");
    }
}
