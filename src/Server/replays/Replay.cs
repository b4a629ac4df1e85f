namespace Meridel.Server;

/// <summary>A battle that has ended, from the side of one player: the same file that his game writes.</summary>
internal sealed record Replay(long Battle, byte Player, ReplayHeader Header, ByteBuffer Room, ByteBuffer End, Recording Recording)
{
    private const int Dictionary = 1 << 16; // bytes; more would cost time and gain nothing on so small a file

    public string Key => KeyOf(Battle, Player);

    public static string KeyOf(long battle, int player) => $"{battle}-{player}";

    /// <summary>As it travels.</summary>
    public byte[] Pack()
    {
        var header = new ByteBuffer();
        Header.Write(header);
        ByteBuffer[] blocks = [header, Room, End, Recording.Hands, Recording.KeyFrames, Recording.Units];

        var packed = new MemoryStream();
        LzmaCompression.Pack(new MemoryStream(ReplayFile.Join(blocks)), packed, Dictionary);
        return packed.ToArray();
    }
}
