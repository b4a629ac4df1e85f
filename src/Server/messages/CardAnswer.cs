namespace Meridel.Server;

/// <summary>The card that has been played, or has been refused: the id of the message tells which.</summary>
internal readonly record struct CardAnswer(byte Player, int Card)
{
    public void Write(ByteBuffer body)
    {
        body.WriteByte(Player);
        body.WriteInt(Card);
    }

    public static CardAnswer Read(ByteBuffer body) => new(body.ReadByte(), body.ReadInt());
}
