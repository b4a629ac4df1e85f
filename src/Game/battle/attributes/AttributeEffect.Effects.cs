/*
 * Builds effects from table rows and moves them in and out of three lists: one for the current
 * hit, one for endless effects, one for timed ones. DoUseEffect fills in the effect, ChooseMode
 * picks its mode, and AddAndUseEffect checks it before ListFor names the list. Until a list takes
 * the effect it belongs to the caller, who must return it when it is refused. Undoing goes through
 * the effect's own Manager, or through all three lists when only ids are known.
 */
using Mode = Meridel.EffectExecuteMode;

namespace Meridel;

// Which effects a unit takes, which list they go to, and how they are taken away.
public partial class AttributeEffect
{
    public Effect? GetTempSingleEffect(EffectType effectType) => _onceEffectManager.GetEffect(effectType);

    /// <summary>
    /// Also true for a buff that has run out or lost its effects, until BuffManager.Logic removes
    /// it.
    /// </summary>
    public bool IsExistBuffStatus(int sStateId) => _buffManager.IsHaveBuff(sStateId);

    /// <summary>A unit cannot be frozen before its birth is over.</summary>
    public bool IsEnableDoEffect(EffectType eEffectNo) => eEffectNo != EffectType.StatusFrz501 || OwnerAgent is { IsBorned: true };

    /// <summary>The buff itself stays until its next tick.</summary>
    public void DelEffectByBuffId(int buffId)
    {
        if (_buffManager.GetBuff(buffId) is not { EffectList: var effects } buff)
            return;

        // The number marks this walk. If undoing an effect leads to another taking back (count up)
        // or to AddBuff (count 0), it no longer matches and the loop stops, so effects of a
        // renewed buff are left alone.
        var times = ++buff.TimesTakenBack;

        // An effect that is taken back leaves the list, and others may go with it: then the walk begins anew.
        for (var i = 0; i < effects.Count && buff.TimesTakenBack == times;)
        {
            var effect = effects[i];
            var count = effects.Count;
            var isAtWork = effect.EffectType != EffectType.Invalid && effect.ExecuteMode != Mode.Invalid;
            // An effect without a Manager yields null here, which counts as a failure: it is
            // logged and the walk goes on.
            if (isAtWork && effect.BuffId == buffId && effect.Manager?.UndoEffect(effect, 0, isForce: true) != true)
                Repo.LogError("UndoEffect failed.");

            // If undoing the first of three effects leaves two, the count differs and i returns to
            // 0. An unchanged count moves i on, so an effect that stays in the list cannot hold
            // the loop forever.
            i = effects.Count == count ? i + 1 : 0;
        }
    }

    public void ClearBadEffect()
    {
        _onceEffectManager.ClearBadEffect();
        _singleEffectManager.ClearBadEffect();
        _checkEffectManager.ClearBadEffect();
    }

    /// <summary>Applies a row of "effectdata".</summary>
    /// <param name="fEffectValue">The level.</param>
    internal bool DoUseEffect(
        byte releaserPlayerId, short releaserUnitId, int fromObjectId, int nEffectId, int fEffectValue,
        int nStateId, float fTime, EffectSource fromsource, EffectFlag buffflag)
    {
        // Nothing has been created yet, so there is nothing to give back.
        if (EffectCalc.RowOf(nEffectId) is not { } row)
            return false;

        var effect = Effect.Create();
        effect.EffectId = nEffectId;
        effect.Source = fromsource;
        effect.releaserPlayerId = releaserPlayerId;
        effect.releaserUnitId = releaserUnitId;
        effect.FromObjectId = fromObjectId;
        effect.BuffId = nStateId;
        effect.EffectType = (EffectType)row.EffectNo;
        effect.FormulaId = row.CalcType;
        effect.Param0 = row.param1;
        effect.EffectTime = effect.DataEffectTime = fTime;
        // Only the upper end is capped: level 12 with a MaxLevel of 10 becomes 10.
        effect.EffectLevel = Math.Min(fEffectValue, row.MaxLevel);
        effect.SetEffectFlag(buffflag);
        // ChooseMode reads the source, kind, time and flags, so all of these must be set first.
        effect.ExecuteMode = ChooseMode(effect);
        if (AddAndUseEffect(effect))
            return true;

        Effect.Delete(effect);
        return false;
    }

    /// <summary>An effect of no state and without an end.</summary>
    internal bool DoUseSingleEffect(
        byte releaserPlayerId, short releaserUnitId, int nEffectId, int fEffectValue, EffectSource fromsource) =>
        DoUseEffect(releaserPlayerId, releaserUnitId, -1, nEffectId, fEffectValue, -1, -1, fromsource, EffectFlag.None);

    /// <summary>An effect that is refused stays the caller's.</summary>
    internal bool AddAndUseEffect(Effect effect)
    {
        if (effect.Source == EffectSource.Unknown)
            return false;

        // BuffState puts IsBad on the effects of each state that is not marked as helpful.
        if (effect.HaveEffectFlag(EffectFlag.IsBad) && _statusManager.HaveStatus(StatusType.GoodImmunityBadStatus))
            return false;

        // MakeWayFor may undo a held effect, so the immunity check comes first: a newcomer refused
        // there leaves the held effect at work.
        if (effect.Source == EffectSource.Skill && !MakeWayFor(effect))
            return false;

        if (effect.IsUseMulti())
            effect.SetEffectFlag(EffectFlag.AttMulti);

        if (AttributeUtility.IsAttributeEffect(effect.EffectType))
            effect.SetEffectFlag(EffectFlag.AttEffect);

        if (effect.CalcLayer != 0)
            return false;

        if (ListFor(effect) is not { } list)
        {
            Repo.LogError("Invalid execute mode.");
            return false;
        }

        // From here on the effect belongs to the list, and the caller must not delete it.
        list.AddEffect(effect);
        return true;
    }

    /// <summary>The hit is over.</summary>
    internal void DelTempSingleEffect() => _onceEffectManager.UndoAndDelAllEffect();

    /// <summary>
    /// True says only that all three lists were asked, not that one of them had a match.
    /// </summary>
    internal bool UndoAndDelEffect(int effectId, int fromObjectId, EffectSource effectSource)
    {
        if (Repo.IsLog)
            Repo.Log("UndoAndDelEffect");

        _onceEffectManager.UndoAndDelEffect(effectId, fromObjectId, effectSource);
        _singleEffectManager.UndoAndDelEffect(effectId, fromObjectId, effectSource);
        _checkEffectManager.UndoAndDelEffect(effectId, fromObjectId, effectSource);
        return true;
    }

    /// <summary>
    /// False for null and for an effect that is in no list.
    /// </summary>
    internal bool UndoAndDelEffect(Effect? effect) => effect?.Manager?.UndoAndDelEffect(effect) ?? false;

    /// <summary>
    /// The order of the arms counts: a skill effect with 5 seconds is timed even if it carries
    /// AttIsInitSkill. With a time of -1, that flag gives Single and its absence SingleForever. A
    /// source not named here gets Invalid, which ListFor turns into a refusal.
    /// </summary>
    private static Mode ChooseMode(Effect effect) => effect.Source switch
    {
        EffectSource.Item or EffectSource.Jingu or EffectSource.GunDamageUp or EffectSource.SelfData => Mode.SingleForever,
        EffectSource.Skill or EffectSource.Buff when effect.EffectTime > 0 =>
            AttributeUtility.IsMultiTimeEffect(effect.EffectType) ? Mode.MultiTime : Mode.SingleTime,
        EffectSource.Skill when effect.HaveEffectFlag(EffectFlag.AttIsInitSkill) => Mode.Single,
        EffectSource.Skill or EffectSource.Buff => Mode.SingleForever,
        _ => Mode.Invalid,
    };

    private EffectManager? ListFor(Effect effect) => effect.ExecuteMode switch
    {
        Mode.Single when effect.HaveEffectFlag(EffectFlag.AttIsInitSkill) => _onceEffectManager,
        Mode.Single or Mode.SingleTime or Mode.MultiTime or Mode.MultiForever => _checkEffectManager,
        Mode.SingleForever => _singleEffectManager,
        _ => null,
    };

    /// <summary>A skill's effect is there once: takes its forerunner back, or answers that this one stays.</summary>
    private bool MakeWayFor(Effect effect)
    {
        // A forerunner has the same FromObjectId and the same EffectId; the same effect from
        // another object does not stand in the way.
        var held = _onceEffectManager.GetEffect(effect.FromObjectId, effect.EffectId)
            ?? _singleEffectManager.GetEffect(effect.FromObjectId, effect.EffectId)
            ?? _checkEffectManager.GetEffect(effect.FromObjectId, effect.EffectId);
        if (held is null)
            return true;

        // The undo comes last, so the held effect is touched only once the newcomer has won. An
        // effect that belongs to a state never replaces one; BuffState takes the old effects back
        // itself before it applies a state again.
        return !AttributeUtility.IsValidBuffId(effect.BuffId)
            && AttributeUtility.CanReplaceEffect(effect, held)
            && held.Manager!.UndoEffect(held, 0, isForce: true);
    }
}
