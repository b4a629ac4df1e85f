namespace Meridel.Server;

/// <summary>A card for the hand.</summary>
/// <param name="Card">Its number in this battle.</param>
/// <param name="Next">The row of the card that comes after it; 0 = nobody knows. Older messages end before it.</param>
internal readonly record struct AddHandCard(
    byte Player, int Card, int Row, byte Tech, int Cost, int Group, int Skill, short Place, int Next)
{
    public const ushort Id = MsgRoomToClient.IdAddHandCard;

    public void Write(ByteBuffer body)
    {
        body.WriteByte(Player);
        body.WriteInt(Card);
        body.WriteInt(Row);
        body.WriteByte(Tech);
        body.WriteInt(Cost);
        body.WriteInt(Group);
        body.WriteInt(Skill);
        body.WriteShort(Place);
        body.WriteInt(Next);
    }

    public static AddHandCard Read(ByteBuffer body) => new(
        body.ReadByte(), body.ReadInt(), body.ReadInt(), body.ReadByte(), body.ReadInt(), body.ReadInt(), body.ReadInt(),
        body.ReadShort(), body.ReadInt());
}
