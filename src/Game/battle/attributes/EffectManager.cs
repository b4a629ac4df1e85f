using Mode = Meridel.EffectExecuteMode;

namespace Meridel;

/// <summary>
/// A list of effects on one unit: carries them out, times them and takes them back. An effect that was taken back
/// stays listed, with the mode Invalid, until a tick or a deletion returns it to the pool. The unit hears of every
/// change at once, and may shorten the list in answer; so every walk checks its index anew.
/// </summary>
public sealed partial class EffectManager(AttributeEffect owner)
{
    private readonly List<Effect> _effectList = [];

    /// <summary>Lists the effect and carries it out.</summary>
    public bool AddEffect(Effect effect)
    {
        if (_effectList.Contains(effect))
        {
            Repo.LogError("Duplicate effect");
            return false;
        }

        effect.Manager = this;
        _effectList.Add(effect);
        DoUseEffect(effect, 0);
        return true;
    }

    /// <summary>The tick that uses an effect's time up is its last; the next takes it back, the third drops it.</summary>
    public void Logic(float fFrameIntervalTime)
    {
        ClearInvalidEffect();
        for (var i = 0; i < _effectList.Count; i++)
        {
            var effect = _effectList[i];
            if (effect.IsValid())
                DoUseEffect(effect, fFrameIntervalTime);
            else if (effect.ExecuteMode != Mode.Invalid && !UndoEffect(effect, fFrameIntervalTime, isForce: false))
                Repo.LogError("UndoEffect failed.");
        }
    }

    public void UndoAndDelAllEffect()
    {
        while (_effectList is [var effect, ..])
        {
            UndoEffect(effect, 0, isForce: true);
            Remove(effect);
        }
    }

    /// <summary>An id of -1 matches all.</summary>
    public bool UndoAndDelEffect(int effectId, int fromObjectId, EffectSource source)
    {
        for (var i = _effectList.Count - 1; i >= 0; i = Math.Min(i, _effectList.Count) - 1)
        {
            var effect = _effectList[i];
            var hasId = effectId == -1 || effect.EffectId == effectId;
            var hasOrigin = fromObjectId == -1 || effect.FromObjectId == fromObjectId;
            if (hasId && hasOrigin && effect.Source == source)
                UndoAndDelEffect(effect);
        }

        return true;
    }

    public bool UndoAndDelEffect(Effect? effect)
    {
        if (effect is null)
            return false;

        if (!UndoEffect(effect, 0, isForce: true))
        {
            Repo.LogError("UndoEffect failed.");
            return false;
        }

        Remove(effect);
        return true;
    }

    public void ClearBadEffect()
    {
        for (var i = _effectList.Count - 1; i >= 0; i = Math.Min(i, _effectList.Count) - 1)
        {
            var effect = _effectList[i];
            if (!effect.HaveEffectFlag(EffectFlag.IsBad))
                continue;

            UndoEffect(effect, 0, isForce: true);
            Remove(effect);
        }
    }

    /// <summary>The first of this kind, also one that was taken back.</summary>
    public Effect? GetEffect(EffectType effectType)
    {
        if (effectType == EffectType.Invalid)
            return null;

        foreach (var effect in _effectList)
        {
            if (effect.EffectType == effectType)
                return effect;
        }

        return null;
    }

    /// <summary>The first of this origin and id that is still at work.</summary>
    public Effect? GetEffect(int fromObjectId, int effectId)
    {
        if (fromObjectId == -1 || effectId < 0)
            return null;

        foreach (var effect in _effectList)
        {
            if (effect.ExecuteMode != Mode.Invalid && effect.FromObjectId == fromObjectId && effect.EffectId == effectId)
                return effect;
        }

        return null;
    }

    /// <summary>Takes nothing back.</summary>
    public void Clear()
    {
        foreach (var effect in _effectList)
            Effect.Delete(effect);

        _effectList.Clear();
    }

    public void Release() => Clear();

    internal void ClearInvalidEffect()
    {
        for (var i = _effectList.Count - 1; i >= 0; i--)
        {
            var effect = _effectList[i];
            if (effect.EffectType == EffectType.Invalid || effect.ExecuteMode == Mode.Invalid)
                Remove(effect);
        }
    }

    private void Remove(Effect effect)
    {
        if (_effectList.Remove(effect))
            Effect.Delete(effect);
    }
}
