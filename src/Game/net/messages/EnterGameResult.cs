namespace Meridel;

/// <summary>Whether the lobby lets the player in: 0 = yes.</summary>
internal readonly record struct EnterGameResult(byte Result)
{
    public const ushort Id = MsgLobbyToClient.IdEnterGameResult;

    public void Write(ByteBuffer body)
    {
        body.WriteByte(Result);
    }

    public static EnterGameResult Read(ByteBuffer body) => new(body.ReadByte());
}
