namespace Meridel;

/// <summary>A unit to remove.</summary>
public sealed class UnitDestroyData
{
    public int UnitId;
    /// <summary>A DeathType.</summary>
    public byte yDeathType;
    /// <summary>-1 for none.</summary>
    public int AttackerPlayerId, AttackerUnitId;
    /// <summary>Battle time from which it may go.</summary>
    public float DestroyTime;

    public UnitDestroyData() { }

    internal UnitDestroyData(int unitId, DeathType deathType, int attackerPlayerId = -1, int attackerUnitId = -1)
    {
        UnitId = unitId;
        yDeathType = (byte)deathType;
        AttackerPlayerId = attackerPlayerId;
        AttackerUnitId = attackerUnitId;
    }
}
