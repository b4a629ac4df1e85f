namespace Meridel;

/// <summary>Whether a deck was stored: 0 = yes. In any case the deck as it stands now.</summary>
internal readonly record struct ChangeGroupCardResult(byte Result, DeckData Deck)
{
    public const ushort Id = MsgLobbyToClient.IdChangeGroupCardResult;

    public void Write(ByteBuffer body)
    {
        body.WriteByte(Result);
        Deck.Write(body);
    }

    public static ChangeGroupCardResult Read(ByteBuffer body) => new(body.ReadByte(), DeckData.Read(body));
}
