using System.Text.Json;
using System.Text.RegularExpressions;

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
        RespectNullableAnnotations = true,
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
        var account = new Account
        {
            Id = id,
            Server = Name,
            Login = $"guest{id}",
            SecretHash = Secrets.HashOf(secret),
            Name = $"Player {id}",
            Decks = _tables.FirstDecks,
            IsBlank = true,
        };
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

    // It stands with each account, and is found in a damaged file, too: games ask their players before they begin anew there.
    // A file that an older server has written has none. Then it follows from the first account, even before that is there.
    private string NameIn(string file) => ServerName().Match(file) is { Success: true } name
        ? name.Groups[1].Value
        : Secrets.HashOf(_accounts.Count > 0 ? _accounts.Values.First().SecretHash : Secrets.HashOf(_firstSecret))[..32];

    [GeneratedRegex($"\"{nameof(Account.Server)}\"\\s*:\\s*\"([0-9a-f]{{32}})\"")]
    private static partial Regex ServerName();

    private void Read(string text, ServerLog log)
    {
        try
        {
            foreach (var entry in JsonSerializer.Deserialize<JsonElement[]>(text, Form) ?? [])
                Read(entry, log);
        }
        catch (JsonException e)
        {
            Note(log, "no account is read", e.Message);
        }
    }

    // A slip costs nobody else his account.
    private void Read(JsonElement entry, ServerLog log)
    {
        try
        {
            var account = entry.Deserialize<Account>(Form) ?? throw new JsonException("it is null");
            if (_accounts.ContainsKey(account.Id) || _ids.ContainsKey(account.Login))
                throw new JsonException($"there is another {account.Login} or {account.Id}");

            Put(Mend(account));
        }
        catch (JsonException e)
        {
            Note(log, "one account is not read", e.Message);
        }
    }

    private void Note(ServerLog log, string loss, string reason)
    {
        _isUnread = true;
        log.Add("disk", $"{_file} is damaged and will be kept as {StoredFile.Aside}, {loss}: {reason}", 0);
    }

    // Cards may have gone since the last time.
    private Account Mend(Account account) => account with { Decks = Array.ConvertAll(account.Decks, Mend) };

    private Deck Mend(Deck deck) => _tables.IsDeck(deck.Cards) ? deck : deck with { Cards = _tables.FirstDecks[0].Cards };
}
