namespace Meridel;

// A unit dies here and the server is told, or the server tells of a death elsewhere. Then the unit gets a moment to
// die of its own wounds, which looks better. Either way it leaves the list through DestroyUnit, once.
public sealed partial class RoomPlayer
{
    private const float GraceTime = 0.8f, GraceTimeOfBlow = 1; // seconds

    // A record whose unit is missing stays: its birth may still be waiting.
    private readonly List<UnitDestroyData> mNeetDestroyUnitArray = [];
    private readonly List<ushort> mCurExistUnitArray = [];
    private readonly HashSet<int> _diedHere = []; // the server will tell of them as well, or just has

    /// <summary>The unit has died in this client's fight.</summary>
    public void RequestDestroyUnit(RoomUnit? unit, int attackerPlayerId, int attackerUnitId, bool isSkill,
        DeathType deathType, int skillDamageId, float damage)
    {
        if (unit is null || IsDestroyed)
            return;

        // A script may have given the unit to this player. The server knows it by its first one.
        if (unit.Player is { } first && first != this)
        {
            first.RequestDestroyUnit(unit, attackerPlayerId, attackerUnitId, isSkill, deathType, skillDamageId, damage);
            return;
        }

        if (mRoom.IsEnd && !RecPlay.Instance.IsPlaying)
        {
            DieAfterTheEnd(unit);
            return;
        }

        var place = unit.Position;
        ReportDeath(unit.Agent, new KillUnit((byte)PlayerId, deathType, isSkill, unit.UnitId,
            (byte)attackerPlayerId, attackerUnitId, skillDamageId, damage, place.X, place.Z));

        // A base stands until the server ends the battle.
        if (unit.Agent is { } agent && GlobalFun.IsStockadeJidi(agent.ExcelId))
        {
            mRoom.ReportBeforeEnd();
            return;
        }

        var record = new UnitDestroyData(unit.UnitId, deathType, attackerPlayerId, attackerUnitId);
        if (DestroyUnit(record))
        {
            _diedHere.Add(record.UnitId);
            return;
        }

        DestroyLater(record, 0);
        if (Repo.IsLog)
            Repo.Log(ELogType.Fight, $"add unit to destroy {unit.UnitId} excel: {unit.ExcelId}");
    }

    /// <summary>The server says that the unit is dead.</summary>
    public void RecordDestroyUnit(UnitDestroyData record)
    {
        if (Room.HasRecordedDeaths)
        {
            if (DestroyUnit(record))
                return;

            DestroyLater(record, 0);
            if (Repo.IsLog)
                Repo.Log(ELogType.Fight, $"rec record unit to destroy {record.UnitId}");

            return;
        }

        if (GetUnit(record.UnitId) is { } unit && unit.IsStockadeType() && DestroyUnit(record))
            return;

        DestroyLater(record, record.yDeathType == (byte)DeathType.Blow ? GraceTimeOfBlow : GraceTime);
    }

    /// <summary>False when he has no such unit.</summary>
    public bool DestroyUnit(UnitDestroyData record)
    {
        var index = IndexOfUnit(record.UnitId);
        if (index < 0)
            return false;

        var unit = mUnits[index].Unit;
        if (Repo.IsFight)
        {
            var place = unit.Agent?.Position.ToString() ?? "null";
            Repo.Log($"[Player:{PlayerId}] DestroyUnit {record.UnitId}({unit.ExcelId}) pos:{place}");
        }

        // Its death may take others along, which moves it in the list.
        unit.OnDestroy((DeathType)record.yDeathType, record.AttackerPlayerId, record.AttackerUnitId);
        Unlist(record.UnitId, unit);
        return true;
    }

    /// <summary>Makes a waiting death due now; false when there is none.</summary>
    public bool ModifyPreDestroyUnit(int unitId)
    {
        foreach (var record in mNeetDestroyUnitArray)
        {
            if (record.UnitId != unitId)
                continue;

            record.DestroyTime = TsTime.realtimeSinceStartup;
            return true;
        }

        return false;
    }

    /// <summary>Carries out the deaths that are due.</summary>
    public void DirectRemoveNpc()
    {
        var now = TsTime.realtimeSinceStartup;
        for (var i = mNeetDestroyUnitArray.Count - 1; i >= 0; i--)
        {
            var record = mNeetDestroyUnitArray[i];
            if (now < record.DestroyTime || !DestroyUnit(record) && !_diedHere.Remove(record.UnitId))
                continue;

            // Scripts hear of each death and may change the list.
            mNeetDestroyUnitArray.Remove(record);
            i = Math.Min(i, mNeetDestroyUnitArray.Count);
        }
    }

    /// <summary>After a lost connection: the server still has this unit.</summary>
    public void SaveExistNpc(ushort unitId) => mCurExistUnitArray.Add(unitId);

    /// <summary>Removes all units that <see cref="SaveExistNpc"/> has not named.</summary>
    public void RemoveDeadNpc()
    {
        mNeetDestroyUnitArray.Clear();
        _diedHere.Clear();
        foreach (var entry in mUnits)
        {
            if (!entry.Unit.IsHasDestroyed && !mCurExistUnitArray.Contains((ushort)entry.UnitId))
                RemoveMissedDeath(entry.Unit);
        }

        mCurExistUnitArray.Clear();
        DirectRemoveNpc();
    }

    public void OnAgentDeath(Agent agent, DeathType deathType, int attackerPlayerId, int attackerUnitId) =>
        mScript?.Action("OnAgentDeath", this, agent, deathType, attackerPlayerId, attackerUnitId);

    /// <summary>The handle will serve another unit.</summary>
    internal void Unlist(int unitId, RoomUnit unit)
    {
        var index = IndexOfUnit(unitId);
        if (index >= 0 && mUnits[index].Unit == unit)
            mUnits.RemoveAt(index);
    }

    // Its hits go first, so that the server knows what it died of.
    private static void ReportDeath(Agent? agent, in KillUnit death)
    {
        var body = ByteBuffer.CreateByteBuffer(KillUnit.Size);
        if (agent is null)
        {
            death.Write(body);
        }
        else
        {
            agent.mSyncNpcData.SendSyncUnitDamageData(bForceSend: true);
            death.WriteWithoutHits(body);
            agent.SendBeAttackData(body);
            agent.NavMeshResetPath();
        }

        NetworkManager.Instance.SendMsg(KillUnit.Id, body);
        ByteBuffer.DeleteByteBuffer(body);
    }

    // Arrows still land. A base stays listed, for the result screen asks where it is.
    private void DieAfterTheEnd(RoomUnit unit)
    {
        if (unit.IsStockadeType() || !DestroyUnit(new UnitDestroyData(unit.UnitId, DeathType.Default)))
            unit.Agent?.OnDeath(DeathType.Default, -1, -1);
    }

    private void DestroyLater(UnitDestroyData record, float seconds)
    {
        record.DestroyTime = TsTime.realtimeSinceStartup + seconds;
        mNeetDestroyUnitArray.Add(record);
    }

    private void RemoveMissedDeath(RoomUnit unit)
    {
        if (unit.IsFlag() || unit.IsStockadeType())
        {
            if (Repo.IsLog)
                Repo.LogWarning(ELogType.Fight, $"try to remove dead {(unit.IsFlag() ? "flag" : "MainBase")} but...");

            return;
        }

        mNeetDestroyUnitArray.Add(new UnitDestroyData(unit.UnitId, DeathType.Blow));
        if (Repo.IsLog)
            Repo.Log(ELogType.Fight, $"remove dead unit {unit.UnitId}");
    }

    private void DestroyAllUnits(DeathType deathType)
    {
        foreach (var entry in mUnits.ToArray())
            entry.Unit.OnDestroy(deathType, -1, -1);

        mUnits.Clear();
        mCreateFrameList.Clear();
        _unborn = 0;
        mCurExistUnitArray.Clear();
        mNeetDestroyUnitArray.Clear();
        _diedHere.Clear();
    }
}
