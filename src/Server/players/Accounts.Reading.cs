using System.Text.Json;
using System.Text.RegularExpressions;

namespace Meridel.Server;

// People edit the file. While it is JSON, a slip costs an account only what it has hit, and nobody else anything.
internal sealed partial class Accounts
{
    private const int HighestId = 1_000_000_000;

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
            Note(log, "no account is read", e.Message); // games ask their players before they begin anew here
        }
    }

    // Who he is must be right. All else is a new player's where it is not.
    private void Read(JsonElement entry, ServerLog log)
    {
        var lost = new List<string>();
        var id = Take<int>(entry, nameof(Account.Id), lost);
        var login = Take<string>(entry, nameof(Account.Login), lost);
        var hash = Take<string>(entry, nameof(Account.SecretHash), lost);
        if (login is null || hash is null || id is < 1 or > HighestId)
        {
            Note(log, "one account is not read", $"nobody can sign in as {login ?? "null"}, {id}");
            return;
        }

        if (_accounts.ContainsKey(id) || _ids.ContainsKey(login))
        {
            Note(log, "one account is not read", $"there is another {login} or {id}");
            return;
        }

        var hasEnd = entry.TryGetProperty(nameof(Account.UnseenEnd), out var end) && end.ValueKind != JsonValueKind.Null;
        Put(new Account(
            Id: id,
            Server: null, // known once all are read
            Login: login,
            SecretHash: hash,
            Name: Take<string>(entry, nameof(Account.Name), lost) ?? NameOf(id),
            Experience: Math.Clamp(Take<long>(entry, nameof(Account.Experience), lost), 0, int.MaxValue),
            Decks: DecksIn(Take<JsonElement[]>(entry, nameof(Account.Decks), lost) ?? [], lost),
            UnseenEnd: hasEnd ? Take<BattleEnd>(entry, nameof(Account.UnseenEnd), lost) : null,
            IsBlank: entry.TryGetProperty(nameof(Account.IsBlank), out var isBlank) && isBlank.ValueKind == JsonValueKind.True));
        if (lost.Count > 0)
            Note(log, $"{login} begins anew with a part", string.Join(", ", lost));
    }

    private Deck[] DecksIn(JsonElement[] entries, List<string> lost)
    {
        // What stands in the place of a deck is that deck, but what is one too many is none.
        if (entries.Length > _tables.FirstDecks.Length)
        {
            lost.Add($"one of the {nameof(Account.Decks)}");
            entries = Array.FindAll(entries, entry => entry.ValueKind == JsonValueKind.Object);
        }

        return [.. _tables.FirstDecks.Select((first, place) => DeckIn(entries.ElementAtOrDefault(place), first, lost))];
    }

    // Cards may have gone since the last time.
    private Deck DeckIn(JsonElement entry, Deck first, List<string> lost)
    {
        var name = Take<string>(entry, nameof(Deck.Name), lost) ?? first.Name;
        var cards = Take<int[]>(entry, nameof(Deck.Cards), lost) ?? [];
        return new Deck(name, _tables.IsDeck(cards) ? cards : first.Cards);
    }

    /// <summary>What is missing, null or of another kind is noted as lost.</summary>
    private static T? Take<T>(JsonElement entry, string member, List<string> lost)
    {
        try
        {
            if (entry.ValueKind == JsonValueKind.Object && entry.TryGetProperty(member, out var value)
                && value.ValueKind != JsonValueKind.Null)
                return value.Deserialize<T>(Form);
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            // Of another kind, or there is a name with half a character in it.
        }

        lost.Add(member);
        return default;
    }

    private void Note(ServerLog log, string loss, string reason)
    {
        _isUnread = true;
        log.Add("disk", $"{_file} is damaged and will be kept as {StoredFile.Aside}, {loss}: {reason}", 0);
    }

    private static string NameOf(int id) => $"Player {id}";
}
