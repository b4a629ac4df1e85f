/*
 * Describes a battle to one game: the room, the stage, the players and the cards. Write puts the
 * fixed fields first, then both lists through the nested types' own Write, and the turn last. Each
 * Read mirrors its Write with nothing between the fields to mark them, so a field that is added,
 * moved or resized on one side alone shifts all that follows.
 */
namespace Meridel.Server;

/// <summary>Who fights where, and all cards of both decks, which the game loads ahead.</summary>
/// <param name="Turn">Frames from one key frame to the next, when the games keep together; 0 when they don't.</param>
internal readonly record struct CreateRoom(
    long Room, int Stage, byte OwnPlayer, ushort Seconds, CreateRoom.Player[] Players, CreateRoom.Card[] Cards, byte Turn)
{
    public const ushort Id = MsgRoomToClient.IdCreateRoom;

    /// <param name="Account">-1 for the computer.</param>
    public readonly record struct Player(
        byte Number, byte Team, byte Camp, int Account, string Name, int DeckCards, string Country, int[] Skins)
    {
        public void Write(ByteBuffer body)
        {
            body.WriteByte(Number);
            body.WriteByte(Team);
            body.WriteByte(Camp);
            body.WriteInt(Account);
            body.WriteString(Name);
            body.WriteInt(DeckCards);
            body.WriteString(Country);
            body.WriteList(Skins, body.WriteInt);
        }

        /// <summary>
        /// ReadList hands its reader a buffer; the lambda for the skins ignores it and takes one
        /// int for each skin from the captured body.
        /// </summary>
        public static Player Read(ByteBuffer body) => new(
            body.ReadByte(), body.ReadByte(), body.ReadByte(), body.ReadInt(), body.ReadString(), body.ReadInt(),
            body.ReadString(), body.ReadList(_ => body.ReadInt()));
    }

    public readonly record struct Card(int Row, int Group)
    {
        public void Write(ByteBuffer body)
        {
            body.WriteInt(Row);
            body.WriteInt(Group);
        }

        public static Card Read(ByteBuffer body) => new(body.ReadInt(), body.ReadInt());
    }

    public void Write(ByteBuffer body)
    {
        body.WriteInt64(Room);
        body.WriteInt(Stage);
        body.WriteByte(OwnPlayer);
        body.WriteUShort(Seconds);
        body.WriteList(Players, item => item.Write(body));
        body.WriteList(Cards, item => item.Write(body));
        // A single byte, so a turn is at most 255 frames.
        body.WriteByte(Turn);
    }

    public static CreateRoom Read(ByteBuffer body) => new(
        body.ReadInt64(), body.ReadInt(), body.ReadByte(), body.ReadUShort(), body.ReadList(Player.Read),
        body.ReadList(Card.Read), body.ReadByte());
}
