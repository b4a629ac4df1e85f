/*
 * Keeps a unit's buffs in a list sorted by id, one buff to an id, and remembers which buff holds
 * each group of exclusive states. AddBuff enters a buff or renews the held one; its effects are
 * registered afterwards. Logic first ages all buffs and notes the ids of those that have ended or
 * have lost layers, and only then deals with them, because that calls back into the owner and may
 * change the list. DelBuff has the owner take the effects back before the buff returns to the
 * pool.
 */
namespace Meridel;

/// <summary>The buffs of one unit, and their times. <see cref="BuffState"/> decides which it gets.</summary>
public sealed class BuffManager(AttributeEffect owner)
{
    private readonly List<Buff> _buffList = new(AttributeConfig.MaxBuffNum); // by rising id
    private readonly Dictionary<int, int> _mMutexList = []; // group: the buff that holds it

    // What a tick has found. Ids, because dealing with one buff may end others.
    private readonly List<int> _invalidBuff = [];
    /// <summary>
    /// The id of the buff and how many layers it has to lose.
    /// </summary>
    private readonly List<(int m_nBuffID, int m_nDelLayer)> _NeedUpdateBuff = [];

    public Buff? GetBuff(int buffId)
    {
        // The place may lie past the end or hold a higher id. With buffs 3 and 7, asking for 5
        // gives place 1, where 7 stands, so the answer is null.
        var place = PlaceOf(buffId);
        return place < _buffList.Count && _buffList[place].BuffId == buffId ? _buffList[place] : null;
    }

    public bool IsHaveBuff(int buffId) => GetBuff(buffId) is not null;

    /// <summary>A buff that is there already begins again, with one layer.</summary>
    public bool AddBuff(int buffId, int mutexId, bool isSelf, int level, float time, bool bIsAvail, bool deathDelete, int nMaxLayer)
    {
        if (!AttributeUtility.IsValidBuffId(buffId))
            return false;

        var held = GetBuff(buffId);
        // A held buff keeps its MutexId, MaxLayer and TimeList; BuffState.AddNew empties the
        // TimeList after this call.
        var buff = held ?? Buff.Create();
        buff.IsAvail = bIsAvail;
        buff.Level = level;
        buff.Layer = 0;
        // AddNew looks for this 0 after the call: another number means that a listener has already
        // taken the effects back.
        buff.TimesTakenBack = 0;
        buff.IsDeathDelete = deathDelete;
        buff.SetTime(time);
        if (held is null)
        {
            buff.BuffId = buffId;
            buff.MutexId = mutexId;
            buff.MaxLayer = nMaxLayer;
            // The buff is in the list before the unit hears of it, so a listener can already find
            // it.
            _buffList.Insert(PlaceOf(buffId), buff);
            owner.OnAfterStatusEffectSwtich(buffId, true);
        }

        // Overwrites the former holder without asking; BuffState.WinGroup has to settle that
        // beforehand.
        if (mutexId > 0)
            AddMutexId(mutexId, buffId);

        if (owner.OwnerAgent is { } agent)
            MaterialModifier.Instance?.SetupMaterialForAgent(agent, CParamNode.ELogicType.Buff, buffId);

        return true;
    }

    /// <summary>
    /// Walks from the end. If i is 4 and ending that buff leaves only 2 in the list, the next i is
    /// Math.Min(4, 2) - 1 = 1, the last place that still exists.
    /// </summary>
    public void ClearBadBuff()
    {
        // The unit hears of each, and may shorten the list in answer.
        for (var i = _buffList.Count - 1; i >= 0; i = Math.Min(i, _buffList.Count) - 1)
        {
            if (!_buffList[i].IsAvail)
                DelBuff(_buffList[i]);
        }
    }

    /// <summary>A negative time is endless.</summary>
    public void SetBuffTime(int buffId, float newTime) => GetBuff(buffId)?.SetTime(newTime);
    public void SetBuffLevel(int buffId, int newLevel) => GetBuff(buffId)?.Level = newLevel;
    /// <summary>
    /// TimeList stays as it is, so a Layer above its length is cut back at the next Logic.
    /// </summary>
    public void SetBuffLayer(int buffId, int newLayer) => GetBuff(buffId)?.Layer = newLayer;

    /// <summary>
    /// 0 can also mean that there is no such buff; IsHaveBuff tells the two apart.
    /// </summary>
    public float GetBuffTime(int buffId) => GetBuff(buffId)?.Time ?? 0;
    public int GetBuffLevel(int buffId) => GetBuff(buffId)?.Level ?? 0;
    public bool GetBuffIsAvail(int buffId) => GetBuff(buffId)?.IsAvail ?? false;
    public int GetBuffLayer(int buffId) => GetBuff(buffId)?.Layer ?? 0;
    public int GetBuffMaxLayer(int buffId) => GetBuff(buffId)?.MaxLayer ?? 0;

    public void RegisterEffect(int buffId, Effect? effect) => GetBuff(buffId)?.AddEffect(effect);
    public void UnRegisterEffect(int buffId, Effect? effect) => GetBuff(buffId)?.RemoveEffect(effect);

    public void AddMutexId(int MuterId, int BuffId) => _mMutexList[MuterId] = BuffId;

    /// <summary>
    /// -1 stands for a free group and is no valid buff id, so GetBuff finds nothing for it.
    /// </summary>
    public int GetMutexBuffId(int MuterId) => _mMutexList.GetValueOrDefault(MuterId, -1);

    public void RemoveMutexId(int MuterId, int buffId)
    {
        // If group 4 has passed from buff 10 to buff 12, the end of buff 10 must not free it.
        if (GetMutexBuffId(MuterId) == buffId)
            _mMutexList.Remove(MuterId);
    }

    /// <summary>
    /// A buff should have one entry in TimeList for each layer beyond the first. With Layer 2 and
    /// one entry left after ageing, one layer is taken off.
    /// </summary>
    public void Logic(float fFrameIntervalTime)
    {
        foreach (var buff in _buffList)
        {
            buff.Age(fFrameIntervalTime);
            if (!buff.IsValid())
                _invalidBuff.Add(buff.BuffId);
            else if (buff.Layer > buff.TimeList.Count)
                _NeedUpdateBuff.Add((buff.BuffId, buff.Layer - buff.TimeList.Count));
        }

        // Counting by index lets a listener call Clear, which empties this list, without breaking
        // the loop as it would a foreach.
        for (var i = 0; i < _invalidBuff.Count; i++)
        {
            if (GetBuff(_invalidBuff[i]) is { } buff)
                DelBuff(buff);
        }

        for (var i = 0; i < _NeedUpdateBuff.Count; i++)
            BuffState.DelBuffLayerNumB(owner.OwnerAgent, _NeedUpdateBuff[i].m_nBuffID, _NeedUpdateBuff[i].m_nDelLayer);

        _invalidBuff.Clear();
        _NeedUpdateBuff.Clear();
    }

    /// <summary>Takes nothing back and tells nobody.</summary>
    public void Clear()
    {
        foreach (var buff in _buffList)
            Buff.Delete(buff);

        _buffList.Clear();
        _mMutexList.Clear();
        _invalidBuff.Clear();
        _NeedUpdateBuff.Clear();
    }

    public void Release() => Clear();

    private void DelBuff(Buff buff)
    {
        // The id is copied because the buff goes back to the pool before its last use.
        var buffId = buff.BuffId;
        // The group is freed before the effects are undone, so a state of the same group given in
        // answer does not meet this buff as holder.
        if (buff.MutexId > 0)
            RemoveMutexId(buff.MutexId, buffId);

        owner.DelEffectByBuffId(buffId);
        // Remove answers false when a nested call has already ended this buff, which keeps it from
        // going back to the pool twice.
        if (buff.EffectList.Count > 0 || !_buffList.Remove(buff)) // renewed in answer
            return;

        Buff.Delete(buff);
        owner.OnAfterStatusEffectSwtich(buffId, false);
        if (owner.OwnerAgent is { } agent)
            MaterialModifier.Instance?.RecoveryMaterialForAgent(agent, CParamNode.ELogicType.Buff, buffId);
    }

    /// <summary>Where the buff of this id stands or belongs. A unit has a handful at most.</summary>
    private int PlaceOf(int buffId)
    {
        // Stops at the first id that is not smaller, which relies on the rising order. An id above
        // all others gives Count, which Insert accepts as the end.
        var place = 0;
        while (place < _buffList.Count && _buffList[place].BuffId < buffId)
            place++;

        return place;
    }
}
