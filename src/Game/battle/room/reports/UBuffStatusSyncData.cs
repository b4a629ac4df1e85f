namespace Meridel;

/// <summary>A status that the server reports. The scripts fill it and hand it to the room.</summary>
public sealed class UBuffStatusSyncData
{
    public byte m_uAttackPlayerId { get; set; }
    public short m_attackUnitid { get; set; }
    public byte m_BeAttackPlayerId { get; set; }
    public short m_BeAttackUnitid { get; set; }
    public int m_BuffId { get; set; }
    public byte m_StatusType { get; set; }
    /// <summary>Seconds.</summary>
    public float m_StatusTime { get; set; }
    public float m_StatusValue { get; set; }
    public short m_EffectType { get; set; }
}
