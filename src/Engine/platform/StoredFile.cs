namespace Engine;

/// <summary>
/// The rule for files that hold what a player would miss: one that cannot be opened is not an empty one, and nothing is
/// written in its place. One that is damaged is put aside before a new one takes its place.
/// </summary>
public static class StoredFile
{
    /// <summary>What the name of the first file that was put aside ends with.</summary>
    public const string Aside = ".bad";

    private const int MostWaits = 30;

    private static readonly TimeSpan Moment = TimeSpan.FromMilliseconds(100);

    /// <summary>How it waits. Tests let go of the file meanwhile.</summary>
    public static Action<TimeSpan> Wait { get; set; } = Thread.Sleep;

    /// <summary>
    /// Null when there is no such file. A virus scanner or a backup may hold it for a moment, so it is tried for some
    /// seconds.
    /// </summary>
    /// <exception cref="IOException">There may be one, and it cannot be opened.</exception>
    public static byte[]? Read(string path)
    {
        for (var waits = 0; ; waits++)
        {
            try
            {
                return ReadNow(path);
            }
            catch (Exception e) when (IsFault(e))
            {
                if (waits == MostWaits)
                    throw new IOException($"{path} cannot be opened, perhaps another program holds it: {e.Message}", e);

                Wait(Moment);
            }
        }
    }

    /// <summary>The same of a text, in whatever encoding an editor has left it.</summary>
    public static string? ReadText(string path)
    {
        if (Read(path) is not { } content)
            return null;

        using var text = new StreamReader(new MemoryStream(content)); // goes by the byte-order mark
        return text.ReadToEnd();
    }

    /// <summary>The bytes without waiting. File.Exists would deny a file that cannot be opened.</summary>
    public static byte[]? ReadNow(string path)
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
    public static void Replace(string path, byte[] content, bool keepOld, bool isPrivate = false) =>
        Replace(path, stream => stream.Write(content), keepOld, isPrivate);

    /// <summary>The same without holding the whole content.</summary>
    public static void Replace(string path, Action<Stream> write, bool keepOld, bool isPrivate = false)
    {
        using var file = new AtomicFile(path, isPrivate);
        write(file.Stream);
        if (keepOld)
        {
            file.Stream.Flush(flushToDisk: true);
            PutAside(path);
        }

        file.Commit();
    }

    public static bool IsFault(Exception e) => e is IOException or UnauthorizedAccessException;

    /// <summary>The disk has no room for what was to be written.</summary>
    public static bool IsDiskFull(Exception? e) => e is IOException && (e.HResult & 0xFFFF) is 28 or 112; // on Unix and on Windows
}
