namespace Meridel.Server;

/// <summary>The player knows how his battle has ended, and what it has brought.</summary>
internal readonly record struct StageEndSeen(long Room)
{
    public const ushort Id = 20062;

    public void Write(ByteBuffer body) => body.WriteInt64(Room);

    public static StageEndSeen Read(ByteBuffer body) => new(body.ReadInt64());
}
