/*
 * Makes a throwaway content folder, runs the Builder on it and returns the result in a form that
 * tests can compare. The constructor writes project.json, so the folder exists before the first
 * Build; tests then add or overwrite files with Write, WriteTable or Copy. Packages land beside
 * the content folder, and Dispose removes both.
 */
using System.Text;
using Meridel.Content;

namespace Content.Tests;

/// <summary>A small content folder, and the package that it gives.</summary>
internal sealed class TestSources : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;

    public TestSources() => Write("project.json", """{ "Layers": ["Default", "", "IgnoreRays", "Player"] }""");

    public string Content => Path.Combine(_folder, "content");
    public string Package => Path.Combine(_folder, "package");

    public void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    public void Write(string path, byte[] bytes)
    {
        var file = Path.Combine(Content, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, bytes);
    }

    /// <summary>
    /// A table with the columns of the real one. Rows are written "IDNPC=5 HPmax=300"; other cells are empty, 0, or -1 for ids.
    /// </summary>
    public void WriteTable(string table, params string[] rows)
    {
        var path = $"exceldata/{table}.txt";
        var header = File.ReadLines(Path.Combine(MakeTests.ContentFolder, path)).Take(3).ToArray();
        // Names and types share their positions, so the index of a name also finds its default
        // cell.
        var (names, types) = (header[0].Replace("!", "").Split('\t'), header[1].Split('\t'));
        Write(path, string.Concat(header.Concat(rows.Select(Cells)).Select(line => line + "\r\n")));

        string Cells(string row)
        {
            var cells = Array.ConvertAll(types, type => type switch { "string" => "", "int" => "-1", _ => "0" });
            // Values can hold neither a space nor "=". An unknown column gives index -1, so the
            // row throws instead of losing the cell.
            foreach (var cell in row.Split(' '))
                cells[Array.IndexOf(names, cell.Split('=')[0])] = cell.Split('=')[1];

            return string.Join('\t', cells);
        }
    }

    /// <summary>A file of the real content.</summary>
    public void Copy(string path) => Write(path, File.ReadAllBytes(Path.Combine(MakeTests.ContentFolder, path)));

    /// <summary>
    /// Without a cipher the contents pass through unchanged. A second package name lets two builds
    /// of the same content stand side by side.
    /// </summary>
    public IReadOnlyCollection<string> Build(string package = "package", PackCipher? cipher = null) =>
        new Builder(Content, Path.Combine(_folder, package), cipher ?? ((_, content) => content)).Build();

    /// <summary>Every file of a package with its contents.</summary>
    public Dictionary<string, string> Files(string package = "package")
    {
        // Keys use "/" on every platform, and hex strings compare by value, which byte arrays
        // would not.
        var folder = Path.Combine(_folder, package);
        return Directory.GetFiles(folder, "*", SearchOption.AllDirectories).ToDictionary(
            file => Path.GetRelativePath(folder, file).Replace('\\', '/'),
            file => Convert.ToHexString(File.ReadAllBytes(file)));
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);
}
