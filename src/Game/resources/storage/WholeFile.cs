namespace Meridel;

/// <summary>
/// Writes a file that is there whole or as it was before, whatever happens. Without <see cref="Commit"/> nothing is left.
/// </summary>
internal sealed class WholeFile : IDisposable
{
    private readonly string _path, _part;
    private bool _isDone;

    /// <summary>Makes its folder, too.</summary>
    public WholeFile(string path)
    {
        _path = path;
        _part = path + ".part";
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        File.Delete(_part); // left by a crash, or a link
        Stream = new FileStream(_part, FileMode.CreateNew, FileAccess.Write);
    }

    public FileStream Stream { get; }

    public static void Write(string path, ReadOnlySpan<byte> content)
    {
        using var file = new WholeFile(path);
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
