/*
 * Gives the battle and the scripts one place to ask a unit about its statuses, states, targets and
 * hate, and passes nearly all of it on to the managers that hold the data. News comes back through
 * OnAfterChangeEffectValue, OnEffectChange and OnStatusChange, which OnStarted hands to
 * _attributeEffect as callbacks; they turn a changed attribute or status into hit points, planner
 * properties and materials.
 */
namespace Meridel;

public enum HateFromOrigin { HateFromDamage, HateFromObjType }

// Statuses, states, targets and hate, as the rest of the battle and the scripts ask for them.
public abstract partial class Agent
{
    // What the attributes report.

    public void OnAfterChangeEffectValue(EffectType effectType, float oldValue, bool isBaseProp, bool isUndo)
    {
        // The maximum has already changed by now, so the old one is passed on for the difference:
        // a rise from 100 to 120 gives a living unit 20 more hit points.
        if (effectType == EffectType.MaxHp1)
            OnAfterModifyMaxHp(oldValue);
    }

    /// <summary>Empty here: scripts may put their own in its place.</summary>
    public void OnEffectChange(int effectId, int effectLevel, bool isAdd) { }

    public void OnStatusChange(StatusType status, EffectType effectType, bool isAdd)
    {
        if (status == StatusType.GoodImmunityBadStatus)
            ClearBadEffectStatus();
        else if (status == StatusType.BadStatusFrz)
            StatusFrz(isAdd);

        // Without an effect type there is no material to look up. AddStatus below passes Invalid
        // itself.
        if (effectType == EffectType.Invalid || MaterialModifier.Instance is not { } modifier)
            return;

        if (isAdd)
            modifier.SetupMaterialForAgent(this, CParamNode.ELogicType.EffectType, (int)effectType);
        else
            modifier.RecoveryMaterialForAgent(this, CParamNode.ELogicType.EffectType, (int)effectType);
    }

    // Statuses and states.

    public void AddStatus(StatusType status, Agent creator, int buffId, float time, float value) =>
        _attributeEffect.StatusManager.AddStatus(
            status, creator.OwnerId, creator.ReleaserId, buffId, time, value, EffectType.Invalid, bIsFromServer: false);

    public void DelStatus(StatusType status) => _attributeEffect.StatusManager.RemoveStatus(status);

    /// <summary>
    /// SetCurHP asks this for GoodImmunityDamage, and drops a change of 0 or less while that status
    /// is on.
    /// </summary>
    public bool IsHaveStatus(StatusType status) => _attributeEffect.StatusManager.HaveStatus(status);

    /// <summary>Lets the status absorb as much of the amount as it can.</summary>
    public bool CastStatusValue(StatusType status, ref float remain) =>
        _attributeEffect.StatusManager.CastStatusValue(status, ref remain);

    public void SetCannotBeHitStatus(bool on)
    {
        // The unit is its own creator here. Switching off goes by the type of the status alone,
        // whoever set it.
        if (on)
            AddStatus(StatusType.EffectSwitchStatusCannotBeHit, this, -1, -1, 0);
        else
            DelStatus(StatusType.EffectSwitchStatusCannotBeHit);
    }

    public void StatusFrz(bool isAdd)
    {
        // InFrz is written both ways, before anything else. Only a freeze drops the reaction, and
        // only a thaw sets AtTargetPos here.
        _worldState.SetWsProperty(PropKey.InFrz, isAdd);
        if (isAdd)
            DropReaction();
        else
            _worldState.SetWsProperty(PropKey.AtTargetPos, true);
    }

    public void ClearBadEffectStatus()
    {
        // Buffs, effects and statuses are kept apart, so each store has to be cleared of its bad
        // ones.
        _attributeEffect.BuffManager.ClearBadBuff();
        _attributeEffect.ClearBadEffect();
        _attributeEffect.StatusManager.ClearBadStatus();
    }

    public bool IsHaveState(int stateId) => BuffState.IsExistBuffState(this, stateId);

    public void AddState(int stateId) => BuffState.AddBuffStateFromBuffState(this, stateId, 0);

    /// <summary>Takes one layer off.</summary>
    public void DeleteState(int stateId) => BuffState.DelBuffLayerNumB(this, stateId, 1);

    // Targets.

    public void SetAttackData(int skillIndex, Agent? target)
    {
        // Stores the wish only; nothing is cast here. GetDesiredTarget gives the target back as
        // long as it lives.
        _skillManager.DesiredSkillIndex = skillIndex;
        _targetManager.SetDesiredTarget(target);
    }

    /// <summary>None when it has died.</summary>
    public Agent? GetDesiredTarget() => _targetManager.DesiredTarget is { IsAlive: true } target ? target : null;

    public ushort SearchRange() => (ushort)_attributeBasic.SearchRange;

    // Hate.

    public virtual void AddHateValue(Agent attacker, float value, HateFromOrigin origin) { }

    public void FirstAddHateIntoRange(Agent target, float value) => HateList.FirstAddHateIntoRange(target, value);

    /// <summary>
    /// ForgetLastLife clears HateList directly, so a step added here would not run when a new life
    /// begins.
    /// </summary>
    public void ClearHate() => HateList.ClearHate();

    public bool IsHateEmpty() => HateList.IsEmpty();

    public void ReHateSort() => HateList.RefreshHate();

    public Agent? GetTargetFromHateList() => HateList.GetAttackTarget();

    public Agent? GetTargetFromHateListByDis(float sqrDistance) => HateList.GetAttackTargetByDis(sqrDistance);

    public void SetPullHate(List<Agent> targets) => HateList.SetPullHate(targets);

    // Parts of a building that stand free while it lives.

    public virtual void BreakChildObj() { }

    /// <summary>
    /// OnDeath calls this after the killer and the script have been told, and before the particles
    /// and the bar are removed.
    /// </summary>
    public virtual void CompChildObj() { }
}
