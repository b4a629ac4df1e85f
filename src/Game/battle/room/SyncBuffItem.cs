/*
 * Carries one status between two units as plain fields, with Init and Clear both leading to the
 * same blank state.
 */
using System.Globalization;

namespace Meridel;

/// <summary>A status that one player's unit put on another's, for the battle server.</summary>
public sealed class SyncBuffItem : NewObject
{
    /// <summary>
    /// A byte cannot hold -1, so 255 marks a blank player id, while the signed ids of units and
    /// buffs are blanked with -1.
    /// </summary>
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

    public override void Clear()
    {
        m_uAttackPlayerId = m_BeAttackPlayerId = NoPlayer;
        m_attackUnitid = m_BeAttackUnitid = -1;
        m_BuffId = -1;
        m_StatusType = 0;
        m_StatusTime = m_StatusValue = 0;
        m_EffectType = 0;
    }

    public override string ToString() => m_BuffId.ToString(CultureInfo.InvariantCulture);
}
