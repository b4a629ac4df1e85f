namespace Meridel.Server;

/// <summary>A part of a packed replay that the player shares. Offset 0 begins anew.</summary>
/// <param name="Size">Bytes of the whole.</param>
internal readonly record struct ReplaySlice(int Size, int Offset, byte[] Bytes)
{
    public const ushort Id = 20060;

    public void Write(ByteBuffer body)
    {
        body.WriteInt(Size);
        body.WriteInt(Offset);
        body.WriteBytes(Bytes);
    }

    public static ReplaySlice Read(ByteBuffer body)
    {
        var slice = new ReplaySlice(body.ReadInt(), body.ReadInt(), body.Span[body.Postion..].ToArray());
        body.Postion = body.Length;
        return slice;
    }
}
