namespace Engine;

/// <summary>
/// Writes a file that is there whole or as it was before, even if the power fails between. Without
/// <see cref="Commit"/> nothing is left.
/// </summary>
internal sealed class AtomicFile : IDisposable
{
    private readonly string _path, _part;
    private bool _isDone;

    /// <param name="isPrivate">Only this user can read the file.</param>
    public AtomicFile(string path, bool isPrivate = false)
    {
        _path = path;
        _part = path + ".part";
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        File.Delete(_part); // one left by a crash would keep its own rights

        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (isPrivate && !OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;

        Stream = new FileStream(_part, options);
    }

    public FileStream Stream { get; }

    /// <summary>Takes the place of the old file.</summary>
    public void Commit()
    {
        Stream.Flush(flushToDisk: true);
        Stream.Dispose();
        File.Move(_part, _path, overwrite: true);
        _isDone = true;
    }

    public void Dispose()
    {
        if (_isDone)
            return;

        Stream.Dispose();
        File.Delete(_part);
    }
}
