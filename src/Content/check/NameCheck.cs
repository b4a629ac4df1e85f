/*
 * Follows names and ids from tables and JSON to the things they stand for, and reports those that
 * lead nowhere. Run goes through the listed table columns, the summoning states, the bullets, the
 * toys of the cards screen and last the JSON of the assets. All but the toys end in Check, which
 * asks Kind.Has. Tables must be filled before Run: one with faults is not searched for names, and
 * as a target it counts as having each id.
 */
using System.Text.Json;

namespace Meridel.Content;

/// <summary>What is called by its name must exist. A single thing that never comes holds up the loading screen of a battle.</summary>
internal sealed class NameCheck(SourceAssets assets, Sources sources, Tables tables, Faults faults)
{
    private const int Summons = 3; // how the hit of a state counts

    private static readonly char[] Digits = [.. "0123456789"];

    // Of "NPCID1", "NPCID2" and so on the number is left out.
    private static readonly (string Table, Kind Kind, string[] Columns)[] Columns =
    [
        ("npcdata", Kind.Text, ["IDName", "IDIntro"]),
        ("npcdata", Kind.Icon, ["NpcIcon"]),
        ("npcdata", Kind.Skill, ["IDBornSkill", "IDDeathSkill", "IDNormalSkill", "IDSkill"]),
        ("npcdata", Kind.Change, ["InitEffect"]),
        ("npcdata", Kind.UnitScript, ["ScriptFile"]),
        ("armorydata", Kind.Unit, ["ArmoryExID", "ProduceID"]),
        ("buffmutex", Kind.State, ["BuffId"]),
        ("itemdata", Kind.Item, ["PrefabName"]),
        ("itemdata", Kind.Text, ["IDName", "IDIntro"]),
        ("itemdata", Kind.Icon, ["Icon"]),
        ("skin", Kind.Building, ["PrefabName"]),
        ("skin", Kind.Text, ["NameId"]),
        ("guiddata", Kind.Text, ["IDtext"]),
        ("skill", Kind.SkillLevel, ["IDSkillSub"]),
        ("subskill", Kind.Text, ["IDName", "IDIntro"]),
        ("subskill", Kind.Icon, ["SkillIcon"]),
        ("subskill", Kind.State, ["IDDamage"]),
        ("subskill", Kind.Bullet, ["BulletName"]),
        ("stateeffect", Kind.Change, ["IDEffect"]),
        ("stateeffect", Kind.Effect, ["StatusEffectName"]),
        ("stateeffect", Kind.StatusIcon, ["StatusEffectUIName"]),
        ("basecard", Kind.Unit, ["NpcId"]),
        ("basecard", Kind.CallGroup, ["GroupId"]),
        ("basecard", Kind.SkillLevel, ["SkillId"]),
        ("basecard", Kind.Technology, ["TechnoIdLv"]),
        ("callgroup", Kind.Unit, ["NPCID"]),
        ("usecard", Kind.Card, ["IDCard"]),
        ("stagedata", Kind.Text, ["NameId", "DescId", "TipsId", "RuleId"]),
        ("stagedata", Kind.Scene, ["SceneFile"]),
        ("stagedata", Kind.StageArea, ["SceneFile"]),
        ("stagedata", Kind.Stage, ["DataFile"]),
    ];

    // Of records, templates and scenes.
    private static readonly Dictionary<string, Kind> Keys = new()
    {
        ["textID"] = Kind.Text,
        ["clipName"] = Kind.AudioClip,
        ["audioDataName"] = Kind.SoundSet,
        ["audioPrefabName"] = Kind.SoundSet,
        ["AudioPrefabName"] = Kind.Sound,
        ["AudioClipNameArr"] = Kind.AudioClip,
        ["EffectPrefabName"] = Kind.Effect,
        ["EffctObjName"] = Kind.Effect,
        ["MachineEffctObjName"] = Kind.Effect,
        ["BuildingEffctObjName"] = Kind.Effect,
        ["MovingEffectName"] = Kind.Effect,
        ["AutoDieEffectName"] = Kind.Effect,
        ["TrailEffectName"] = Kind.Effect,
        ["AttackCreateBulletName"] = Kind.Bullet,
        ["AttackCreateDamageId"] = Kind.State,
        ["DieCreateBulletName"] = Kind.Bullet,
        ["DieCreateDamageId"] = Kind.State,
        ["ScriptFile"] = Kind.BulletScript,
        ["_animExtensionFile"] = Kind.Animation,
        ["ExcelId"] = Kind.Unit,
    };

    public void Run()
    {
        foreach (var (table, kind, columns) in Columns)
            CheckTable(table, kind, columns);

        // The call group of a summoning state has the state's id.
        foreach (var state in tables.Rows<SSkillDataDamage>("stateeffect").Where(state => state.CalcType == Summons))
            Check(sources.Find("exceldata/stateeffect")!, $"row {state.IDDamage}", Kind.CallGroup, state.IDDamage);

        // The name of the template is worked out from the whole bullet by TemplateOf and does not
        // stand under a key, so the pass over the JSON below cannot check it.
        foreach (var file in sources.Below(Kind.Bullet.Place))
        {
            if (assets.Get<BulletLib>(file) is { } bullet)
                Check(file, nameof(bullet.HitType), Kind.BulletTemplate, AirBulletPool.TemplateOf(bullet));
        }

        CheckToys();
        foreach (var file in sources.Assets)
        {
            // The root has no kind, so a value is looked up only if a known key leads to it. A
            // file without JSON still gets the test of its references.
            if (assets.JsonOf(file) is { } json)
                CheckJson(file, Place.Root, json, null);

            // A panel that lasts would keep the icon loaded, and the next battle would wait for it for ever.
            if (file.Asset.StartsWith("allprefabs/ui/", StringComparison.Ordinal)
                && file.References.FirstOrDefault(Kind.Icon.Holds) is { } icon)
                faults.Add(file, $"refers to {icon}: card icons are shown by {nameof(UIImage)}.{nameof(UIImage.TextureName)}");
        }
    }

    /// <summary>An id below 1 names nothing, like an empty text.</summary>
    public void Check(SourceFile file, object place, Kind kind, object? name)
    {
        // The pattern "<= 0" matches only a boxed int. Among texts just "" and "-1" name nothing,
        // so the text "0" is looked up like any other name.
        if (name is not (null or "" or "-1" or <= 0) && !kind.Has(name, sources, tables))
            faults.Add(file, $"{place}: there is no {kind.Word} \"{name}\"");
    }

    /// <summary>The cards screen shows a card's unit as the toy that has the name of its icon.</summary>
    private void CheckToys()
    {
        if (sources.Find("allprefabs/ui/city/cardstage") is not { } stage || assets.Get<Node>(stage)?.Find("Table") is not { } toys)
            return;

        foreach (var card in tables.Rows<SBaseCardData>(Kind.Card.Place))
        {
            // A card whose unit has no row or no icon is passed over, as there is no name to seek
            // among the toys. This also covers skill cards, which have -1 for a unit.
            if (tables.Row<SNPCData>(Kind.Unit.Place, card.NpcId)?.NpcIcon is { Length: > 0 } toy && toys.Find(toy) is null)
                faults.Add(stage, $"{toys.Name}: there is no toy \"{toy}\" for card {card.IDCard}");
        }
    }

    private void CheckTable(string name, Kind kind, string[] columns)
    {
        if (tables.Find(name) is not { } table)
            return;

        // The columns come from the table's own definition, so an entry of Columns that matches
        // none of them checks nothing and raises no fault.
        foreach (var column in table.GetDefine().Columns)
        {
            // The whole name without its number is compared, in exact letter case: "IDSkill2"
            // becomes "IDSkill" and matches, while "IDSkillSub1" becomes "IDSkillSub" and does not
            // match "IDSkill". An entry of Columns must therefore not end in a digit itself.
            if (!columns.Contains(column.ColumnName.TrimEnd(Digits)))
                continue;

            foreach (var (id, row) in table.GetData())
                Check(sources.Find($"exceldata/{name}")!, $"row {id}: {column.ColumnName}", kind, row.GetColData(column.ColumnIndex));
        }
    }

    // Panels and triggers name their scripts by the same key.
    private static Kind? KindOf(string key, JsonElement owner)
    {
        // Keys tells letter case apart, and must: "audioPrefabName" names a set of sounds, but
        // "AudioPrefabName" a single sound. A key that is not listed gives null, and its value is
        // not looked up.
        if (key != nameof(UIScript._scriptFile))
            return Keys.GetValueOrDefault(key);

        // The type stands beside the key in the same object, which is why the owner is passed
        // along. An owner without a type counts as a panel.
        var isTrigger = owner.TryGetProperty("type", out var type) && type.ToString() == nameof(ScriptTrigger);
        return isTrigger ? Kind.TriggerScript : Kind.PanelScript;
    }

    /// <param name="kind">What a text or number here names.</param>
    private void CheckJson(SourceFile file, Place place, JsonElement value, Kind? kind)
    {
        if (value.ValueKind == JsonValueKind.Object)
        {
            // Each property gets its kind anew from its own key. A kind does not reach through an
            // object: in "clipName": {"x": "a"} the "a" is not looked up.
            foreach (var part in value.EnumerateObject())
                CheckJson(file, place.At(part.Name), part.Value, KindOf(part.Name, value));
        }
        else if (value.ValueKind == JsonValueKind.Array)
        {
            var index = 0;
            // Items inherit the kind of their list, so both texts in "AudioClipNameArr": ["a",
            // "b"] are sought as audio clips. Their places count from 0.
            foreach (var item in value.EnumerateArray())
                CheckJson(file, place.At(index++), item, kind);
        }
        else if (kind is not null)
        {
            // Only a number that fits an int becomes a row id; 1.5 is sought as the text "1.5". A
            // JSON null turns into an empty text, which Check lets pass.
            Check(file, place, kind, value.ValueKind == JsonValueKind.Number && value.TryGetInt32(out var id) ? id : value.ToString());
        }
    }
}
