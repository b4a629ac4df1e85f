namespace Meridel;

// Replay files. The player's own lie below his folder, those of others below the one that all players share.
public sealed partial class REC_RecordData
{
    private const string NAME_LOCAL_BASE_DATA_DIR = "Rec";
    private const string m_recoredShareFolderName = "share";
    private const string CopyFolder = "Zip";

    // What a warning calls each block.
    private static readonly string[] BlockNames =
        ["replayHeaderData", "createRoomData", "combatEndData", "opponentData", "keyFrameData", "updateUnitData"];

    private static string m_recoredFolderName = "filelist_1"; // of the replays that the server lists

    private readonly TsBinaryFile m_filestream = new();
    private readonly ByteBuffer m_tempArray = ByteBuffer.CreateBigByteBuffer();

    public string GetRecordFileName(string skey, bool isGlobal) =>
        FileIn(isGlobal ? m_recoredFolderName : m_recoredShareFolderName, skey);

    public string GetRecordFileZipName(string skey) => FileIn(CopyFolder, skey);

    /// <summary>Writes the blocks as one of the player's replays: whole, or not at all.</summary>
    public bool SaveRecordItem(string skey)
    {
        var name = GetRecordFileName(skey, isGlobal: false);
        var tooLarge = Array.FindIndex(_blocks, block => block.Length > ReplayFile.LargestBlock);
        if (tooLarge >= 0)
            return Warn($"SaveRecordItem {name} {BlockNames[tooLarge]} failed");

        if (!m_filestream.OpenReplacement(name, isGlobal: false))
            return Warn($"SaveRecordItem {name} Is Failed!");

        for (byte type = 0; type < _blocks.Length; type++)
        {
            m_tempArray.clear();
            m_tempArray.WriteByte(type);
            if (!m_filestream.WriteToFile(m_tempArray))
                return Warn($"SaveRecordItem {name} ReplayFileBlockType.{(ReplayFileBlockType)type} failed");

            if (!m_filestream.WriteToFile(_blocks[type]))
                return Warn($"SaveRecordItem {name} {BlockNames[type]} failed");
        }

        DeleteCopy(skey);
        return m_filestream.Commit() || Warn($"SaveRecordItem {name} Is Failed!");
    }

    /// <summary>Reads a replay into the blocks. They are empty after a damaged file, and as before after a missing one.</summary>
    public bool ReadRecordItem(string skey, bool isGlobal)
    {
        var name = GetRecordFileName(skey, isGlobal);
        using var file = Open(name, isGlobal);
        if (file is null)
            return Warn($"ReadRecordItem, openFile failed, {name}");

        InitRecord();
        try
        {
            ReplayFile.Read(file, _blocks);
            return true;
        }
        catch (Exception e) when (IsFileFault(e))
        {
            Repo.LogError(e is InvalidDataException ? $"Replay {name} refused: {e.Message}" : "ReadRecordItem Exception:" + e.Message);
            InitRecord();
            return false;
        }
    }

    /// <summary>The header alone, in a buffer that is the caller's; null when the file is missing or no replay.</summary>
    public ByteBuffer? ReadRecordItemHeader(string skey, bool isGlobal) => ReadHeader(GetRecordFileName(skey, isGlobal), isGlobal);

    public ByteBuffer? TakeRecHeader(string skey, bool isGlobal) => ReadRecordItemHeader(skey, isGlobal);

    /// <summary>From now on the replays of others are looked for among the shared ones.</summary>
    public ByteBuffer? TakeShareRecHeader(string skey, bool isGlobal)
    {
        m_recoredFolderName = m_recoredShareFolderName;
        return ReadRecordItemHeader(skey, isGlobal);
    }

    /// <summary>All replays, their copies and their list.</summary>
    public void DeleteRecordFile(bool isGlobal) => m_filestream.DeleteDir(isGlobal, NAME_LOCAL_BASE_DATA_DIR);

    private static ByteBuffer? ReadHeader(string name, bool isGlobal)
    {
        using var file = Open(name, isGlobal);
        if (file is null)
            return null;

        try
        {
            var header = ByteBuffer.CreateBigByteBuffer();
            ReplayFile.ReadHeader(file, header);
            return header;
        }
        catch (Exception e) when (IsFileFault(e))
        {
            if (e is not InvalidDataException)
                Repo.LogError("RecData ReadRecordItemHeader Exception:" + e.Message);

            return null;
        }
    }

    private static string FileIn(string folder, string key) => $"{NAME_LOCAL_BASE_DATA_DIR}/{folder}/{key}{ReplayFile.Extension}";

    private static string KeyOf(string fileName) => fileName.Replace(ReplayFile.Extension, "");

    private static string? PathOf(string name, bool isGlobal) => PathBelow(Utility.GetUserRootPath(isGlobal), name);

    // Keys, folders and the lines of lists come from servers and other players. Every path is made here.
    private static string? PathBelow(string root, string name)
    {
        if (SafePath.TryResolve(root, name, out var path))
            return path;

        Warn($"No replay can have this name: {name}");
        return null;
    }

    private static FileStream? Open(string name, bool isGlobal)
    {
        if (PathOf(name, isGlobal) is not { } path || !File.Exists(path))
            return null;

        try
        {
            return new FileStream(OwnFolders.Readable(path), FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete);
        }
        catch (Exception e) when (IsFileFault(e))
        {
            Repo.LogError($"{name} cannot be opened: {e.Message}");
            return null;
        }
    }

    private static bool Delete(string? path)
    {
        if (!File.Exists(path))
            return false;

        try
        {
            File.Delete(OwnFolders.Replaceable(path));
            return true;
        }
        catch (Exception e) when (IsFileFault(e))
        {
            Repo.LogError($"{path} not deleted: {e.Message}");
            return false;
        }
    }

    private static bool IsFileFault(Exception e) => e is IOException or UnauthorizedAccessException or InvalidDataException;

    // False, for the caller to hand on.
    private static bool Warn(string line)
    {
        Repo.LogWarning(line);
        return false;
    }
}
