using System.Text;

namespace Meridel;

/// <summary>Files and folders for scripts: each operation tells whether it did its work.</summary>
public static class FileUtility
{
    private const string Assets = "Assets";

    /// <summary>The path from its first "Assets" on.</summary>
    public static string FixPath(string path) => path[Math.Max(path.IndexOf(Assets, StringComparison.Ordinal), 0)..];

    public static bool ExistsDirectory(string path) => Directory.Exists(FixRelative(path));

    public static DirectoryInfo CreateDirectory(string path) => Directory.CreateDirectory(path);

    public static bool MakeDirectory(string? strPath) => CreateDirOutside(strPath is null ? null : FixRelative(strPath));

    public static bool CreateDirOutside(string? strPath)
    {
        if (string.IsNullOrEmpty(strPath))
        {
            EngineLog.Write(LogKind.Error, "path is null");
            return false;
        }

        var path = strPath.Replace('\\', Path.DirectorySeparatorChar);
        try
        {
            Directory.CreateDirectory(path);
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

        if (Directory.Exists(strPath))
            Directory.Delete(strPath, recursive: true);

        return !Directory.Exists(strPath);
    }

    /// <summary>Empties a folder and keeps it.</summary>
    public static bool DeleteAllInDirectory(string? strPath)
    {
        if (!Directory.Exists(strPath))
            return false;

        foreach (var file in Directory.GetFiles(strPath))
            File.Delete(file);

        foreach (var folder in Directory.GetDirectories(strPath))
            Directory.Delete(folder, recursive: true);

        return Directory.GetFileSystemEntries(strPath).Length == 0;
    }

    public static bool CopyFile(string? strSrcFilePath, string? strDstFilePath)
    {
        if (string.IsNullOrEmpty(strDstFilePath) || !File.Exists(strSrcFilePath))
            return false;

        var folder = Path.GetDirectoryName(strDstFilePath);
        if (!string.IsNullOrEmpty(folder) && !MakeDirectory(folder))
            return false;

        File.Copy(strSrcFilePath, strDstFilePath, overwrite: true);
        return true;
    }

    public static bool DeleteFileIfExist(string? strFilePath)
    {
        if (!File.Exists(strFilePath))
            return false;

        File.Delete(strFilePath);
        return true;
    }

    public static bool FileExist(string? strFilePath) => File.Exists(strFilePath);

    /// <summary>JSON without its line comments.</summary>
    public static string LoadJsonFile(string fileName) => LoadJsonText(File.ReadAllText(fileName));

    public static string LoadJsonText(string text)
    {
        var json = new StringBuilder(text.Length);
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
