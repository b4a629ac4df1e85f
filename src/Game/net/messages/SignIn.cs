namespace Meridel;

/// <summary>Asks the login server for the way to the lobby. Without account and secret: a new guest.</summary>
internal readonly record struct SignIn(byte Kind, string Account, string Secret)
{
    public const ushort Id = 32001;

    public void Write(ByteBuffer body)
    {
        body.WriteByte(Kind);
        body.WriteString(Account);
        body.WriteLongString(Secret);
    }

    public static SignIn Read(ByteBuffer body) => new(body.ReadByte(), body.ReadString(), body.ReadLongString());
}
