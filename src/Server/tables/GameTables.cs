/*
 * Loads the game's tables, first decks and stages once, in the constructor, and afterwards answers
 * questions from memory. The settings in the start bundle give the key that TablePack needs to
 * decrypt each table, so they are read first. The packs close when the constructor ends, so
 * whatever needs them, the layouts of the stages too, has to be read before that. FindStage and
 * LevelOf rely on the order in which the constructor sorts their arrays.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Meridel.Server;

/// <summary>What the server knows of the game, from the package that the game itself is started from.</summary>
internal sealed class GameTables
{
    private const int DeckSize = 8;

    private readonly SExpData[] _levels;
    private readonly Stage[] _stages;

    public GameTables(string package)
    {
        using var settings = ReadSettings(package);
        var key = Convert.FromHexString(settings.RootElement.GetProperty("DataKey").GetString()!);
        using var tables = new TablePack(OpenPack(package, "excel"), key);
        using var layouts = OpenPack(package, "stage");
        using var areas = OpenPack(package, "stagearea");
        Cards = tables.Read<SBaseCardData>("basecard");
        Groups = tables.Read<SCardCallGroupData>("callgroup");
        Skins = tables.Read<SSkinData>("skin");
        Kinds = ReadKinds(tables);
        OpenCards = [.. from card in Cards.Values where card.IsOpen == 1 select card.IDCard];
        FirstDecks =
        [
            .. settings.RootElement.GetProperty("FirstDecks").Deserialize<int[][]>()!
                .Select((cards, place) => new Deck($"Deck {place + 1}", cards)),
        ];
        // LevelOf walks these from the lowest level up and takes the last as the highest.
        _levels = [.. tables.Read<SExpData>("experience").Values.OrderBy(level => level.Level)];
        // Rows with the same type, scene and data file are one place. They are sorted before they
        // are grouped, so the first of a group has the lowest id: rows 12 and 15 of one place
        // become two stages that both have the id 12.
        _stages =
        [
            .. from row in tables.Read<SStageData>("stagedata").Values
               where Stage.CanHost(row)
               orderby row.StageId
               group row by (row.StageType, row.SceneFile, row.DataFile) into rows
               from row in rows
               select new Stage(rows.First().StageId, row, layouts, areas),
        ];
    }

    // By their ids.
    public Dictionary<int, SBaseCardData> Cards { get; }
    public Dictionary<int, SCardCallGroupData> Groups { get; }
    public Dictionary<int, SSkinData> Skins { get; }
    public Dictionary<int, UnitKind> Kinds { get; }

    /// <summary>Cards that players have.</summary>
    public int[] OpenCards { get; }

    /// <summary>Those of a new player.</summary>
    public Deck[] FirstDecks { get; }

    /// <param name="id">-1 takes the first of that type.</param>
    /// <param name="level">Of the player: it decides between the rows of one stage.</param>
    public Stage? FindStage(int type, int id, int level)
    {
        // With -1 this is the place with the lowest id of its type. Of its rows, the one with the
        // highest level that the player has reached wins: from rows for levels 1, 5 and 10, a
        // player of level 7 gets that for 5. An unknown id leaves first null, which matches no
        // stage, and the result is null.
        var first = Array.Find(_stages, stage => stage.Type == type && (id == -1 || id == stage.Id));
        return _stages.Where(stage => stage.Id == first?.Id && stage.LowestLevel <= level).MaxBy(stage => stage.LowestLevel);
    }

    /// <summary>The level after so much experience, and what of it counts in that level.</summary>
    public (byte Level, long Experience) LevelOf(long experience)
    {
        // Exp is the cost of leaving a level. With costs of 100 and 200, an experience of 250 pays
        // the first and leaves 150 in the second level. The last level has no cost to check, so it
        // keeps whatever remains.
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

    public int[] RandomDeck(Random random)
    {
        // A copy, for Shuffle works in place and would reorder OpenCards. The slice throws when
        // fewer than eight cards are open.
        int[] cards = [.. OpenCards];
        random.Shuffle(cards);
        return cards[..DeckSize];
    }

    private static Dictionary<int, UnitKind> ReadKinds(TablePack tables)
    {
        var skills = tables.Read<SSkillData>("skill");
        var subSkills = tables.Read<SSkillDataSub>("subskill");
        var states = tables.Read<SSkillDataDamage>("stateeffect");
        var producers = tables.Read<SArmoryData>("armorydata");

        // Follows each slot from its skill to the sub-skill for its level, then each shot to a
        // state, with the shot's Damage as the state's id. A skill may yield several entries, one
        // for each shot that summons. A missing skill leads to the key -1, and a slot without a
        // sub-skill is passed over.
        UnitKind KindOf(SNPCData row) => new(row, producers.GetValueOrDefault(row.IDNPC),
        [
            .. from slot in Enumerable.Range(0, UnitKind.SkillSlots)
               let skill = row.Skill(slot)
               let sub = subSkills.GetValueOrDefault(skills.GetValueOrDefault(skill.Id)?.SubSkill(skill.Level) ?? -1)
               where sub is not null
               from shot in Enumerable.Range(1, UnitKind.Shots)
               where states.GetValueOrDefault(sub.Shot(shot).Damage) is { CalcType: UnitKind.Summoning }
               select new Summons(slot, sub.IDSkillSub, sub.Shot(shot).Damage, sub.CoolDownTime),
        ]);

        return tables.Read<SNPCData>("npcdata").Values.ToDictionary(row => row.IDNPC, KindOf);
    }

    /// <summary>
    /// A bundle's file is named by the MD5 of its word, in lower-case hex.
    /// </summary>
    private static BundleReader OpenPack(string package, string word) =>
        new(Path.Combine(package, "AssetBundle", Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(word)))));

    private static JsonDocument ReadSettings(string package)
    {
        using var start = new BundleReader(Path.Combine(package, "start.bundle"));
        var withComments = new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip };
        return JsonDocument.Parse(start.Read("settings.json"), withComments);
    }

    /// <summary>
    /// Owns the pack it is given and closes it with itself.
    /// </summary>
    private sealed class TablePack(BundleReader pack, byte[] key) : IDisposable
    {
        /// <summary>The rows by their ids.</summary>
        public Dictionary<int, T> Read<T>(string name)
        {
            var text = LuaCrypto.Decrypt(pack.Read($"assets/restemp/exceldata/{name}.bytes"), key);
            var table = DataTableManager.Instance.CreateTableByData(name, typeof(T), text!)
                ?? throw new InvalidDataException($"Table {name} is damaged");
            return table.GetData().ToDictionary(row => row.Key, row => (T)row.Value.GetStructData()!);
        }

        public void Dispose() => pack.Dispose();
    }
}
