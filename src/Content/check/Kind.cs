namespace Meridel.Content;

/// <summary>What others call by its name: a row of a table, or a file of a folder.</summary>
/// <param name="Word">For messages.</param>
/// <param name="Place">The table, or the folder.</param>
/// <param name="First">How the path of such a file begins, where the folder holds other things too.</param>
internal sealed record Kind(string Word, string Place, string? First = null)
{
    public static readonly Kind
        Text = new("text", "text_en"),
        Unit = new("unit", "npcdata"),
        Skill = new("skill", "skill"),
        SkillLevel = new("skill", "subskill"),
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
        Stage = new("stage", "others/stage/"),
        StageArea = new("stage area", "others/stagearea/"),
        Scene = new("scene", "scenes/", "scenes/meadow"),
        Army = new("unit template", "allprefabs/army/"),
        Building = new("building template", "allprefabs/building/"),
        Effect = new("effect", "allprefabs/effect/", "allprefabs/effect/hit_"),
        StatusIcon = new("effect", "allprefabs/effect/ui/");

    public bool Holds(SourceFile file) => file.Asset.StartsWith(Place, StringComparison.Ordinal);

    // What comes with the battle is still to be made. Until there is any of a kind, nothing counts as missing.
    public bool Has(object name, Sources sources, Tables tables) =>
        name is int id
            ? tables.Find(Place) is not { } table || table.GetRow(id) is not null
            : sources.Find(Place + name) is not null || !sources.Below(First ?? Place).Any();
}
