namespace Meridel;

/// <summary>
/// What a player has stored: in memory, and in a record file in his folder. Changes are written after the frame, at most
/// once a second, beside the old file, which gives way only to a whole one. A change turns to the player who is signed in,
/// so that nothing of one player ends up with another. What cannot be written waits in memory, whoever signs in meanwhile,
/// and a file that could not be read whole is put aside when the next one takes its place.
/// </summary>
public abstract class RecordStore
{
    private const float Pause = 1, LongPause = 5; // seconds after a save, and after one that has failed

    private static readonly List<RecordStore> All = [];

    private readonly string _fileName, _saving, _reading; // the last two as the log names them
    private readonly TsBinaryFile _filestream = new();
    private readonly Dictionary<string, byte[]> _unsaved = []; // by path: newer than the file there
    private readonly HashSet<string> _unread = []; // paths of files that hold more than could be read
    private int? _player; // whose contents these are: -1 before anybody has signed in, none before the first use
    private string _path = ""; // of his file
    private bool bDataChanged;
    private float _saveAt; // real time

    private protected RecordStore(string file, string saving, string reading)
    {
        _fileName = file;
        _saving = saving;
        _reading = reading;
        All.Add(this);
    }

    /// <summary>After every frame, and once more at the end.</summary>
    internal static void SaveChanged(bool isLast)
    {
        foreach (var store in All)
        {
            if ((store.bDataChanged || store._unsaved.Count > 0) && (isLast || Clock.RealNow >= store._saveAt))
                store.Save();

            if (isLast)
                store._saveAt = 0; // the next world's clock begins anew
        }
    }

    /// <summary>Takes the contents of the signed-in player's file. False when it is there and cannot be opened.</summary>
    private protected bool Read()
    {
        if (bDataChanged)
            Save();

        _player = Client.Instance.GlobalId;
        _path = Path.Combine(Utility.GetUserRootPath(isGlobal: false), _fileName);
        Clear();
        if (_unsaved.TryGetValue(_path, out var newer))
        {
            Unpack(newer);
            return true;
        }

        _unread.Remove(_path);
        try
        {
            if (StoredFile.Read(OwnFolders.Readable(_path)) is not { } content || Unpack(content))
                return true;

            _unread.Add(_path);
            Repo.LogError($"{_reading} Exception:{_player}/{_fileName} is damaged, it will be kept as .bad");
            return true;
        }
        catch (Exception e) when (StoredFile.IsFault(e))
        {
            _unread.Add(_path);
            Repo.LogError($"{_reading} Exception:{e.Message}");
            return false;
        }
    }

    /// <summary>To be called before a change.</summary>
    private protected void BeforeChange()
    {
        if (_player != Client.Instance.GlobalId)
            Read();
    }

    private protected void Changed() => bDataChanged = true;

    /// <summary>Empties the contents.</summary>
    private protected abstract void Clear();

    /// <summary>False when the file is damaged; what came before the damage is kept.</summary>
    private protected abstract bool ReadRecords(TsBinaryFile file);

    /// <summary>False when a record could not be written.</summary>
    private protected abstract bool WriteRecords(TsBinaryFile file);

    // Bytes behind the last record tell of a count that was damaged.
    private bool Unpack(byte[] content)
    {
        _filestream.Open(new MemoryStream(content));
        var isWhole = ReadRecords(_filestream) && _filestream.IsAtEnd;
        _filestream.CloseFile();
        return isWhole;
    }

    private void Pack()
    {
        var content = new MemoryStream();
        _filestream.Open(content);
        if (WriteRecords(_filestream))
            _unsaved[_path] = content.ToArray();

        _filestream.CloseFile();
        bDataChanged = false;
    }

    private void Save()
    {
        if (bDataChanged)
            Pack();

        foreach (var (path, content) in _unsaved)
        {
            if (WriteFile(path, content))
                _unsaved.Remove(path);
        }

        _saveAt = Clock.RealNow + (_unsaved.Count == 0 ? Pause : LongPause);
    }

    private bool WriteFile(string path, byte[] content)
    {
        try
        {
            StoredFile.Replace(OwnFolders.Replaceable(path), content, keepOld: _unread.Contains(path));
            _unread.Remove(path);
            return true;
        }
        catch (Exception e) when (StoredFile.IsFault(e))
        {
            Repo.LogError(e);
            Repo.LogErrorFormat(_saving + " {0} Is Failed!", _fileName);
            return false;
        }
    }
}
