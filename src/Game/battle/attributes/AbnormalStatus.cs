namespace Meridel;

/// <summary>What one buff has given to a status, and is still left.</summary>
public sealed class SatusBuffItem : NewObject
{
    /// <summary>-1 = from no buff.</summary>
    public int BuffId = -1;
    public float ValueFloat;

    public override void Init() => Clear();

    public override void Clear()
    {
        BuffId = -1;
        ValueFloat = 0;
    }
}

/// <summary>A condition that a unit is in, however many states have brought it.</summary>
public sealed class AbnormalStatus : NewObject
{
    private static readonly NewObjectPool<SatusBuffItem> SpareItems = new(int.MaxValue);

    public StatusType StatusType;

    // Who set it last.
    public byte releaserPlayerId;
    public short releaserUnitId;

    public readonly List<SatusBuffItem> buffList = [];
    /// <summary>Seconds left.</summary>
    public float Time;
    /// <summary>Off: it goes at the next tick.</summary>
    public bool bIsValid;
    /// <summary>The unit picks its look by this.</summary>
    public EffectType yEffectType;

    public static AbnormalStatus Create() => StatusPool.Instance.GetStatus();

    public static void Delete(AbnormalStatus? status) => StatusPool.Instance.ReturnStatus(status);

    public override void Init()
    {
        Clear();
        bIsValid = true;
    }

    public override void Clear()
    {
        StatusType = StatusType.Invalid;
        releaserPlayerId = byte.MaxValue;
        releaserUnitId = 0;
        Time = 0;
        bIsValid = false;
        yEffectType = EffectType.Invalid;
        while (buffList.Count > 0)
            RemoveItem(buffList.Count - 1);
    }

    public int BuffListLen() => buffList.Count;

    /// <summary>Adds to the share of this buff.</summary>
    public void SetBuffData(int BuffId, float fValue)
    {
        if (IndexOf(BuffId) is >= 0 and var index)
        {
            buffList[index].ValueFloat += fValue;
            return;
        }

        var added = SpareItems.GetObject();
        added.BuffId = BuffId;
        added.ValueFloat = MathF.Max(0, fValue);
        buffList.Add(added);
    }

    internal void RefillShare(int buffId, float value)
    {
        if (IndexOf(buffId) is >= 0 and var index)
            buffList[index].ValueFloat = MathF.Max(buffList[index].ValueFloat, value);
    }

    internal void RemoveShare(int buffId)
    {
        if (IndexOf(buffId) is >= 0 and var index)
            RemoveItem(index);
    }

    internal void RemoveItem(int index)
    {
        SpareItems.ReturnObject(buffList[index]);
        buffList.RemoveAt(index);
    }

    private int IndexOf(int buffId)
    {
        for (var i = 0; i < buffList.Count; i++)
        {
            if (buffList[i].BuffId == buffId)
                return i;
        }

        return -1;
    }
}
