namespace Meridel.Server;

/// <summary>What the server has decided since the last one. Its number is a frame of the battle.</summary>
internal readonly record struct KeyFrame(ushort Number, BattleEvent[] Events)
{
    public const ushort Id = MsgRoomToClient.IdKeyFrameData;
    public const int MostEvents = byte.MaxValue;

    public void Write(ByteBuffer body)
    {
        body.WriteUShort(Number);
        body.WriteList(Events, item => item.Write(body));
    }

    public static KeyFrame Read(ByteBuffer body) => new(body.ReadUShort(), body.ReadList(BattleEvent.Read));
}

/// <summary>An event of a key frame: a byte for its kind, the player whom it concerns, and the rest.</summary>
internal abstract record BattleEvent(byte Player)
{
    protected const byte Born = 1, Dead = 2, Base = 3;

    protected abstract byte Kind { get; }

    public void Write(ByteBuffer body)
    {
        body.WriteByte(Kind);
        body.WriteByte(Player);
        WriteRest(body);
    }

    public static BattleEvent Read(ByteBuffer body) => body.ReadByte() switch
    {
        Born => Birth.ReadRest(body),
        Dead => new Death(body.ReadByte(), body.ReadShort(), (DeathType)body.ReadByte(), body.ReadByte(), body.ReadShort()),
        Base => new BaseHit(body.ReadByte(), body.ReadUShort()),
        var kind => throw new InvalidDataException($"there is no event of kind {kind}"),
    };

    protected abstract void WriteRest(ByteBuffer body);
}

internal sealed record Death(byte Player, short Unit, DeathType Type, byte AttackerPlayer = byte.MaxValue, short Attacker = -1)
    : BattleEvent(Player)
{
    protected override byte Kind => Dead;

    protected override void WriteRest(ByteBuffer body)
    {
        body.WriteShort(Unit);
        body.WriteByte((byte)Type);
        body.WriteByte(AttackerPlayer);
        body.WriteShort(Attacker);
    }
}

/// <summary>A base has no more hit points than these.</summary>
internal sealed record BaseHit(byte Player, ushort Hp) : BattleEvent(Player)
{
    protected override byte Kind => Base;

    protected override void WriteRest(ByteBuffer body) => body.WriteUShort(Hp);
}
