using System.Collections;

namespace Meridel;

// Loads ahead what clips and skills will show and play.
// What the birth needs is asked for at once, and the unit does nothing until it is there.
// All else is asked for when the unit becomes visible, and nobody waits for it.
public abstract partial class Agent
{
    /// <summary>What the request at hand needs. The list serves all units, one request at a time.</summary>
    private static readonly List<string> PreLoadNames = [];

    public bool WaitPreLoadBulletEffect;
    public bool WaitPreLoadAnimEffect;
    public bool WaitPreLoadAnimAudio;

    private readonly List<PreLoad> _preLoadsForLater = [];

    private enum PreLoadKind { AnimEffect, AnimAudio, BulletEffect }

    private bool IsWaitingForPreLoads => WaitPreLoadBulletEffect || WaitPreLoadAnimEffect || WaitPreLoadAnimAudio;

    public void StartPreLoadAnimEffect(AnimExtensionData data, bool isBornAnim) =>
        StartPreLoad(new PreLoad(PreLoadKind.AnimEffect, data.EventList), isBornAnim);

    public void StartPreLoadAnimAudio(AnimExtensionData data, bool isBornAnim) =>
        StartPreLoad(new PreLoad(PreLoadKind.AnimAudio, data.EventList), isBornAnim);

    public void StartPreLoadBulletEffect(SSkillDataSub? subSkill, bool isSkillBorn) =>
        StartPreLoad(new PreLoad(PreLoadKind.BulletEffect, Skill: subSkill), isSkillBorn);

    // The same as routines, for those who want to wait for the end.

    public IEnumerator PreLoadAnimEffect(AnimExtensionData data, bool isBornAnim) =>
        PreLoading(new PreLoad(PreLoadKind.AnimEffect, data.EventList), isBornAnim);

    public IEnumerator PreLoadAnimAudio(AnimExtensionData data, bool isBornAnim) =>
        PreLoading(new PreLoad(PreLoadKind.AnimAudio, data.EventList), isBornAnim);

    public IEnumerator PreLoadBulletEffect(SSkillDataSub? subSkill, bool isSkillBorn) =>
        PreLoading(new PreLoad(PreLoadKind.BulletEffect, Skill: subSkill), isSkillBorn);

    private void StartPreLoad(PreLoad preLoad, bool isForBirth)
    {
        if (preLoad.IsEmpty)
            return;

        if (!isForBirth && !_isVisible)
            _preLoadsForLater.Add(preLoad);
        else if (Request(preLoad, isForBirth) is { } missing)
            Run(WaitForPreLoad(preLoad, missing));
    }

    private IEnumerator PreLoading(PreLoad preLoad, bool isForBirth)
    {
        if (preLoad.IsEmpty)
            yield break;

        while (!isForBirth && !_isVisible)
            yield return Wait.Seconds(0.1f);

        if (Request(preLoad, isForBirth) is { } missing)
            yield return WaitForPreLoad(preLoad, missing);
    }

    private void RequestPreLoadsForLater()
    {
        for (var i = 0; i < _preLoadsForLater.Count; i++)
            Request(_preLoadsForLater[i], isForBirth: false);

        _preLoadsForLater.Clear();
    }

    /// <summary>Asks the pools. Gives the names that the birth has to wait for, if there are any.</summary>
    private List<string>? Request(PreLoad preLoad, bool isForBirth)
    {
        if (isForBirth && preLoad.Skill is { } skill && Unit is not { IsSynCreate: true })
            TakeBirthState(skill);

        PreLoadNames.Clear();
        switch (preLoad.Kind)
        {
            case PreLoadKind.AnimEffect: ListEffects(preLoad.Events!); break;
            case PreLoadKind.AnimAudio: ListSounds(preLoad.Events!); break;
            case PreLoadKind.BulletEffect: ListBulletEffects(preLoad.Skill!); break;
        }

        List<string>? missing = null;
        foreach (var name in PreLoadNames)
        {
            if (preLoad.Pool is not { } pool || pool.IsPreLoadComplete(name))
                continue;

            // A load that has failed is not tried again: the pool would log the same error at every birth.
            if (!pool.HasPreLoadFailed(name))
                pool.BuildPreLoadObj(name, loadAsync: true, unloadWhenFinish: true, null);

            // Between people all births take the same time. What they need was loaded with the battle.
            if (isForBirth && Room.Current is not { IsLockstep: true })
                (missing ??= []).Add(name);
        }

        return missing;
    }

    private IEnumerator WaitForPreLoad(PreLoad preLoad, List<string> names)
    {
        WaitFlag(preLoad.Kind) = true;
        _preLoadTime = TsTime.realtimeSinceStartup;
        foreach (var name in names)
        {
            while (preLoad.Pool?.IsPreLoadComplete(name) == false)
            {
                yield return Wait.FixedStep;

                // The time limit is checked here too: a unit restored by the server has no birth routine to do it.
                if (!WaitFlag(preLoad.Kind) || !KeepsWaitingForPreLoads())
                    yield break;
            }
        }

        WaitFlag(preLoad.Kind) = false;
    }

    private ref bool WaitFlag(PreLoadKind kind)
    {
        if (kind == PreLoadKind.BulletEffect)
            return ref WaitPreLoadBulletEffect;

        return ref kind == PreLoadKind.AnimEffect ? ref WaitPreLoadAnimEffect : ref WaitPreLoadAnimAudio;
    }

    private void ClearPreLoadWaits() => WaitPreLoadBulletEffect = WaitPreLoadAnimEffect = WaitPreLoadAnimAudio = false;

    /// <summary>A birth skill whose first shot is for the unit itself needs no bullet: its state is there from the start.</summary>
    private void TakeBirthState(SSkillDataSub skill)
    {
        if (skill is { IDDamage1: > 0, ShootTime1: >= 0 and <= 1 } && TableTool.GetSkillDataDamage(skill.IDDamage1) is { ActObj: 1 })
            BuffState.AddBuffStateFromSkill(this, this, skill.IDDamage1, EffectFlag.AttIsInitSkill);
    }

    private static void ListEffects(AnimEvent[] events)
    {
        foreach (var animEvent in events)
        {
            if (animEvent.EventType != AnimEventType.PlayEffect)
                continue;

            foreach (var effect in animEvent.EffectDataList ?? [])
                PreLoadNames.Add(effect.EffectPrefabName);
        }
    }

    /// <summary>Also loads the clips, for which nobody waits.</summary>
    private static void ListSounds(AnimEvent[] events)
    {
        foreach (var animEvent in events)
        {
            if (animEvent.EventType == AnimEventType.PlayAudio)
                PreLoadNames.Add(animEvent.AudioPrefabName);

            foreach (var clip in animEvent.AudioClipNameArr ?? [])
                NewPool.Audio?.LoadObject<Sound>(clip, null, "", clip);
        }
    }

    private static void ListBulletEffects(SSkillDataSub skill)
    {
        for (var shot = 1; shot <= AttackManager.MaxBullet; shot++)
        {
            if (ListEffectsOf(skill.Shot(shot).Bullet) is not { } bullet)
                continue;

            ListEffectsOf(bullet.AttackCreateBulletName);
            ListEffectsOf(bullet.DieCreateBulletName);
        }
    }

    private static BulletLib? ListEffectsOf(string? bulletName)
    {
        if (string.IsNullOrEmpty(bulletName) || ResourceLoadManager.Instance.GetBullet(bulletName) is not { } bullet)
            return null;

        var hit = bullet.UnitBeHitEffectObj;
        PreLoadNames.AddRange(bullet.MovingEffectName, bullet.AutoDieEffectName, bullet.TrailEffectName);
        PreLoadNames.AddRange(hit.EffctObjName, hit.MachineEffctObjName, hit.BuildingEffctObjName);
        return bullet;
    }

    /// <summary>One kind of asset for the events of a clip, or for a skill.</summary>
    private readonly record struct PreLoad(PreLoadKind Kind, AnimEvent[]? Events = null, SSkillDataSub? Skill = null)
    {
        public bool IsEmpty => Events is null && Skill is null;
        public NewSpawnPool? Pool => Kind == PreLoadKind.AnimAudio ? NewPool.AudioPrefab : NewPool.Particle;
    }
}
