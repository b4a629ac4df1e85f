using System.Runtime.CompilerServices;

namespace Game.Tests;

/// <summary>The sources of the game's content.</summary>
internal static class ContentFiles
{
    private static readonly string Root = Path.GetFullPath(Path.Combine(Here(), "../../../../content"));

    public static string At(string path) => Path.Combine(Root, path);

    /// <summary>All files below a folder.</summary>
    public static string[] Below(string folder, string pattern) => Directory.GetFiles(At(folder), pattern, SearchOption.AllDirectories);

    private static string Here([CallerFilePath] string file = "") => file;
}
