/*
 * Gives content tests a running world and a temporary folder for bundle files. Texts or bytes go
 * through BundleWriter into a file there, which Bundle.Open then reads like any other bundle.
 * Tests that need the raw file call Write, and those that wait for a request call RunUntil, which
 * runs the world's frames.
 */
using System.Text;

namespace Engine.Tests;

/// <summary>A world with bundle files of its own.</summary>
internal sealed class TestPackage : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;

    public TestWorld World { get; } = new();

    /// <summary>Writes a bundle from names and texts, and gives its path.</summary>
    public string Write(string name, params (string Name, string Text)[] assets) =>
        Write(name, Array.ConvertAll(assets, asset => (asset.Name, Encoding.UTF8.GetBytes(asset.Text))));

    /// <summary>
    /// A new file name for each call lets one test open several bundles side by side.
    /// </summary>
    public Bundle Open(params (string Name, string Text)[] assets) => Bundle.Open(Write($"{Guid.NewGuid()}.bundle", assets))!;

    public Bundle OpenBytes(params (string Name, byte[] Content)[] assets) => Bundle.Open(Write($"{Guid.NewGuid()}.bundle", assets))!;

    /// <summary>The template that this text describes.</summary>
    public Node Template(string json) => (Node)Open(("thing.json", json)).Load("thing", typeof(Node))!;

    private string Write(string name, (string Name, byte[] Content)[] assets)
    {
        var writer = new BundleWriter();
        foreach (var (asset, content) in assets)
            writer.Add(asset, content);

        var file = Path.Combine(_folder, name);
        writer.Write(file);
        return file;
    }

    public void RunUntil(IWaitable request) => Patience.Until(() => request.IsDone, () => World.Frame());

    public void Dispose()
    {
        // The world ends first, while the files behind its bundles still exist.
        World.Dispose();
        Directory.Delete(_folder, recursive: true);
    }
}
