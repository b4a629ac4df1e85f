namespace Meridel.Server;

[Flags]
internal enum BirthFlags : byte { None = 0, CastsSkill = 1, WithStage = 2, LivesAlready = 4, MadeByUnit = 8 }

/// <summary>A unit comes onto the board.</summary>
/// <param name="Row">Of "npcdata", or of the skill that it casts.</param>
internal sealed record Birth(byte Player, short Unit, int Row, BirthFlags Flags, Vector2 Place) : BattleEvent(Player)
{
    /// <summary>Degrees. It counts for what stands with the stage or is made by a unit; all others face the enemy.</summary>
    public short Yaw { get; init; }

    public ushort Frame { get; init; }

    /// <summary>Milliseconds after that frame.</summary>
    public ushort Delay { get; init; }

    // Of one that lives already.
    public ushort MaxHp { get; init; }
    public ushort Hp { get; init; }
    public byte TargetPlayer { get; init; }
    public short Target { get; init; }

    // Of one that is made by a unit.
    public short Creator { get; init; }
    public Vector2 Offset { get; init; }

    protected override byte Kind => Born;

    public static Birth ReadRest(ByteBuffer body)
    {
        var birth = new Birth(body.ReadByte(), body.ReadShort(), body.ReadInt(), (BirthFlags)body.ReadByte(), ReadPoint(body))
        {
            Yaw = body.ReadShort(),
            Frame = body.ReadUShort(),
            Delay = body.ReadUShort(),
        };
        if (birth.Flags.HasFlag(BirthFlags.LivesAlready))
        {
            birth = birth with { MaxHp = body.ReadUShort(), Hp = body.ReadUShort() };
            birth = birth with { TargetPlayer = body.ReadByte(), Target = body.ReadShort() };
        }

        if (birth.Flags.HasFlag(BirthFlags.MadeByUnit))
            birth = birth with { Creator = body.ReadShort(), Offset = ReadPoint(body) };

        return birth;
    }

    protected override void WriteRest(ByteBuffer body)
    {
        body.WriteShort(Unit);
        body.WriteInt(Row);
        body.WriteByte((byte)Flags);
        body.WriteFloat(Place.X);
        body.WriteFloat(Place.Y);
        body.WriteShort(Yaw);
        body.WriteUShort(Frame);
        body.WriteUShort(Delay);
        if (Flags.HasFlag(BirthFlags.LivesAlready))
        {
            body.WriteUShort(MaxHp);
            body.WriteUShort(Hp);
            body.WriteByte(TargetPlayer);
            body.WriteShort(Target);
        }

        if (Flags.HasFlag(BirthFlags.MadeByUnit))
        {
            body.WriteShort(Creator);
            body.WriteFloat(Offset.X);
            body.WriteFloat(Offset.Y);
        }
    }

    private static Vector2 ReadPoint(ByteBuffer body) => new(body.ReadFloat(), body.ReadFloat());
}
