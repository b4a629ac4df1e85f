using static Meridel.AttributeUtility;

namespace Meridel;

/// <summary>The statuses of one unit, one slot for each type. A status that ends takes the buffs along that fed it.</summary>
public sealed class StatusManager(AttributeEffect owner)
{
    private const float NoTime = 0.0001f;
    private const float UsedUp = 0.1f;

    /// <summary>One bit for each type that holds: what searches and projectiles ask.</summary>
    internal uint _held;

    private readonly AbnormalStatus?[] _statusList = new AbnormalStatus?[(int)StatusType.StatusCount];

    public bool HaveStatus(StatusType statusType) => (uint)statusType < _statusList.Length && (_held >> (int)statusType & 1) != 0;

    /// <summary>A status that is there already keeps the longer time, and the values add up.</summary>
    public bool AddStatus(
        StatusType statusType, byte releaserPlayerId, short releaserUnitId, int buffId,
        float statusTime, float statusValue, EffectType yEffectType, bool bIsFromServer)
    {
        if (!IsValidStatusType(statusType) || !owner.IsEnableDoEffect(yEffectType))
            return false;

        // Such a time would never run out.
        if (!float.IsFinite(statusTime) || !float.IsFinite(statusValue))
        {
            var unit = owner.OwnerAgent?.Name;
            Repo.LogError($"Status {(int)statusType} not added to {unit}: time {statusTime}, value {statusValue}");
            return false;
        }

        if (!bIsFromServer && owner.OwnerAgent is { } agent && MustBeReported(agent, statusType, releaserPlayerId, statusTime))
        {
            SyncBuffStatus.AddStatusInfo(
                agent, (int)statusType, releaserPlayerId, releaserUnitId, buffId, statusTime, statusValue, (int)yEffectType);
        }

        var isNew = _statusList[(int)statusType] is null;
        var status = _statusList[(int)statusType] ??= AbnormalStatus.Create();
        status.StatusType = statusType;
        status.releaserPlayerId = releaserPlayerId;
        status.releaserUnitId = releaserUnitId;
        if (isNew || statusTime > status.Time)
        {
            status.Time = statusTime;
            status.yEffectType = yEffectType;
        }

        status.SetBuffData(buffId, statusValue);
        SetValid(status, true);
        if (isNew)
            owner.OnStatusChange(statusType, yEffectType, isAdd: true);

        return true;
    }

    /// <summary>Takes the buff's share from the status. True: no other buff feeds it, and it is switched off.</summary>
    public bool DelStatus(int BuffId, StatusType statusType, float statusValue)
    {
        if (GetStatus(statusType) is not { } status)
            return false;

        if (HasValues(statusType))
        {
            status.SetBuffData(BuffId, -MathF.Abs(statusValue));
            return false;
        }

        status.RemoveShare(BuffId);
        if (IsFedByBuff(status))
            return false;

        SetValid(status, false);
        return true;
    }

    /// <summary>Removes it at once.</summary>
    public void RemoveStatus(StatusType statusType)
    {
        if (!IsValidStatusType(statusType) || _statusList[(int)statusType] is not { } status)
            return;

        foreach (var item in status.buffList)
            EndBuff(item.BuffId);

        owner.OnStatusChange(statusType, status.yEffectType, isAdd: false);
        Empty((int)statusType);
    }

    /// <summary>Drops the shares that are used up, and ends their buffs.</summary>
    public void RemoveStatusBuff(AbnormalStatus status)
    {
        for (var i = status.buffList.Count - 1; i >= 0; i--)
        {
            if (status.buffList[i].ValueFloat > UsedUp)
                continue;

            EndBuff(status.buffList[i].BuffId);
            status.RemoveItem(i);
        }
    }

    /// <summary>They go at the next tick.</summary>
    public void ClearBadStatus()
    {
        for (var type = StatusType.BadStatusBegin; type < StatusType.BadStatusEnd; type++)
        {
            if (_statusList[(int)type] is { } status)
                SetValid(status, false);
        }
    }

    public bool SetStatusByEffect(Effect effect, bool isUndo)
    {
        var type = GetStatusType(effect);
        if (isUndo)
            return DelStatus(effect.BuffId, type, effect.DesValue);

        return AddStatus(
            type, effect.releaserPlayerId, effect.releaserUnitId, effect.BuffId,
            effect.DataEffectTime, effect.DesValue, effect.EffectType, bIsFromServer: false);
    }

    /// <summary>The first share that has anything left takes what it can of the amount; no other does.</summary>
    public bool CastStatusValue(StatusType statusType, ref float fRemainValue)
    {
        // An amount that is no number is refused too: it would leave a share that is never used up.
        if (fRemainValue is not >= UsedUp || GetStatus(statusType) is not { } status)
            return false;

        foreach (var item in status.buffList)
        {
            if (item.ValueFloat < 0.01f)
            {
                item.ValueFloat = 0;
                continue;
            }

            var taken = MathF.Min(item.ValueFloat, fRemainValue);
            item.ValueFloat -= taken;
            fRemainValue -= taken;
            return true;
        }

        return false;
    }

    public void Logic(float frameIntervalTime)
    {
        for (var i = 0; i < _statusList.Length; i++)
        {
            if (_statusList[i] is { } status && !Outlasts(status, frameIntervalTime))
                RemoveStatus((StatusType)i);
        }
    }

    /// <summary>Tells nobody.</summary>
    public void Clear()
    {
        for (var i = 0; i < _statusList.Length; i++)
            Empty(i);
    }

    public void Release() => Clear();

    /// <summary>The state behind these effects begins again: its statuses last as long, and its shields are whole.</summary>
    internal void Renew(List<Effect> effects)
    {
        foreach (var effect in effects)
        {
            if (GetStatus(GetStatusType(effect)) is not { } status)
                continue;

            status.Time = MathF.Max(status.Time, effect.DataEffectTime);
            status.RefillShare(effect.BuffId, effect.DesValue);
        }
    }

    /// <summary>Wears the status down by the amount, share after share, whichever buffs gave them.</summary>
    internal void SpendStatusValue(StatusType statusType, float amount)
    {
        var left = MathF.Abs(amount);
        while (CastStatusValue(statusType, ref left))
            continue;
    }

    private AbnormalStatus? GetStatus(StatusType statusType) => HaveStatus(statusType) ? _statusList[(int)statusType] : null;

    private bool Outlasts(AbnormalStatus status, float seconds)
    {
        if (!status.bIsValid)
            return false;

        var type = status.StatusType;
        if (IsTimeStatus(type) || IsTimeValueStatus(type))
        {
            status.Time -= seconds;
            if (status.Time < NoTime)
                return false;
        }

        if (!HasValues(type))
            return true;

        RemoveStatusBuff(status);
        return status.buffList.Count > 0;
    }

    private bool IsFedByBuff(AbnormalStatus status)
    {
        foreach (var share in status.buffList)
        {
            if (owner._buffManager.IsHaveBuff(share.BuffId))
                return true;
        }

        return false;
    }

    private void SetValid(AbnormalStatus status, bool isValid)
    {
        var bit = 1u << (int)status.StatusType;
        _held = isValid ? _held | bit : _held & ~bit;
        status.bIsValid = isValid;
    }

    private void Empty(int slot)
    {
        AbnormalStatus.Delete(_statusList[slot]);
        _statusList[slot] = null;
        _held &= ~(1u << slot);
    }

    private void EndBuff(int buffId) => owner._buffManager.SetBuffTime(buffId, 0);

    private static bool HasValues(StatusType type) => IsValueStatus(type) || IsTimeValueStatus(type);

    /// <summary>Between people, a short or endless freeze from another player's unit must happen on every screen.</summary>
    private static bool MustBeReported(Agent agent, StatusType type, byte releaserPlayerId, float seconds) =>
        type == StatusType.BadStatusFrz
        && seconds is < -NoTime or (> 0.7f and < 1.5f)
        && Room.Current is { mIsContainAI: false }
        && releaserPlayerId != agent.Player?.PlayerId;
}
