namespace Meridel;

/// <summary>The first message to the lobby, with the ticket of the login server.</summary>
internal readonly record struct EnterLobby(int PlayerId, string Ticket)
{
    public const ushort Id = 20001;

    public void Write(ByteBuffer body)
    {
        body.WriteInt(PlayerId);
        body.WriteLongString(Ticket);
    }

    public static EnterLobby Read(ByteBuffer body) => new(body.ReadInt(), body.ReadLongString());
}
