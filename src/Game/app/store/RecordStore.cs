using System.Globalization;

namespace Meridel;

/// <summary>
/// What a player has stored: in memory, and in a record file in his folder. Changes are written after the frame, beside
/// the old file, which gives way only to a whole one. A change turns to the player who is signed in, so that nothing of
/// one player ends up with another.
/// </summary>
public abstract class RecordStore
{
    private const float RetryAfter = 5; // seconds, when the disk is full

    private static readonly List<RecordStore> All = [];

    private readonly string _file, _saving, _reading; // the last two as the log names them
    private readonly TsBinaryFile _filestream = new();
    private int? _player; // whose contents these are: -1 before anybody has signed in, none before the first use
    private bool _isChanged;
    private float _saveAt; // real time

    private protected RecordStore(string file, string saving, string reading)
    {
        _file = file;
        _saving = saving;
        _reading = reading;
        All.Add(this);
    }

    private string PlayersFile =>
        _player < 0 ? _file : $"{_player!.Value.ToString(CultureInfo.InvariantCulture)}/{_file}";

    /// <summary>After every frame, and once more at the end.</summary>
    internal static void SaveChanged(bool isLast)
    {
        foreach (var store in All)
        {
            if (store._isChanged && (isLast || Clock.RealNow >= store._saveAt))
                store.Save();
        }
    }

    /// <summary>Takes the contents of the signed-in player's file.</summary>
    private protected void Read()
    {
        var player = Client.Instance.GlobalId;
        if (_isChanged && !Save() && player == _player)
            return; // what is here is newer than the file

        _player = player;
        _isChanged = false;
        Clear();
        if (!_filestream.OpenFile(PlayersFile, FileMode.Open, isGlobal: true))
            return;

        if (!ReadRecords(_filestream))
        {
            // The next save would lose for good what could not be read.
            Repo.LogError($"{_reading} Exception:{PlayersFile} is damaged, a copy is kept");
            _filestream.KeepCopy(".bad");
        }

        _filestream.CloseFile();
    }

    /// <summary>To be called before a change.</summary>
    private protected void BeforeChange()
    {
        if (_player != Client.Instance.GlobalId)
            Read();
    }

    private protected void Changed() => _isChanged = true;

    /// <summary>Empties the contents.</summary>
    private protected abstract void Clear();

    /// <summary>False when the file ends too early; what came before is kept.</summary>
    private protected abstract bool ReadRecords(TsBinaryFile file);

    /// <summary>False when a record could not be written.</summary>
    private protected abstract bool WriteRecords(TsBinaryFile file);

    private bool Save()
    {
        var isSaved = _filestream.OpenReplacement(PlayersFile, isGlobal: true) && WriteRecords(_filestream) && _filestream.Commit();
        _isChanged = !isSaved;
        _saveAt = isSaved ? 0 : Clock.RealNow + RetryAfter;
        if (isSaved)
            return true;

        _filestream.CloseFile();
        Repo.LogErrorFormat(_saving + " {0} Is Failed!", _file);
        return false;
    }
}
