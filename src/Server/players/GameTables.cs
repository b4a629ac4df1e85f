/*
 * Loads cards, stage types and levels from the game's package once, when constructed, and answers
 * from memory afterwards. The constructor first takes the data key out of the start bundle's
 * settings, for Read cannot decrypt a table without it. Decks and experience are then judged by
 * what the tables gave.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Meridel.Server;

/// <summary>What the server knows of the game, from the package that the game itself is started from.</summary>
internal sealed class GameTables
{
    /// <summary>
    /// The decks begin at places 0, 4 and 8 of the open cards and wrap round at the end: with 10
    /// open cards the third takes 8, 9, then 0 to 5. With fewer than 8, a deck would repeat a card
    /// and fail IsDeck.
    /// </summary>
    private const int DeckSize = 8, FirstDecks = 3;

    private readonly SExpData[] _levels;

    public GameTables(string package)
    {
        using var start = new BundleReader(Path.Combine(package, "start.bundle"));
        using var settings = JsonDocument.Parse(start.Read("settings.json"), new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip });
        LuaCrypto.Key = Convert.FromHexString(settings.RootElement.GetProperty("DataKey").GetString()!);

        using var tables = new BundleReader(Path.Combine(package, "AssetBundle", Convert.ToHexStringLower(MD5.HashData("excel"u8))));
        OpenCards = [.. from card in Read<SBaseCardData>(tables, "basecard") where card.IsOpen == 1 select card.IDCard];
        StageTypes = [.. from stage in Read<SStageData>(tables, "stagedata") select stage.StageType];
        _levels = [.. from level in Read<SExpData>(tables, "experience") orderby level.Level select level];
    }

    /// <summary>Cards that players have.</summary>
    public int[] OpenCards { get; }

    public HashSet<int> StageTypes { get; }

    /// <summary>The level after so much experience, and what of it counts in that level.</summary>
    public (byte Level, long Experience) LevelOf(long experience)
    {
        // Each level's Exp is the price of leaving it, so the levels must ascend. With prices 100
        // and 200 before a last level, 250 gives the second level and 150 in it. The last has no
        // price, and keeps whatever is left.
        foreach (var level in _levels[..^1])
        {
            if (experience < level.Exp)
                return ((byte)level.Level, experience);

            experience -= level.Exp;
        }

        return ((byte)_levels[^1].Level, experience);
    }

    public bool IsDeck(int[] cards) =>
        cards.Length == DeckSize && cards.Distinct().Count() == DeckSize && cards.All(OpenCards.Contains);

    /// <summary>For a new player: each deck begins four cards after the one before.</summary>
    public List<Deck> NewDecks() =>
    [
        .. from number in Enumerable.Range(0, FirstDecks)
           let places = Enumerable.Range(number * DeckSize / 2, DeckSize)
           select new Deck($"Deck {number + 1}", [.. from place in places select OpenCards[place % OpenCards.Length]])
    ];

    private static IEnumerable<T> Read<T>(BundleReader tables, string name)
    {
        var text = LuaCrypto.Decrypt(tables.Read($"assets/restemp/exceldata/{name}.bytes"));
        var table = DataTableManager.Instance.CreateTableByData(name, typeof(T), text!) ?? throw new InvalidDataException($"Table {name} is damaged");
        return from row in table.GetData().Values select (T)row.GetStructData()!;
    }
}
