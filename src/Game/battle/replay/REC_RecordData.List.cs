using System.Text;

namespace Meridel;

// The list of the player's own replays. Its file has two records for each: the key, then the replay's header with a last
// byte that tells whether the server's copy must still be fetched.
public sealed partial class REC_RecordData
{
    private const string ListFile = NAME_LOCAL_BASE_DATA_DIR + "/recordlist.bytes";

    private readonly Dictionary<string, ByteBuffer> m_recordList = []; // also has the headers of the server's list
    private readonly List<string> m_recordKey = []; // oldest first
    private readonly List<string> m_NeedDowndList = [];
    private bool _isListUnread; // its file holds more than could be read

    public int totalCount => m_recordKey.Count;

    public List<string> RecordKey => m_recordKey;

    /// <summary>Keeps the battle of the current room. When that fails all stays as it was, the blocks too.</summary>
    public bool SaveCurRecord(string skey)
    {
        if (m_recordList.ContainsKey(skey) || m_recordKey.Contains(skey) || Encoding.UTF8.GetByteCount(skey) > byte.MaxValue)
        {
            Repo.LogError($"Replay {skey} not saved: its key is taken or too long");
            return false;
        }

        // The file comes first: the list never names a replay that is not there.
        if (!SaveRecordItem(skey))
            return false;

        // Who had to come back into his battle has missed a part of it.
        var value = ByteBuffer.CreateByteBuffer(mReplayHeaderData);
        value.WriteBoolean(Room.Current is { mIsSyncMsg: true });
        AddEntry(skey, value);
        if (SaveList(justSaved: skey))
        {
            InitRecord();
            return true;
        }

        DropEntry(skey);
        DeleteRecordItem(skey, isGlobal: false);
        return false;
    }

    /// <summary>The oldest replays beyond the limit go.</summary>
    public bool SaveRecordList() => SaveList(justSaved: null);

    public bool LoadRecordList()
    {
        while (m_recordKey is [.., var key])
            DropEntry(key);

        ForgetCopy();
        _isListUnread = true;
        try
        {
            var list = StoredFile.Read(OwnFolders.Readable(PathOf(ListFile, isGlobal: false)));
            if (list is not null)
                ReadList(new MemoryStream(list));

            _isListUnread = false;
            if (list is null)
                return Warn($"LoadRecordList, openFile failed, {ListFile}");

            DeleteLeftovers();
        }
        catch (Exception e) when (IsFileFault(e))
        {
            Repo.LogError($"{ListFile} read as far as {m_recordKey.Count} replays: {e.Message}");
        }

        return true;
    }

    /// <summary>The keys stay.</summary>
    public void ClearRecordList()
    {
        foreach (var value in m_recordList.Values)
            ByteBuffer.DeleteByteBuffer(value);

        m_recordList.Clear();
    }

    /// <summary>The key stays.</summary>
    public void DeleteRecordItem(string skey, bool isGlobal)
    {
        DropValue(skey);
        DeleteCopy(skey);
        var name = GetRecordFileName(skey, isGlobal);
        if (!Delete(PathOf(name, isGlobal)))
            Warn($"DeleteRecordItem Is Failed!{skey},{name}");
    }

    private void ReadList(Stream file)
    {
        var value = ByteBuffer.CreateBigByteBuffer();
        while (ReplayFile.ReadRecord(file, m_tempArray))
        {
            var key = m_tempArray.ReadString();
            if (!ReplayFile.ReadRecord(file, value))
                throw new InvalidDataException($"it ends before the header of \"{key}\"");

            if (key.Length == 0 || m_recordKey.Contains(key) || PathOf(GetRecordFileName(key, false), false) is null)
                throw new InvalidDataException($"no replay can have the key \"{key}\"");

            AddEntry(key, ByteBuffer.CreateByteBuffer(value));
        }
    }

    // A game that was killed leaves replays that it could not list any more, or not delete any more.
    private void DeleteLeftovers()
    {
        if (Client.Instance.GlobalId < 0)
            return; // before anybody has signed in, this is the folder that all players share

        if (File.Exists(PathOf(ListFile, isGlobal: false) + StoredFile.Aside))
            return; // a damaged list may know them

        foreach (var folder in (string[])[m_recoredShareFolderName, CopyFolder])
        {
            var path = PathOf($"{NAME_LOCAL_BASE_DATA_DIR}/{folder}", isGlobal: false);
            foreach (var file in Directory.Exists(path) ? Directory.GetFiles(OwnFolders.Writable(path)) : [])
            {
                if (!m_recordKey.Contains(KeyOf(Path.GetFileName(file))))
                    Delete(file);
            }
        }
    }

    // Nothing is deleted before the new list is safe.
    private bool SaveList(string? justSaved)
    {
        var surplus = Math.Clamp(m_recordKey.Count - GameParam.BattleReportMaxCount, 0, m_recordKey.Count);
        if (!PutUnreadListAside() || !WriteList(m_recordKey[surplus..]))
            return false;

        foreach (var key in m_recordKey[..surplus])
        {
            DropEntry(key);
            if (key != justSaved)
                DeleteRecordItem(key, isGlobal: false);
        }

        return true;
    }

    private bool WriteList(List<string> keys)
    {
        if (!m_filestream.OpenReplacement(ListFile, isGlobal: false))
            return Warn("SaveRecordList Is Failed!");

        foreach (var key in keys)
        {
            if (!m_recordList.TryGetValue(key, out var value))
                continue;

            m_tempArray.clear();
            m_tempArray.WriteString(key);
            if (!m_filestream.WriteToFile(m_tempArray))
                return Warn("SaveRecordList Key  Is Failed!");

            if (!m_filestream.WriteToFile(value))
                return Warn("SaveRecordList Value  Is Failed!");
        }

        return m_filestream.Commit() || Warn("SaveRecordList Is Failed!");
    }

    // Somebody may want to repair it.
    private bool PutUnreadListAside()
    {
        try
        {
            if (_isListUnread && PathOf(ListFile, isGlobal: false) is { } path)
                StoredFile.PutAside(OwnFolders.Replaceable(path));

            _isListUnread = false;
            return true;
        }
        catch (Exception e) when (IsFileFault(e))
        {
            Repo.LogError("RecData SaveRecordList Exception:" + e.Message);
            return false;
        }
    }

    private void AddEntry(string key, ByteBuffer value)
    {
        m_recordKey.Add(key);
        SetValue(key, value);
        if (value.Span is [.., not 0])
            m_NeedDowndList.Add(key);
    }

    private void DropEntry(string key)
    {
        m_recordKey.Remove(key);
        m_NeedDowndList.Remove(key);
        DropValue(key);
    }

    private void SetValue(string key, ByteBuffer value)
    {
        DropValue(key);
        m_recordList[key] = value;
    }

    private void DropValue(string key)
    {
        if (m_recordList.Remove(key, out var value))
            ByteBuffer.DeleteByteBuffer(value);
    }
}
