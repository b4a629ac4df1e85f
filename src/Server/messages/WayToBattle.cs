namespace Meridel.Server;

/// <summary>Where a battle waits for the player: a new one, or one that he has lost sight of.</summary>
internal readonly record struct WayToBattle(string Host, int Port, long Room, string Token)
{
    public void Write(ByteBuffer body)
    {
        body.WriteString(Host);
        body.WriteInt(Port);
        body.WriteInt64(Room);
        body.WriteLongString(Token);
    }

    public static WayToBattle Read(ByteBuffer body) => new(
        body.ReadString(), body.ReadInt(), body.ReadInt64(), body.ReadLongString());
}
