using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Meridel;

/// <summary>
/// Turns the messages of one connection into packets and back. It has no lock of its own: whoever calls it holds the
/// lock of the connection.
/// </summary>
public sealed partial class PacketManager
{
    private const ushort InTheClear = 1; // as a seed

    // Bytes.
    private const int PacketHeader = 14, SliceHeader = 26;
    private const int MostInPacket = 498, MostInSlice = 476;
    internal const int LargestPacket = 512, LargestBatch = 2048;

    // Kinds of packet. Everything that is no slice counts as a whole message.
    private const ushort Whole = 0, FirstSlice = 128, LastSlice = 154;

    internal static bool IsBPack(ushort packFlag) => packFlag is >= FirstSlice and <= LastSlice;

    /// <summary>Takes the header off a packet that came in; what stays is the body.</summary>
    internal static void SkipPacketHeader(ByteBuffer packet, out ushort msgId, out ushort msgVersion)
    {
        var header = MemoryMarshal.Read<LMPackHeader>(packet.Span);
        msgId = header.M.m_wType;
        msgVersion = header.M.mMsgVersion;
        packet.Data.RemoveRange(0, PacketHeader);
        packet.Postion = 0;
    }

    /// <summary>Forgets what one connection leaves for the next. The seed stays.</summary>
    internal void Clear()
    {
        ClearReceived();
        ClearSent();
    }

    /// <summary>
    /// Hides the bytes from an offset on, or shows them again: both are the same. The seed moves on by four steps.
    /// </summary>
    internal static void NetEncode(ByteBuffer packet, ref ushort seed, int offset)
    {
        Span<byte> mask = stackalloc byte[4];
        foreach (ref var key in mask)
            key = (byte)NetRand(ref seed);

        if (packet.Length <= offset)
            return;

        var payload = packet.Span[offset..];
        var words = MemoryMarshal.Cast<byte, uint>(payload);
        foreach (ref var word in words)
            word ^= Unsafe.ReadUnaligned<uint>(ref mask[0]);

        for (var i = words.Length * 4; i < payload.Length; i++)
            payload[i] ^= mask[i % 4];
    }

    // One step of a linear congruential generator whose state is cut to 16 bits.
    internal static ushort NetRand(ref ushort seed)
    {
        var next = seed * 214013u + 2531011u;
        seed = (ushort)next;
        return (ushort)(next & 0x7FFF);
    }
}
