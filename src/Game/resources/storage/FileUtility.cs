/*
 * Gives scripts file operations whose paths pass through OwnFolders before the disk is touched.
 * CanRead answers false for a path outside, so the existence tests do too, while Readable,
 * Writable and Replaceable throw UnauthorizedAccessException, which callers see except where
 * CreateDirOutside turns it into false. The JSON loaders also strip line comments.
 */
using System.Text;

namespace Meridel;

/// <summary>
/// Files and folders for scripts: each operation tells whether it did its work. Outside the game's own folders nothing
/// exists, and to touch something there is an error.
/// </summary>
public static class FileUtility
{
    /// <summary>
    /// Sought in exact case: FixPath cuts "x/Assets/a" to "Assets/a". Without a match the index -1
    /// is raised to 0, which keeps the whole path.
    /// </summary>
    private const string Assets = "Assets";

    /// <summary>The path from its first "Assets" on.</summary>
    public static string FixPath(string path) => path[Math.Max(path.IndexOf(Assets, StringComparison.Ordinal), 0)..];

    public static bool ExistsDirectory(string path)
    {
        var folder = FixRelative(path);
        return OwnFolders.CanRead(folder) && Directory.Exists(folder);
    }

    public static DirectoryInfo CreateDirectory(string path) => Directory.CreateDirectory(OwnFolders.Writable(path));

    /// <summary>
    /// Null is passed on so that CreateDirOutside logs it and answers false; FixRelative would
    /// throw on it.
    /// </summary>
    public static bool MakeDirectory(string? strPath) => CreateDirOutside(strPath is null ? null : FixRelative(strPath));

    public static bool CreateDirOutside(string? strPath)
    {
        if (string.IsNullOrEmpty(strPath))
        {
            EngineLog.Write(LogKind.Error, "path is null");
            return false;
        }

        // Where the separator is a slash, a backslash would otherwise become part of a folder's
        // name.
        var path = strPath.Replace('\\', Path.DirectorySeparatorChar);
        try
        {
            Directory.CreateDirectory(OwnFolders.Writable(path));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Write(LogKind.Error, $"{path} create failed!");
            return false;
        }
    }

    /// <summary>False only for an empty path or when something stays.</summary>
    public static bool DeleteDirectory(string? strPath)
    {
        if (string.IsNullOrEmpty(strPath))
            return false;

        // Replaceable wants the parent inside a written folder, as the folder itself goes. One
        // that is already missing counts as deleted.
        var path = OwnFolders.Replaceable(strPath);
        if (Directory.Exists(path))
            Directory.Delete(path, recursive: true);

        return !Directory.Exists(path);
    }

    /// <summary>Empties a folder and keeps it.</summary>
    public static bool DeleteAllInDirectory(string? strPath)
    {
        if (string.IsNullOrEmpty(strPath))
            return false;

        // Writable is enough here because the folder itself stays, so it may be the live or
        // persistent folder itself.
        var path = OwnFolders.Writable(strPath);
        if (!Directory.Exists(path))
            return false;

        foreach (var file in Directory.GetFiles(path))
            File.Delete(file);

        foreach (var folder in Directory.GetDirectories(path))
            Directory.Delete(folder, recursive: true);

        return Directory.GetFileSystemEntries(path).Length == 0;
    }

    public static bool CopyFile(string? strSrcFilePath, string? strDstFilePath)
    {
        if (string.IsNullOrEmpty(strSrcFilePath) || string.IsNullOrEmpty(strDstFilePath))
            return false;

        var (source, target) = (OwnFolders.Readable(strSrcFilePath), OwnFolders.Writable(strDstFilePath));
        // The target is a full path by now, so MakeDirectory does not cut it at "Assets".
        if (!File.Exists(source) || !MakeDirectory(Path.GetDirectoryName(target)))
            return false;

        File.Copy(source, target, overwrite: true);
        return true;
    }

    public static bool DeleteFileIfExist(string? strFilePath)
    {
        if (string.IsNullOrEmpty(strFilePath) || !File.Exists(OwnFolders.Replaceable(strFilePath)))
            return false;

        File.Delete(OwnFolders.Replaceable(strFilePath));
        return true;
    }

    public static bool FileExist(string? strFilePath) => OwnFolders.CanRead(strFilePath) && File.Exists(strFilePath);

    /// <summary>JSON without its line comments.</summary>
    public static string LoadJsonFile(string fileName) => LoadJsonText(File.ReadAllText(OwnFolders.Readable(fileName)));

    public static string LoadJsonText(string text)
    {
        var json = new StringBuilder(text.Length);
        // The lines are joined without breaks, so a comment left in would swallow all that follows
        // it. Quoting starts afresh on each line, as a JSON string cannot span two.
        foreach (var line in text.AsSpan().EnumerateLines())
            json.Append(WithoutComment(line.Trim()));

        return json.ToString();
    }

    // Two slashes in a quoted text belong to a web address.
    private static ReadOnlySpan<char> WithoutComment(ReadOnlySpan<char> line)
    {
        var isQuoted = false;
        for (var i = 0; i < line.Length; i++)
        {
            // In quotes a backslash skips the next character, so an escaped quote does not end the
            // text. From "a//b" // c the first 7 characters remain, the space included.
            if (line[i] == '"')
                isQuoted = !isQuoted;
            else if (isQuoted && line[i] == '\\')
                i++;
            else if (!isQuoted && line[i..].StartsWith("//"))
                return line[..i];
        }

        return line;
    }

    // A full path may lead through any folder, "GameAssets" too.
    private static string FixRelative(string path) => Path.IsPathRooted(path) ? path : FixPath(path);
}
