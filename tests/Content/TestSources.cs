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

    public IReadOnlyCollection<string> Build(string package = "package", PackCipher? cipher = null) =>
        new Builder(Content, Path.Combine(_folder, package), cipher ?? ((_, content) => content)).Build();

    /// <summary>Every file of a package with its contents.</summary>
    public Dictionary<string, string> Files(string package = "package")
    {
        var folder = Path.Combine(_folder, package);
        return Directory.GetFiles(folder, "*", SearchOption.AllDirectories).ToDictionary(
            file => Path.GetRelativePath(folder, file).Replace('\\', '/'),
            file => Convert.ToHexString(File.ReadAllBytes(file)));
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);
}
