/*
 * Encodes one unit in 3 to 15 bytes, flags first because they decide which fields follow. Write
 * and Read both ask Tells, so they skip the same fields. A field that was not sent reads back as
 * 0, so ask HasHp, HasMaxHp or HasPosition before using it.
 */
namespace Meridel;

/// <summary>One unit of the unit report. Only what has changed is told, and nothing of the dead or of skill objects.</summary>
internal readonly record struct UnitState(byte Flags, short Unit, ushort Hp = 0, ushort MaxHp = 0, float X = 0, float Z = 0)
{
    /// <summary>
    /// Flags and unit id.
    /// </summary>
    public const int LeastSize = 3; // bytes
    public const byte HpFlag = 1, MaxHpFlag = 2, PositionFlag = 4, DeadFlag = 8, SkillFlag = 16;

    public bool IsDead => (Flags & DeadFlag) != 0;
    public bool IsSkill => (Flags & SkillFlag) != 0;
    public bool HasHp => Tells(Flags, HpFlag);
    public bool HasMaxHp => Tells(Flags, MaxHpFlag);
    public bool HasPosition => Tells(Flags, PositionFlag);

    public void Write(ByteBuffer body)
    {
        body.WriteByte(Flags);
        body.WriteShort(Unit);
        if (HasHp)
            body.WriteUShort(Hp);

        if (HasMaxHp)
            body.WriteUShort(MaxHp);

        if (HasPosition)
        {
            body.WriteFloat(X);
            body.WriteFloat(Z);
        }
    }

    public static UnitState Read(ByteBuffer body)
    {
        var flags = body.ReadByte();
        var unit = body.ReadShort();
        var hp = Tells(flags, HpFlag) ? body.ReadUShort() : default;
        var maxHp = Tells(flags, MaxHpFlag) ? body.ReadUShort() : default;
        return Tells(flags, PositionFlag)
            ? new UnitState(flags, unit, hp, maxHp, body.ReadFloat(), body.ReadFloat())
            : new UnitState(flags, unit, hp, maxHp);
    }

    /// <summary>
    /// True when the bit is set and neither DeadFlag nor SkillFlag is. Flags 5 tell hit points and
    /// position; with DeadFlag they are 13, and 13 &amp; 25 is 9, not 1.
    /// </summary>
    private static bool Tells(byte flags, byte value) => (flags & (value | DeadFlag | SkillFlag)) == value;
}
