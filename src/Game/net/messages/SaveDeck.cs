namespace Meridel;

/// <summary>Stores a deck under its name.</summary>
internal readonly record struct SaveDeck(DeckData Deck)
{
    public const ushort Id = 20014;

    public void Write(ByteBuffer body) => Deck.Write(body);

    public static SaveDeck Read(ByteBuffer body) => new(DeckData.Read(body));
}
