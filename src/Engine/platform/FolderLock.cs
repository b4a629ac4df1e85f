namespace Engine;

/// <summary>
/// Keeps a folder for one program at a time: whoever keeps its files in memory and writes them whole would take away
/// what another has written. The system itself lets go when the program ends, however that happens.
/// </summary>
public sealed class FolderLock : IDisposable
{
    private const string FileName = "lock"; // it stays, and is empty

    private readonly FileStream _file;

    /// <summary>Makes the folder, too.</summary>
    /// <exception cref="IOException">Another program has it.</exception>
    /// <exception cref="UnauthorizedAccessException">Nothing can be written there.</exception>
    public FolderLock(string folder)
    {
        Directory.CreateDirectory(folder);
        _file = new FileStream(Path.Combine(folder, FileName), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
    }

    public void Dispose() => _file.Dispose();
}
