/*
 * Carries the player's cards as a ushort count and then that many entries of fixed size; Write and
 * Read must keep the same field order, since nothing in the body marks a field.
 */
namespace Meridel;

/// <summary>All cards of the player.</summary>
internal readonly record struct InitCardData(InitCardData.Card[] Cards)
{
    public const ushort Id = MsgLobbyToClient.IdInitCardData;

    public readonly record struct Card(int Id, int Count, byte Tech)
    {
        /// <summary>
        /// Id 4, Count 4, Tech 1.
        /// </summary>
        public const int Size = 9; // bytes
    }

    public void Write(ByteBuffer body)
    {
        body.WriteUShort((ushort)Cards.Length);
        foreach (var card in Cards)
        {
            body.WriteInt(card.Id);
            body.WriteInt(card.Count);
            body.WriteByte(card.Tech);
        }
    }

    public static InitCardData Read(ByteBuffer body)
    {
        var cards = new Card[body.CheckCount(body.ReadUShort(), Card.Size)];
        // By ref, so that each assignment lands in the array.
        foreach (ref var card in cards.AsSpan())
            card = new Card(body.ReadInt(), body.ReadInt(), body.ReadByte());

        return new InitCardData(cards);
    }
}
