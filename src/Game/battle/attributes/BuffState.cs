using static Meridel.BUFF_ADD_CHECK_TYPE;

namespace Meridel;

public enum BUFF_ADD_CHECK_TYPE
{
    BUFF_ADD_CHECK_FAIL,
    BUFF_ADD_CHECK_ADD,
    /// <summary>A state without a time is applied anew.</summary>
    BUFF_ADD_CHECK_UPDATE,
    BUFF_ADD_CHECK_LAYER,
    BUFF_ADD_CHECK_UPDATE_TIME,
}

/// <summary>The rules by which a unit takes a state: anew, as a further layer, as more time, or not at all.</summary>
public static class BuffState
{
    private const int MostLayersAtOnce = 10;

    public static bool AddBuffStateFromSkill(Agent? agent, Agent? releaseAgent, int nStateId, EffectFlag buffflag) =>
        AddFrom(releaseAgent, agent, nStateId, 0, EffectSource.Skill, buffflag);

    public static bool AddBuffStateFromBuffState(Agent? agent, int nStateId, int nLayer) =>
        AddFrom(agent, agent, nStateId, nLayer, EffectSource.Buff, EffectFlag.None);

    /// <param name="nDefaultLayer">Layers beyond the first that a new buff begins with.</param>
    /// <param name="fLastTime">Seconds; 1 or less = the state's own time.</param>
    public static bool AddBuffState(
        Agent? agent, byte releaserPlayerId, short releaserUnitId, int nStateId, int nDefaultLayer,
        float fLastTime, EffectSource fromsource, EffectFlag buffflag, bool bIsFromServer)
    {
        if (Room.Current is null || !agent.Exists() || nStateId < 0 || TableTool.GetSkillDataDamage(nStateId) is not { } row)
            return false;

        if (nDefaultLayer is < 0 or > MostLayersAtOnce || nDefaultLayer >= MaxLayer(row))
            return false;

        var hub = agent!.AttributeEffect;
        var isGood = row.IsAvail == 1;
        if (!isGood && hub._statusManager.HaveStatus(StatusType.GoodImmunityBadStatus))
            return false;

        var time = fLastTime > 1 ? fLastTime : row.EffectTime;
        var cause = new Cause(releaserPlayerId, releaserUnitId, fromsource, isGood ? buffflag : buffflag | EffectFlag.IsBad);
        var buff = hub._buffManager.GetBuff(nStateId);
        switch (CheckAddState(buff, row))
        {
            case BUFF_ADD_CHECK_ADD:
                return AddNew(agent, row, nDefaultLayer, time, cause);
            case BUFF_ADD_CHECK_UPDATE:
                return !TakeBack(hub, nStateId) || AddSubEffect(agent, row, layer: 0, row.EffectTime, cause);
            case BUFF_ADD_CHECK_LAYER:
                var layer = buff!.Layer + 1;
                buff.SaveCurTime();
                return !TakeBack(hub, nStateId) || AddSubEffect(agent, row, layer, time, cause);
            case BUFF_ADD_CHECK_UPDATE_TIME:
                buff!.SetTime(time);
                buff.UpdateEffectTime(time);
                hub._statusManager.Renew(buff.EffectList);
                return true;
            default:
                return false;
        }
    }

    public static bool IsExistBuffState(Agent? agent, int nStateId) => BuffOf(agent, nStateId) is not null;

    public static int GetBuffLayerNumB(Agent? agent, int nStateId) => BuffOf(agent, nStateId)?.Layer ?? 0;

    /// <summary>A buff that loses its last layer is without effect at once, and gone at its next tick.</summary>
    public static bool DelBuffLayerNumB(Agent? agent, int nStateId, int nDelLayer)
    {
        if (nDelLayer <= 0 || BuffOf(agent, nStateId) is not { } buff || buff.Layer + 1 < nDelLayer)
            return false;

        // One that has lost its effects, as to a stronger state of its group, only waits for its end.
        var time = buff.IsValid() ? buff.Time : 0;
        var layer = buff.Layer - nDelLayer;
        var isGone = TakeBack(agent!.AttributeEffect, nStateId);
        if (isGone && layer >= 0 && time > Buff.NoTime && TableTool.GetSkillDataDamage(nStateId) is { } row)
            AddSubEffect(agent, row, layer, time, new Cause(agent.OwnerId, agent.ReleaserId, EffectSource.Buff, EffectFlag.IsRemainder));

        return true;
    }

    private static bool AddFrom(Agent? releaser, Agent? agent, int stateId, int layer, EffectSource source, EffectFlag flags) =>
        releaser is not null
        && AddBuffState(agent, releaser.OwnerId, releaser.ReleaserId, stateId, layer, 0, source, flags, bIsFromServer: false);

    private static BUFF_ADD_CHECK_TYPE CheckAddState(Buff? held, SSkillDataDamage row)
    {
        if (held is null || !held.IsValid())
            return BUFF_ADD_CHECK_ADD;

        if (row.EffectTime <= 0)
            return BUFF_ADD_CHECK_UPDATE;

        return held.Layer + 1 < MaxLayer(row) ? BUFF_ADD_CHECK_LAYER : BUFF_ADD_CHECK_UPDATE_TIME;
    }

    private static bool AddNew(Agent agent, SSkillDataDamage row, int layer, float time, Cause cause)
    {
        var hub = agent.AttributeEffect;
        var stateId = row.IDDamage;
        var group = GroupOf(stateId);
        if (group is not null && !WinGroup(hub, group))
            return false;

        // A buff that has ended but not yet left may still have effects, which must not count twice.
        if (!TakeBack(hub, stateId))
            return true;

        hub._buffManager.AddBuff(stateId, group?.MutexId ?? -1, true, 0, time, row.IsAvail == 1, deathDelete: true, MaxLayer(row));
        if (hub._buffManager.GetBuff(stateId) is not { TimesTakenBack: 0 } buff)
            return false; // whoever heard of it has shaken it off

        buff.TimeList.Clear();
        for (var i = 0; i < layer; i++)
            buff.SaveCurTime();

        return AddSubEffect(agent, row, layer, time, cause);
    }

    /// <summary>The holder of the group gives way to a higher level only.</summary>
    private static bool WinGroup(AttributeEffect hub, SBuffMutexData newcomer)
    {
        var holderId = hub._buffManager.GetMutexBuffId(newcomer.MutexId);
        if (hub._buffManager.GetBuff(holderId) is not { } holder || GroupOf(holderId) is not { } holderRow)
            return true;

        if (holder.IsValid() && holderRow.Level >= newcomer.Level)
            return false;

        hub.DelEffectByBuffId(holderId);
        return true;
    }

    /// <summary>False when whoever heard of it has given the state again.</summary>
    private static bool TakeBack(AttributeEffect hub, int stateId)
    {
        hub.DelEffectByBuffId(stateId);
        return hub._buffManager.GetBuff(stateId) is not { EffectList.Count: > 0 };
    }

    /// <summary>Applies the effects of the state, each as often as it has layers. False when the buff is gone.</summary>
    private static bool AddSubEffect(Agent agent, SSkillDataDamage row, int layer, float time, Cause cause)
    {
        var stateId = row.IDDamage;
        if (agent.AttributeEffect._buffManager.GetBuff(stateId) is not { } buff)
            return false;

        buff.Layer = layer;
        buff.SetTime(time); // first, for an effect may end the buff
        SkillDataDamageHelper.LoadEffectData(row);
        SkillDataDamageHelper.SetEffectData(agent, cause.PlayerId, cause.UnitId, stateId, stateId, time, cause.Source, cause.Flags);
        return true;
    }

    private static Buff? BuffOf(Agent? agent, int stateId) =>
        agent.Exists() ? agent!.AttributeEffect._buffManager.GetBuff(stateId) : null;

    private static SBuffMutexData? GroupOf(int stateId) =>
        TableTool.GetMutexData(stateId) is { } row && row.BuffId == stateId ? row : null;

    private static int MaxLayer(SSkillDataDamage row) => Math.Max(1, (int)row.OverLayer);

    /// <summary>Who brings a state, and how.</summary>
    private readonly record struct Cause(byte PlayerId, short UnitId, EffectSource Source, EffectFlag Flags);
}
