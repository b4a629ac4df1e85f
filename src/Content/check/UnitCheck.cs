namespace Meridel.Content;

/// <summary>Whether the templates of the units can do what the tables ask of them.</summary>
internal sealed class UnitCheck(SourceAssets assets, Sources sources, Tables tables, NameCheck names, Faults faults)
{
    private const int SkillCaster = 1; // the unit that casts skill cards
    private const int Built = 1; // type of a unit on a stage that is a building
    private const int SkillSlots = 11; // attacks, birth and death
    private const int Shots = 8; // of a skill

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
            // Flags are the items among the units.
            var kind = (TsObjType)unit.BigType is TsObjType.CtBuilding or TsObjType.CtItem ? Kind.Building : Kind.Army;
            names.Check(sources.Find("exceldata/npcdata")!, $"row {unit.IDNPC}: {nameof(unit.PrefabName)}", kind, unit.PrefabName);
            if (sources.Find(kind.Place + unit.PrefabName) is not { } file || assets.Get<Node>(file) is not { } template)
                continue;

            CheckMeshes(file, template);
            var clips = template.Get<ClipPlayer>()?.Clips ?? [];
            CheckClips(file, clips, sources.Find(Kind.Animation.Place + template.Get<Agent>()?.AnimExtensionFile), SkillsOf(unit));
            if (tables.Row<SArmoryData>("armorydata", unit.IDNPC)?.BuildAnim is { Length: > 0 } name
                && !clips.Any(clip => clip.Name == name))
                faults.Add(sources.Find("exceldata/armorydata")!, $"row {unit.IDNPC}: there is no clip \"{name}\" in {file}");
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

    /// <param name="record">What happens in the clips.</param>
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
            else if (ShootTimesOf(skill).Any(time => !entries.Any(entry => Fires(entry, clip, time))))
                faults.Add(record ?? template, $"{clip.Name}: no {nameof(AnimEventType.BulletShootPoint)} before {LastShot} of the clip");
        }
    }

    private static IEnumerable<float> ShootTimesOf(SSkillDataSub skill) =>
        Enumerable.Range(1, Shots).Select(skill.Shot).Where(shot => shot.Bullet is { Length: > 0 }).Select(shot => shot.Time);

    // An event fires all shots that are due by its frame.
    private static bool Fires(AnimExtensionData entry, Clip clip, float shootTime) =>
        entry.AnimName == clip.Name && Array.Exists(entry.EventList ?? [], e => IsShot(e, clip) && e.FireTime >= shootTime);

    private static bool IsShot(AnimEvent e, Clip clip) =>
        e is { EventType: AnimEventType.BulletShootPoint, FireType: AnimEventFireType.FireOnFrame }
        && e.FireTime / clip.FrameRate < LastShot * clip.Length;

    // The skill cards are attacks of the unit that casts them.
    private IEnumerable<SSkillDataSub> SkillsOf(SNPCData unit) =>
        unit.IDNPC == SkillCaster
            ? tables.Rows<SBaseCardData>("basecard")
                .Select(card => tables.Row<SSkillDataSub>("subskill", card.SkillId))
                .OfType<SSkillDataSub>()
            : Enumerable.Range(0, SkillSlots).Select(slot => tables.SkillOf(unit, slot)).OfType<SSkillDataSub>();
}
