using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Meridel.Server;

/// <summary>All players, in one file that is always whole.</summary>
internal sealed class Accounts
{
    private static readonly JsonSerializerOptions Form = new() { WriteIndented = true };

    private readonly string _file;
    private readonly GameTables _tables;
    private readonly List<Account> _accounts;

    public Accounts(string folder, GameTables tables)
    {
        Directory.CreateDirectory(folder);
        _file = Path.Combine(folder, "accounts.json");
        _tables = tables;
        _accounts = Read();
    }

    /// <summary>The player whose account and secret these are.</summary>
    public Account? Find(string login, string secret)
    {
        var hash = HashOf(secret);
        return _accounts.Find(account => account.Login == login
            && CryptographicOperations.FixedTimeEquals(Encoding.ASCII.GetBytes(account.SecretHash), Encoding.ASCII.GetBytes(hash)));
    }

    public Account? Find(int id) => _accounts.Find(account => account.Id == id);

    public Account Add(out string secret)
    {
        secret = NewSecret();
        var id = _accounts.Count == 0 ? 1 : _accounts[^1].Id + 1;
        var account = new Account
        {
            Id = id,
            Login = $"guest{id}",
            SecretHash = HashOf(secret),
            Name = $"Player {id}",
            Decks = _tables.NewDecks(),
        };
        _accounts.Add(account);
        Save();
        return account;
    }

    public void Save()
    {
        using var file = new AtomicFile(_file, isPrivate: true);
        JsonSerializer.Serialize(file.Stream, _accounts, Form);
        file.Commit();
    }

    /// <summary>Nobody can guess it.</summary>
    public static string NewSecret() => RandomNumberGenerator.GetHexString(32, lowercase: true);

    private List<Account> Read()
    {
        try
        {
            var accounts = File.Exists(_file) ? JsonSerializer.Deserialize<List<Account>>(File.ReadAllBytes(_file)) ?? [] : [];
            accounts.ForEach(Mend);
            return accounts;
        }
        catch (JsonException)
        {
            // Somebody may want to repair it.
            File.Move(_file, _file + ".damaged", overwrite: true);
            return [];
        }
    }

    // Cards may have gone since the last time.
    private void Mend(Account account)
    {
        for (var i = 0; i < account.Decks.Count; i++)
        {
            if (!_tables.IsDeck(account.Decks[i].Cards))
                account.Decks[i] = account.Decks[i] with { Cards = _tables.NewDecks()[0].Cards };
        }
    }

    private static string HashOf(string secret) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));
}
