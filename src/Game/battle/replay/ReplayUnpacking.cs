namespace Meridel;

/// <summary>
/// Turns a packed copy into its replay, on a worker. Only a whole replay takes the place of what was there; a copy that
/// gives none is deleted.
/// </summary>
internal sealed class ReplayUnpacking(string copy, string replay) : IWaitable
{
    private readonly Task<string?> _work = Task.Run(() => Unpack(copy, replay));

    public bool IsDone => _work.IsCompleted;

    /// <summary>What went wrong, as a line for the log; null when all went well.</summary>
    public string? Fault => _work.GetAwaiter().GetResult();

    private static string? Unpack(string copy, string replay)
    {
        try
        {
            var packed = new MemoryStream(File.ReadAllBytes(OwnFolders.Readable(copy)));
            AtomicFile.Write(OwnFolders.Replaceable(replay), ReplayFile.Unpack(packed, ReplayFile.Largest));
            return null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            return $"Copy and decompress file failed.inputFilePath:{copy},outputFilePath:{replay} ({e.Message}){Discard(copy)}";
        }
    }

    private static string Discard(string copy)
    {
        try
        {
            File.Delete(OwnFolders.Replaceable(copy));
            return "";
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return $"; the copy stays: {e.Message}";
        }
    }
}
