using System.Text;

namespace Meridel;

/// <summary>
/// "version.assets", whose first line is a version after "App:". The package's copy has exactly two lines.
/// </summary>
internal static class VersionFile
{
    public const string Name = "version.assets";

    public static string LineOf(ClientVersion version) => $"App:{version}";

    /// <summary>Null when there is no such file; its version may not be valid.</summary>
    public static ClientVersion? Read(string path)
    {
        path = OwnFolders.Readable(path);
        if (!File.Exists(path))
            return null;

        using var file = new StreamReader(path);
        return new ClientVersion(file.ReadLine());
    }

    /// <summary>Null unless the text has two lines.</summary>
    public static ClientVersion? ReadPackaged(string text) =>
        text.Split("\r\n", StringSplitOptions.RemoveEmptyEntries) is [var version, _] ? new ClientVersion(version) : null;

    public static void Write(string path, ClientVersion version) =>
        AtomicFile.Write(OwnFolders.Replaceable(path), Encoding.UTF8.GetBytes(LineOf(version) + "\n"));
}
