/*
 * Packs a unit's target into a fixed body of 10 bytes, which Read takes back in the order of
 * Write, while Send hands the message to RoomMessages for buffering and sending.
 */
namespace Meridel;

/// <summary>Tells the server whom a unit attacks; unit 0 = nobody.</summary>
internal readonly record struct UnitTarget(byte Player, int Unit, byte TargetPlayer, int TargetUnit) : IRoomMessage
{
    public const ushort Id = MsgClientToRoom.IdSetUnitTarget;

    public void Send() => RoomMessages.Send(Id, this);

    public void Write(ByteBuffer body)
    {
        body.WriteByte(Player);
        body.WriteInt(Unit);
        body.WriteByte(TargetPlayer);
        body.WriteInt(TargetUnit);
    }

    public static UnitTarget Read(ByteBuffer body) => new(body.ReadByte(), body.ReadInt(), body.ReadByte(), body.ReadInt());
}
