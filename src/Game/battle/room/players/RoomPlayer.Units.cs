namespace Meridel;

// His units, and what he reports of them.
public sealed partial class RoomPlayer
{
    private const int BaseUnitId = 1;

    private readonly List<UnitWrapper> mUnits = []; // by rising unit id, each id once
    private readonly List<ServerTargetCacher> mTargetCache = [];

    public sealed class UnitWrapper(int unitId, RoomUnit unit) : IComparable<UnitWrapper>
    {
        public readonly int UnitId = unitId;
        public readonly RoomUnit Unit = unit;

        public int CompareTo(UnitWrapper? other) => other is null ? 1 : UnitId.CompareTo(other.UnitId);
    }

    public List<UnitWrapper> Units => mUnits;
    public int UnitCount => mUnits.Count;

    /// <summary>What he begins with stands on the stage, and its births are over.</summary>
    internal bool IsSetUp => mUnits.Count > 0 && mUnits.TrueForAll(static entry => entry.Unit.Agent is { IsBorned: true });

    public RoomUnit? GetUnitByIndex(int index) => (uint)index < (uint)mUnits.Count ? mUnits[index].Unit : null;

    public RoomUnit? GetUnit(int unitId)
    {
        var index = unitId == -1 ? -1 : IndexOfUnit(unitId);
        return index >= 0 && mUnits[index].Unit is { mHasDestroyed: false } unit ? unit : null;
    }

    public RoomUnit? GetBase() => GetUnit(BaseUnitId);

    /// <summary>The server's value only ever lowers them.</summary>
    public void SetBaseHp(ushort hp)
    {
        if (hp > 0 && GetBase()?.Agent is { IsAlive: true } agent && (int)agent.HP >= hp)
            agent.ResetHp((int)agent.AttributeEffect.MaxHealth, hp);
    }

    public void KillBase()
    {
        if (GetBase()?.Agent is { IsReleased: false } agent)
            agent.OnDeath(DeathType.Default, -1, -1);
    }

    /// <summary>The units that a report tells of.</summary>
    public int GetValidUnitCount()
    {
        var count = 0;
        foreach (var entry in mUnits)
        {
            if (IsReported(entry.Unit.mAgent))
                count++;
        }

        return count;
    }

    /// <summary>Appends his part of the unit report. Its count has one byte: the newest of more units wait.</summary>
    public bool TakeSendData(ByteBuffer yBuffer)
    {
        var left = Math.Min(GetValidUnitCount(), byte.MaxValue);
        yBuffer.WriteByte((byte)left);
        foreach (var entry in mUnits)
        {
            if (IsReported(entry.Unit.mAgent) && left-- > 0)
                entry.Unit.mAgent!.SendSyncNpcData(yBuffer);
        }

        return true;
    }

    public bool SyncUnitDamageDataToServer()
    {
        foreach (var entry in mUnits)
            entry.Unit.mAgent?.mSyncNpcData.SendSyncUnitDamageData(bForceSend: true);

        return true;
    }

    /// <summary>Keeps the server's target for a unit that is not there yet.</summary>
    public void SetCacherServerTarget(int unitId, int targetPlayerId, int targetUnitId)
    {
        var target = FindCachedTarget(unitId);
        if (target is null)
            mTargetCache.Add(target = new ServerTargetCacher { UnitId = unitId });

        target.PlayerID = targetPlayerId;
        target.TargetUnitID = targetUnitId;
    }

    /// <summary>Hands it out once.</summary>
    public Agent? GetCacherTarget(int unitId)
    {
        if (FindCachedTarget(unitId) is not { } target)
            return null;

        mTargetCache.Remove(target);
        return Room.Current?.GetUnit(target.PlayerID, target.TargetUnitID)?.Agent;
    }

    private static bool IsReported(Agent? agent) => agent is { HasBegun: true } && agent.SyncID() > 0;

    private ServerTargetCacher? FindCachedTarget(int unitId)
    {
        foreach (var target in mTargetCache)
        {
            if (target.UnitId == unitId)
                return target;
        }

        return null;
    }

    /// <summary>When it is missing, the complement of the place where it belongs.</summary>
    private int IndexOfUnit(int unitId)
    {
        var low = 0;
        var high = mUnits.Count - 1;
        while (low <= high)
        {
            var middle = (low + high) / 2;
            var id = mUnits[middle].UnitId;
            if (id == unitId)
                return middle;

            if (id < unitId)
                low = middle + 1;
            else
                high = middle - 1;
        }

        return ~low;
    }
}
