/*
 * Carries one status as a mutable, pooled object between SyncBuffStatus and the wire. The byte
 * layout belongs to BuffReport.Entry; this class only converts to and from it. Take sets all nine
 * fields at once, for a new status, a read and a reset alike.
 */
using System.Globalization;

namespace Meridel;

/// <summary>A status that one player's unit put on another's, for the battle server.</summary>
public sealed class SyncBuffItem : NewObject
{
    private const byte NoPlayer = 255;

    public byte m_uAttackPlayerId;
    public short m_attackUnitid;
    public byte m_BeAttackPlayerId;
    public short m_BeAttackUnitid;
    public int m_BuffId;
    public byte m_StatusType;
    public float m_StatusTime; // seconds
    public float m_StatusValue;
    public short m_EffectType;

    public override void Init() => Clear();

    /// <summary>
    /// Players go to 255 because a byte cannot hold the -1 that units and buff get.
    /// </summary>
    public override void Clear() => Take(new BuffReport.Entry(NoPlayer, -1, NoPlayer, -1, Buff: -1, 0, 0, 0, 0));

    /// <summary>Writes itself, or reads itself.</summary>
    public bool Serialize(ByteBuffer buffer, bool storing)
    {
        if (storing)
            AsRecord().Write(buffer);
        else
            Take(BuffReport.Entry.Read(buffer));

        return true;
    }

    public override string ToString() => m_BuffId.ToString(CultureInfo.InvariantCulture);

    internal void Take(in BuffReport.Entry entry)
    {
        m_uAttackPlayerId = entry.AttackerPlayer;
        m_attackUnitid = entry.Attacker;
        m_BeAttackPlayerId = entry.Player;
        m_BeAttackUnitid = entry.Unit;
        m_BuffId = entry.Buff;
        m_StatusType = entry.StatusType;
        m_StatusTime = entry.Seconds;
        m_StatusValue = entry.Value;
        m_EffectType = entry.EffectType;
    }

    /// <summary>
    /// The arguments go by position: swapping the two player bytes or the two unit shorts would
    /// still compile, and report the wrong side.
    /// </summary>
    private BuffReport.Entry AsRecord() => new(m_uAttackPlayerId, m_attackUnitid, m_BeAttackPlayerId, m_BeAttackUnitid,
        m_BuffId, m_StatusType, m_StatusTime, m_StatusValue, m_EffectType);
}
