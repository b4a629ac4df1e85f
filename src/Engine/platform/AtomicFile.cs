namespace Engine;

/// <summary>
/// Writes a file that is there whole or as it was before, whatever happens. Without <see cref="Commit"/> nothing is left.
/// </summary>
public sealed class AtomicFile : IDisposable
{
    private readonly string _path, _part;
    private bool _isDone;

    /// <summary>Makes its folder, too.</summary>
    /// <param name="isPrivate">Only this user can read the file.</param>
    public AtomicFile(string path, bool isPrivate = false)
    {
        _path = path;
        _part = path + ".part";
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        File.Delete(_part); // one left by a crash would keep its own rights, and a link would lead elsewhere

        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (isPrivate && !OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;

        Stream = new FileStream(_part, options);
    }

    public FileStream Stream { get; }

    public static void Write(string path, ReadOnlySpan<byte> content, bool isPrivate = false)
    {
        using var file = new AtomicFile(path, isPrivate);
        file.Stream.Write(content);
        file.Commit();
    }

    /// <summary>Takes the place of the old file.</summary>
    /// <param name="flush">Not needed for what can be made again: only a failing machine makes the difference.</param>
    public void Commit(bool flush = true)
    {
        Stream.Flush(flush);
        Stream.Dispose();
        File.Move(_part, _path, overwrite: true);
        _isDone = true;
    }

    public void Dispose()
    {
        if (_isDone)
            return;

        try
        {
            Stream.Dispose(); // on a full disk this fails, too
        }
        finally
        {
            File.Delete(_part);
        }
    }
}
