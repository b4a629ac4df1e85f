using System.Text.Json;

namespace Meridel.Server;

/// <summary>
/// All players, in one file that is always whole. One write is under way at a time, and all changes that come meanwhile
/// share the next.
/// </summary>
internal sealed partial class Accounts
{
    private const int MostAccounts = 10_000;

    private static readonly TimeSpan NextTry = TimeSpan.FromSeconds(5);
    private static readonly JsonSerializerOptions Form = new()
    {
        WriteIndented = true,
        RespectRequiredConstructorParameters = true,
        AllowTrailingCommas = true, // people edit the file
        ReadCommentHandling = JsonCommentHandling.Skip,
    };

    private readonly string _file;
    private readonly GameTables _tables;
    private readonly SortedDictionary<int, Account> _accounts = [];
    private readonly Dictionary<string, int> _ids = []; // by login
    private readonly Alarm _retry;
    private readonly string _firstSecret = Secrets.New();
    private List<Action<bool>> _waiting = []; // for the next write
    private int _lastId;
    private bool _isUnsaved;
    private bool _isUnread; // the file was damaged, and holds more than could be read

    public Accounts(PracticeServer server)
    {
        Directory.CreateDirectory(server.Options.Data);
        _file = Path.Combine(server.Options.Data, "accounts.json");
        _tables = server.Tables;
        _retry = new Alarm(server.Timers, () => Save());
        Disk = new DiskWork(server);
        var text = StoredFile.ReadText(_file);
        if (text is not null)
            Read(text, server.Log);

        Name = NameIn(text ?? "");
        foreach (var account in _accounts.Values.ToArray())
            Put(account with { Server = Name });
    }

    public DiskWork Disk { get; }

    /// <summary>The last write has found no room.</summary>
    public bool IsDiskFull { get; private set; }

    /// <summary>Games know by it which of their accounts are here. It goes wherever the file goes.</summary>
    public string Name { get; }

    /// <summary>The player whose account and secret these are.</summary>
    public Account? Find(string login, string secret) =>
        Find(_ids.GetValueOrDefault(login)) is { } account && Secrets.AreSame(account.SecretHash, Secrets.HashOf(secret))
            ? account
            : null;

    public Account? Find(int id) => _accounts.GetValueOrDefault(id);

    /// <summary>In place of the one with its id. It is not stored before <see cref="Save"/>.</summary>
    public void Put(Account account)
    {
        _accounts[account.Id] = account;
        _ids[account.Login] = account.Id;
        _lastId = Math.Max(_lastId, account.Id);
    }

    /// <summary>For the next guest.</summary>
    public string NewSecret() => _accounts.Count == 0 ? _firstSecret : Secrets.New();

    /// <summary>A new guest. When there are too many, the oldest blank one who is away makes room.</summary>
    /// <param name="done">Gets him once he is stored, or null.</param>
    public void Add(string secret, Func<int, bool> isPresent, Action<Account?> done)
    {
        if (_accounts.Count >= MostAccounts && !Remove(_accounts.Values.FirstOrDefault(old => old.IsBlank && !isPresent(old.Id))))
        {
            done(null);
            return;
        }

        var id = _lastId + 1;
        var account = new Account(
            Id: id,
            Server: Name,
            Login: $"guest{id}",
            SecretHash: Secrets.HashOf(secret),
            Name: NameOf(id),
            Experience: 0,
            Decks: _tables.FirstDecks,
            UnseenEnd: null,
            IsBlank: true);
        Put(account);
        Save(isStored =>
        {
            if (!isStored)
                Remove(account);

            done(isStored ? account : null);
        });
    }

    /// <param name="done">Hears whether all changes up to now are stored. Those that nobody takes back are tried again.</param>
    public void Save(Action<bool>? done = null)
    {
        _isUnsaved = true;
        if (done is not null)
            _waiting.Add(done);

        if (Disk.Waiting == 0)
            BeginWrite();
    }

    /// <param name="done">Comes when all changes up to now are stored, however many tries that takes.</param>
    public void SaveForGood(Action done)
    {
        Save(Hear);

        void Hear(bool isStored)
        {
            if (isStored)
                done();
            else
                _waiting.Add(Hear);
        }
    }

    public void SaveAtEnd()
    {
        if (Disk.Finish() || _isUnsaved)
            BeginWrite();

        Disk.Finish();
    }

    private void BeginWrite()
    {
        var accounts = _accounts.Values.ToArray();
        var waiting = _waiting;
        _waiting = [];
        _isUnsaved = false;
        _retry.Stop();
        Disk.Add("accounts", () => Write(accounts), fault =>
        {
            IsDiskFull = StoredFile.IsDiskFull(fault);
            EndWrite(waiting, isStored: fault is null);
        });
    }

    private void EndWrite(List<Action<bool>> waiting, bool isStored)
    {
        foreach (var done in waiting)
            done(isStored);

        if (Disk.Waiting > 0)
            return;

        if (_isUnsaved)
        {
            BeginWrite();
        }
        else if (!isStored)
        {
            _isUnsaved = true;
            _retry.Set(NextTry);
        }
    }

    private void Write(Account[] accounts)
    {
        StoredFile.Replace(_file, stream => JsonSerializer.Serialize(stream, accounts, Form), keepOld: _isUnread, isPrivate: true);
        _isUnread = false;
    }

    private bool Remove(Account? account) => account is not null && _accounts.Remove(account.Id) && _ids.Remove(account.Login);
}
