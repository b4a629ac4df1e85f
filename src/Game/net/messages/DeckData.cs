/*
 * Writes and reads a deck in one fixed order, which both sides must keep.
 */
namespace Meridel;

/// <summary>A deck as it travels: its name, then each card and how often it is in.</summary>
internal readonly record struct DeckData(string Name, DeckData.Card[] Cards)
{
    public readonly record struct Card(int Id, byte Count)
    {
        /// <summary>
        /// Four for the id and one for the count, as WriteCards writes them.
        /// </summary>
        public const int Size = 5; // bytes
    }

    public void Write(ByteBuffer body)
    {
        body.WriteString(Name);
        WriteCards(body);
    }

    public void WriteCards(ByteBuffer body)
    {
        body.WriteByte((byte)Cards.Length);
        foreach (var card in Cards)
        {
            body.WriteInt(card.Id);
            body.WriteByte(card.Count);
        }
    }

    public static DeckData Read(ByteBuffer body) => new(body.ReadString(), ReadCards(body));

    public static Card[] ReadCards(ByteBuffer body)
    {
        // Checked before the array is made: 10 cards need 50 bytes, and with only 49 left the
        // buffer is marked short and no card is read.
        var cards = new Card[body.CheckCount(body.ReadByte(), Card.Size)];
        foreach (ref var card in cards.AsSpan())
            card = new Card(body.ReadInt(), body.ReadByte());

        return cards;
    }
}
