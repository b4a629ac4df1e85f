namespace Meridel;

/// <summary>A player drops a card of his hand on the map.</summary>
internal readonly record struct PlayHandCard(byte Player, int Card, float X, float Z) : IRoomMessage
{
    public const ushort Id = MsgClientToRoom.IdPlayHandCard;

    public void Send() => RoomMessages.Send(Id, this);

    public void Write(ByteBuffer body)
    {
        body.WriteByte(Player);
        body.WriteInt(Card);
        body.WriteFloat(X);
        body.WriteFloat(Z);
    }

    public static PlayHandCard Read(ByteBuffer body) => new(body.ReadByte(), body.ReadInt(), body.ReadFloat(), body.ReadFloat());
}
