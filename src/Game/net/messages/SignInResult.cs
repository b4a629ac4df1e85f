namespace Meridel;

/// <summary>The way to the lobby, and what signs the player in the next time. Only a result of 0 brings the rest.</summary>
internal readonly record struct SignInResult(
    byte Result, int PlayerId, string Account, string Secret, string Host, ushort Port, string Ticket, ushort Seed)
{
    public const ushort Id = 33001;

    public void Write(ByteBuffer body)
    {
        body.WriteByte(Result);
        body.WriteInt(PlayerId);
        body.WriteString(Account);
        body.WriteLongString(Secret);
        body.WriteString(Host);
        body.WriteUShort(Port);
        body.WriteLongString(Ticket);
        body.WriteUShort(Seed);
    }

    public static SignInResult Read(ByteBuffer body) =>
        new(body.ReadByte(), body.ReadInt(), body.ReadString(), body.ReadLongString(),
            body.ReadString(), body.ReadUShort(), body.ReadLongString(), body.ReadUShort());
}
