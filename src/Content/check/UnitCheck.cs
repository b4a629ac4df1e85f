namespace Meridel.Content;

/// <summary>Whether the templates of the units can do what the tables ask of them.</summary>
internal sealed class UnitCheck(SourceAssets assets, Sources sources, Tables tables, NameCheck names, Faults faults)
{
    private const int SkillCaster = 1; // the unit that casts skill cards
    private const int Built = 1; // type of a unit on a stage that is a building
    private const int Attacks = 8; // the first slots of a unit's skills; birth and death have the others

    // A blow ends a little before its clip does, and a shot that was not fired by then never is.
    private const float LastShot = 0.9f;

    public void Run()
    {
        foreach (var stage in sources.Below(Kind.Stage.Place))
        {
            foreach (var unit in assets.Get<StageConfigData>(stage)?.Config.PlayerConfig.SelectMany(player => player.UnitConfigList) ?? [])
                names.Check(stage, nameof(unit.PrefabName), unit.UnitType == Built ? Kind.Building : Kind.Army, unit.PrefabName);
        }

        foreach (var unit in tables.Rows<SNPCData>("npcdata"))
        {
            var kind = unit.BigType == CardType.Building ? Kind.Building : Kind.Army;
            names.Check(sources.Find("exceldata/npcdata")!, $"row {unit.IDNPC}: {nameof(unit.PrefabName)}", kind, unit.PrefabName);
            if (sources.Find(kind.Place + unit.PrefabName) is not { } file || assets.Get<Node>(file) is not { } template)
                continue;

            CheckMeshes(file, template);
            CheckClips(file, template.Get<ClipPlayer>()?.Clips ?? [], sources.Find(Kind.Animation.Place + unit.PrefabName), AttacksOf(unit));
        }
    }

    // Hits, frost and selection colour only what hangs at the root.
    private void CheckMeshes(SourceFile file, Node template)
    {
        var meshes = new List<SkinDrawable>();
        template.GetAllBelow(meshes, inactive: true);
        if (meshes.Count > 0 && !meshes.Exists(mesh => mesh.Node.Parent == template))
            faults.Add(file, "the meshes of its model are no children of its root");
    }

    /// <param name="record">What happens in the clips. It has the template's name.</param>
    private void CheckClips(SourceFile template, Clip[] clips, SourceFile? record, IEnumerable<SSkillDataSub> skills)
    {
        var entries = assets.Get<AnimExtension>(record)?.ExtensionDataList ?? [];
        foreach (var entry in entries)
        {
            if (!Array.Exists(clips, clip => clip.Name == entry.AnimName))
                faults.Add(record!, $"there is no clip \"{entry.AnimName}\" in {template}");
        }

        foreach (var skill in skills)
        {
            var clip = Array.Find(clips, clip => clip.Name == skill.ActionName);
            if (clip is null)
                faults.Add(template, $"there is no clip \"{skill.ActionName}\" for skill {skill.IDSkillSub}");
            else if (!Array.Exists(entries, entry => entry.AnimName == clip.Name && Array.Exists(entry.EventList ?? [], e => IsShot(e, clip))))
                faults.Add(record ?? template, $"{clip.Name}: no {nameof(AnimEventType.BulletShootPoint)} before {LastShot} of the clip");
        }
    }

    private static bool IsShot(AnimEvent e, Clip clip) =>
        e is { EventType: AnimEventType.BulletShootPoint, FireType: AnimEventFireType.FireOnFrame } && e.FireTime / clip.FrameRate < LastShot * clip.Length;

    // The skill cards are attacks of the unit that casts them.
    private IEnumerable<SSkillDataSub> AttacksOf(SNPCData unit) =>
        unit.IDNPC == SkillCaster
            ? tables.Rows<SBaseCardData>("basecard").Select(card => tables.Row<SSkillDataSub>("subskill", card.SkillId)).OfType<SSkillDataSub>()
            : tables.SkillsOf(unit, Attacks);
}
