namespace Meridel;

/// <summary>Asks for a battle. The stage is -1 when any of its type will do.</summary>
internal readonly record struct ApplyCombat(byte StageType, int StageId, string Deck, string Country) : IRoomMessage
{
    public const ushort Id = MsgClientToLobby.IdApplyCombat;

    public void Write(ByteBuffer body)
    {
        body.WriteByte(StageType);
        body.WriteInt(StageId);
        body.WriteString(Deck);
        body.WriteString(Country);
    }

    public static ApplyCombat Read(ByteBuffer body) => new(body.ReadByte(), body.ReadInt(), body.ReadString(), body.ReadString());
}
