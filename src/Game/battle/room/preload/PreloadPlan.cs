using System.Collections;

namespace Meridel;

/// <summary>
/// What something needs in a battle, found by one walk: call group, unit, skill, sub-skill, bullet. Rows, records and
/// names that are missing add nothing.
/// </summary>
internal sealed class PreloadPlan
{
    // Of SNPCData.Skill: birth, the normal ones, the others, death.
    private static readonly int[] SkillSlots = [9, 0, 1, 2, 3, 4, 5, 6, 7, 10];

    private const int ShotsOfSkill = 8;

    private readonly List<SNPCData> _wholeUnits = [];

    public List<Preload> Items { get; } = [];

    public void Start()
    {
        foreach (var item in Items)
            item.Start();
    }

    public IEnumerator Await()
    {
        foreach (var item in Items)
            yield return item.Await();
    }

    /// <summary>Starts it, waits for it, and moves the loading screen's bar on.</summary>
    public IEnumerator Load(float progress, float stride)
    {
        Start();
        foreach (var item in Items)
        {
            yield return item.Await();
            Scene.Report(progress += stride / Items.Count);
        }
    }

    public static IEnumerable<SNPCData> UnitsOf(SCardCallGroupData? group)
    {
        for (var slot = 1; group is not null && slot <= StageConfig.GroupSlots; slot++)
        {
            if (TableTool.GetNpcData(group.Place(slot).Unit) is { } unit)
                yield return unit;
        }
    }

    public PreloadPlan Units(SCardCallGroupData? group) => ForUnits(group, Unit);

    public PreloadPlan Skills(SCardCallGroupData? group) => ForUnits(group, Skills);

    public PreloadPlan UnitsWithSkills(SCardCallGroupData? group) => ForUnits(group, unit => Unit(unit).Skills(unit));

    public PreloadPlan Animations(SCardCallGroupData? group) => ForUnits(group, Animations);

    public PreloadPlan Skills(SNPCData? unit)
    {
        foreach (var slot in SkillSlots)
        {
            if (unit?.Skill(slot) is var (id, level))
                Skill(id, level);
        }

        return this;
    }

    public PreloadPlan Skill(int skillId, int level) => Shots(TableTool.GetSkillDataSub(skillId, level));

    public PreloadPlan SubSkill(int subSkillId) => Shots(TableTool.GetSkillDataSub(subSkillId));

    /// <summary>Its effects, and those of the bullets that it lets loose.</summary>
    public PreloadPlan Bullet(string? name)
    {
        if (FindBullet(name) is not { } bullet)
            return this;

        FlightAndHit(bullet);
        Effect(bullet.TrailEffectName);
        FlightAndHit(FindBullet(bullet.AttackCreateBulletName));
        FlightAndHit(FindBullet(bullet.DieCreateBulletName));
        return this;
    }

    /// <summary>Its template names the record, so that must be loaded.</summary>
    public PreloadPlan Animations(SNPCData? unit)
    {
        var template = unit is null ? null : RoomUnit.PoolOf(unit)?.GetPrefabObjectByName(unit.PrefabName);
        return template?.Get<Agent>()?.AnimExtensionFile is { } file
            ? Animations(ResourceLoadManager.Instance.GetAnimation(file))
            : this;
    }

    public PreloadPlan Animations(AnimExtension? animations)
    {
        foreach (var clip in animations?.ExtensionDataList ?? [])
        {
            foreach (var clipEvent in clip?.EventList ?? [])
                ClipEvent(clipEvent);
        }

        return this;
    }

    /// <summary>Its units or its skill, and all that they bring along.</summary>
    public void WholeCard(SBaseCardData? card, int groupId)
    {
        ForUnits(TableTool.GetCardCallGroupData(groupId), WholeUnit);
        if (TableTool.GetSkillDataSub(card?.SkillId ?? -1) is not { } skill)
            return;

        WholeUnit(TableTool.GetNpcData(UnitSkill.CasterRow));
        Shots(skill).Summoned(skill);
    }

    /// <summary>Its template and skills, and the units that it summons or produces.</summary>
    public PreloadPlan WholeUnit(SNPCData? unit)
    {
        if (unit is null || _wholeUnits.Contains(unit))
            return this;

        _wholeUnits.Add(unit);
        Unit(unit).Skills(unit);
        foreach (var slot in SkillSlots)
            Summoned(TableTool.GetSkillDataSub(unit.Skill(slot).Id, unit.Skill(slot).Level));

        return WholeUnit(TableTool.GetNpcData(TableTool.GetArmoryData(unit.IDNPC)?.ProduceID ?? -1));
    }

    /// <summary>The HUDs of all units, and the icon and effect of every status.</summary>
    public PreloadPlan HudsAndStatuses()
    {
        foreach (var hud in UIHUDManager.Instance.Templates)
            Add(PreloadKind.Template, NewPool.HUD, hud);

        foreach (var id in (CTableDataMng.GetData(ENUM_TABLE_TYPE.ENUM_TABLE_SKILL_DAMAGE) ?? []).Keys)
        {
            Add(PreloadKind.Template, NewPool.UIEffect, UIHUDStateEffect.IconOf(id));

            // The table says "-1" for none.
            if (TableTool.GetSkillDataDamage(id)?.StatusEffectName is { Length: > 2 } effect)
                Effect(effect);
        }

        return this;
    }

    /// <summary>What the clips of this plan's whole units play. Ask once their templates are loaded.</summary>
    public PreloadPlan AnimationsOfWholeUnits()
    {
        var plan = new PreloadPlan();
        foreach (var unit in _wholeUnits)
            plan.Animations(unit);

        return plan;
    }

    // A summoning shot calls the group that has the id of its state.
    private void Summoned(SSkillDataSub? skill)
    {
        for (var shot = 1; skill is not null && shot <= ShotsOfSkill; shot++)
        {
            var state = skill.Shot(shot).Damage;
            if (TableTool.GetSkillDataDamage(state)?.CalcType == DealDamage.Summons)
                ForUnits(TableTool.GetCardCallGroupData(state), WholeUnit);
        }
    }

    private PreloadPlan ForUnits(SCardCallGroupData? group, Func<SNPCData, PreloadPlan> add)
    {
        foreach (var unit in UnitsOf(group))
            add(unit);

        return this;
    }

    private PreloadPlan Unit(SNPCData unit)
    {
        Add(PreloadKind.Template, RoomUnit.PoolOf(unit), unit.PrefabName);
        return this;
    }

    private PreloadPlan Shots(SSkillDataSub? skill)
    {
        for (var shot = 1; skill is not null && shot <= ShotsOfSkill; shot++)
            Bullet(skill.Shot(shot).Bullet);

        return this;
    }

    private void FlightAndHit(BulletLib? bullet)
    {
        if (bullet is null)
            return;

        Effect(bullet.MovingEffectName);
        Effect(bullet.UnitBeHitEffectObj.EffctObjName);
        Effect(bullet.UnitBeHitEffectObj.MachineEffctObjName);
        Effect(bullet.UnitBeHitEffectObj.BuildingEffctObjName);
        Effect(bullet.AutoDieEffectName);
    }

    private void ClipEvent(AnimEvent clipEvent)
    {
        if (clipEvent.EventType == AnimEventType.PlayEffect)
        {
            foreach (var effect in clipEvent.EffectDataList ?? [])
                Effect(effect.EffectPrefabName);
        }

        if (clipEvent.EventType == AnimEventType.PlayAudio)
            Add(PreloadKind.Template, NewPool.AudioPrefab, clipEvent.AudioPrefabName);

        foreach (var sound in clipEvent.AudioClipNameArr ?? [])
            Add(PreloadKind.Sound, NewPool.Audio, sound);
    }

    private void Effect(string? name) => Add(PreloadKind.Template, NewPool.Particle, name);

    // Six soldiers of one kind are one load.
    private void Add(PreloadKind kind, NewSpawnPool? pool, string? name)
    {
        var item = new Preload(kind, pool, name);
        if (!string.IsNullOrEmpty(name) && !Items.Contains(item))
            Items.Add(item);
    }

    private static BulletLib? FindBullet(string? name) =>
        string.IsNullOrEmpty(name) ? null : ResourceLoadManager.Instance.GetBullet(name);
}
