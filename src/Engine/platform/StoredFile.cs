namespace Engine;

/// <summary>
/// The rule for files that hold what a player would miss: one that cannot be read is not an empty one. Whoever could
/// not read all of it puts it aside before a new one takes its place.
/// </summary>
public static class StoredFile
{
    /// <summary>What the name of the first file that was put aside ends with.</summary>
    public const string Aside = ".bad";

    /// <summary>Null when there is no such file. Throws when there may be one: File.Exists denies that, too.</summary>
    public static byte[]? Read(string path)
    {
        try
        {
            return File.ReadAllBytes(path);
        }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException)
        {
            return null;
        }
    }

    /// <summary>Renames it to ".bad", or ".bad2" and so on: those that were put aside before stay.</summary>
    public static void PutAside(string path)
    {
        if (!File.Exists(path))
            return;

        var aside = path + Aside;
        for (var number = 2; Path.Exists(aside); number++)
            aside = $"{path}{Aside}{number}";

        File.Move(path, aside);
    }

    /// <summary>Writes it whole. The old one is put aside only once the new one has found room.</summary>
    public static void Replace(string path, ReadOnlySpan<byte> content, bool keepOld, bool isPrivate = false)
    {
        using var file = new AtomicFile(path, isPrivate);
        file.Stream.Write(content);
        if (keepOld)
        {
            file.Stream.Flush(flushToDisk: true);
            PutAside(path);
        }

        file.Commit();
    }

    public static bool IsFault(Exception e) => e is IOException or UnauthorizedAccessException;
}
