namespace Meridel;

/// <summary>A state as one unit holds it.</summary>
public sealed class Buff : NewObject, IComparable<Buff>
{
    /// <summary>Seconds that count as none.</summary>
    internal const float NoTime = 0.0000001f;

    /// <summary>The row of "stateeffect".</summary>
    public int BuffId;
    /// <summary>Its group of states that exclude each other; 0 or less = none.</summary>
    public int MutexId;
    /// <summary>Seconds left of the newest layer.</summary>
    public float Time;
    public int Level;
    /// <summary>It helps whoever holds it.</summary>
    public bool IsAvail;
    /// <summary>Layers beyond the first.</summary>
    public int Layer;
    public int MaxLayer;
    public bool IsDeathDelete;
    /// <summary>Off: it is endless.</summary>
    public bool IsTimeValid;

    /// <summary>Seconds left of the older layers, the oldest first.</summary>
    public readonly List<float> TimeList = [];

    /// <summary>Its effects that are at work. They belong to the unit's effect lists.</summary>
    public readonly List<Effect> EffectList = [];

    /// <summary>How often its effects have been taken back since it came. Who was applying them stops then.</summary>
    internal int TimesTakenBack;

    public static Buff Create() => BuffPool.Instance.GetBuff();

    public static void Delete(Buff? buff) => BuffPool.Instance.ReturnBuff(buff);

    public override void Init()
    {
        BuffId = -1;
        MutexId = Level = Layer = 0;
        Time = 0;
        IsAvail = false;
        MaxLayer = 1;
        IsDeathDelete = IsTimeValid = true;
        Clear();
    }

    public override void Clear()
    {
        TimeList.Clear();
        EffectList.Clear();
    }

    public int CompareTo(Buff? other) => other is null ? 1 : BuffId.CompareTo(other.BuffId);

    public void SaveCurTime() => TimeList.Add(Time);

    /// <summary>One that is not valid goes at the next tick.</summary>
    public bool IsValid() => EffectList.Count > 0 && (!IsTimeValid || Time > NoTime);

    public void AddEffect(Effect? effect)
    {
        if (effect is null || effect.BuffId != BuffId)
            return;

        if (EffectList.Contains(effect))
            Repo.LogError("Duplicate Effect");
        else
            EffectList.Add(effect);
    }

    public void RemoveEffect(Effect? effect)
    {
        if (effect is not null && effect.BuffId == BuffId)
            EffectList.Remove(effect);
    }

    public void UpdateEffectTime(float newTime)
    {
        foreach (var effect in EffectList)
        {
            if (effect.ExecuteMode is EffectExecuteMode.SingleTime or EffectExecuteMode.MultiTime)
                effect.EffectTime = effect.DataEffectTime = newTime;
        }
    }

    internal void SetTime(float seconds)
    {
        Time = seconds;
        IsTimeValid = seconds >= 0;
    }

    /// <summary>Lets time pass for all layers; older ones that have run out leave the list.</summary>
    internal void Age(float seconds)
    {
        if (!IsTimeValid)
            return;

        Time -= seconds;
        for (var i = TimeList.Count - 1; i >= 0; i--)
        {
            TimeList[i] -= seconds;
            if (TimeList[i] < NoTime)
                TimeList.RemoveAt(i);
        }
    }
}
