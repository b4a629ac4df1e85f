/*
 * Ties each sort of named thing to the place where its names are looked up, so that the checks can
 * ask one question for tables and folders alike. Place is either the bare name of a table or a
 * folder prefix that ends in a slash. Has looks a name up there, and Holds tells whether a file
 * lies there.
 */
namespace Meridel.Content;

/// <summary>What others call by its name: a row of a table, or a file of a folder.</summary>
/// <param name="Word">For messages.</param>
/// <param name="Place">The table, or the folder.</param>
internal sealed record Kind(string Word, string Place)
{
    public static readonly Kind
        Text = new("text", "text_en"),
        Unit = new("unit", "npcdata"),
        Skill = new("skill", "skill"),
        SkillLevel = new("row of subskill", "subskill"),
        State = new("state effect", "stateeffect"),
        Change = new("effect", "effectdata"),
        Card = new("card", "basecard"),
        CallGroup = new("call group", "callgroup"),
        Technology = new("technology", "technocard"),
        Icon = new("icon", "textures/selectbattle/"),
        AudioClip = new("audio clip", "audio/"),
        Sound = new("sound", "audio/audioprefab/"),
        SoundSet = new("set of sounds", "others/audiodata/"),
        Animation = new("animation record", "others/animation/"),
        Bullet = new("bullet", "others/bullet/"),
        StageGroup = new("group of stages", "stages/"),
        Stage = new("stage", "others/stage/"),
        StageArea = new("stage area", "others/stagearea/"),
        Scene = new("scene", "scenes/"),
        Army = new("unit template", "allprefabs/army/"),
        Building = new("building template", "allprefabs/building/"),
        Item = new("item template", "allprefabs/item/"),
        BulletTemplate = new("bullet template", "allprefabs/other/bullet/"),
        UnitScript = new("unit script", "lua/game/roomunit/"),
        BulletScript = new("bullet script", "lua/game/bullet/"),
        PanelScript = new("panel script", "lua/game/ui/"),
        TriggerScript = new("trigger script", "lua/game/trigger/"),
        Effect = new("effect", "allprefabs/effect/"),
        StatusIcon = new("effect", "allprefabs/effect/ui/");

    /// <summary>
    /// The slash at the end of Place matters: "others/stage" without it would also hold the files
    /// of "others/stagearea/".
    /// </summary>
    public bool Holds(SourceFile file) => file.Asset.StartsWith(Place, StringComparison.Ordinal);

    /// <summary>
    /// The type of the name decides, not the kind: an int is sought as a row id, anything else as a
    /// path below Place. The text "12" for a unit would thus be sought as the file "npcdata12". A
    /// script "a.b" of a unit is sought as lua/game/roomunit/a/b.
    /// </summary>
    public bool Has(object name, Sources sources, Tables tables) =>
        name is int id
            ? tables.Has(Place, id)
            : sources.Find(Place + PathOf($"{name}")) is not null;

    // In the name of a module a dot stands for a folder.
    private string PathOf(string name) => Place.StartsWith("lua/", StringComparison.Ordinal) ? name.Replace('.', '/') : name;
}
