namespace Meridel;

// Packed copies of replays, which scripts upload slice by slice.
public sealed partial class REC_RecordData
{
    private readonly Dictionary<string, string> m_recordNameList = []; // file names, by what the scripts call a replay

    private byte[] m_ZipFileBytes = [];
    private string? _zipKey; // whose bytes these are

    /// <summary>Makes the copy, unless it is there or the replay is not.</summary>
    /// <param name="m_fromWatchBattle">It is one of the server's list, not one of the player's own.</param>
    public bool CompressFile(string m_recordKey, bool m_fromWatchBattle)
    {
        if (m_fromWatchBattle && !m_recordNameList.ContainsKey(m_recordKey))
            return Warn("m_recordNameKey is null :" + m_recordKey);

        var key = m_fromWatchBattle ? FileKeyOf(m_recordKey) : m_recordKey;
        if (PathOf(GetRecordFileName(key, m_fromWatchBattle), m_fromWatchBattle) is not { } replay || CopyPath(key) is not { } copy)
            return false;

        if (File.Exists(copy) || !File.Exists(replay))
            return true;

        return LzmaCompression.CompressFileLzma(replay, copy) == LZMA_RESULT.LR_OK
            || Warn($"Compress file failed.inputFilePath:{replay},outputFilePath:{copy}");
    }

    /// <summary>Bytes of the copy; 0 when there is none.</summary>
    public long GetCompressFileSize(string skey)
    {
        LoadCopy(skey, FileKeyOf(skey));
        return m_ZipFileBytes.Length;
    }

    /// <summary>Seconds since 1970; 0 when there is no copy.</summary>
    public long GetCompressFileModifyTime(string skey) =>
        CopyPath(skey) is { } copy && File.Exists(copy)
            ? new DateTimeOffset(File.GetLastWriteTimeUtc(OwnFolders.Readable(copy))).ToUnixTimeSeconds()
            : 0;

    /// <summary>What the copy has of that range. The buffer holds until the next call of the store.</summary>
    public ByteBuffer GetCompressFileByteBuffer(string skey, int offset, int length)
    {
        if (_zipKey != skey)
            LoadCopy(skey, skey);

        m_tempArray.clear();
        if (offset >= 0 && offset < m_ZipFileBytes.Length && length > 0)
            m_tempArray.WriteBytes(m_ZipFileBytes, offset, Math.Min(length, m_ZipFileBytes.Length - offset));

        return m_tempArray;
    }

    private string FileKeyOf(string key) =>
        m_recordNameList.TryGetValue(key, out var file) && file != key ? file[..^ReplayFile.Extension.Length] : key;

    private string? CopyPath(string key, bool isGlobal = false) => PathOf(GetRecordFileZipName(key), isGlobal);

    private void LoadCopy(string key, string fileKey)
    {
        ForgetCopy();
        if (CopyPath(fileKey) is not { } copy || !File.Exists(copy))
            return;

        try
        {
            m_ZipFileBytes = File.ReadAllBytes(OwnFolders.Readable(copy));
            _zipKey = key;
        }
        catch (Exception e) when (IsFileFault(e))
        {
            Repo.LogError($"{copy} cannot be read: {e.Message}");
        }
    }

    // A copy must not outlive the replay that it was made of.
    private void DeleteCopy(string key)
    {
        ForgetCopy();
        Delete(CopyPath(key));
    }

    private void ForgetCopy()
    {
        m_ZipFileBytes = [];
        _zipKey = null;
    }
}
