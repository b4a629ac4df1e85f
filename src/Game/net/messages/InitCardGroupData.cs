namespace Meridel;

/// <summary>All decks of the player, each with its place from 0 on.</summary>
internal readonly record struct InitCardGroupData(DeckData[] Decks)
{
    public const ushort Id = MsgLobbyToClient.IdInitCardGroupData;

    private const int LeastSize = 3; // bytes of an empty deck without a name

    public void Write(ByteBuffer body)
    {
        body.WriteByte((byte)Decks.Length);
        for (byte i = 0; i < Decks.Length; i++)
        {
            body.WriteString(Decks[i].Name);
            body.WriteByte(i);
            Decks[i].WriteCards(body);
        }
    }

    public static InitCardGroupData Read(ByteBuffer body)
    {
        var decks = new DeckData[body.CheckCount(body.ReadByte(), LeastSize)];
        for (var i = 0; i < decks.Length; i++)
        {
            var name = body.ReadString();
            body.ReadByte();
            decks[i] = new DeckData(name, DeckData.ReadCards(body));
        }

        return new InitCardGroupData(decks);
    }
}
