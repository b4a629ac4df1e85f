using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Meridel;

/// <summary>
/// Turns the messages of one connection into packets and back. What came in and what goes out have a lock each, which
/// are never held together: so a script may call it while the connection runs.
/// </summary>
/// <param name="name">That of the connection, for the log.</param>
public sealed partial class PacketManager(string name = "")
{
    private const ushort InTheClear = PacketConstant.INVALID_ENCODE_DATA; // as a seed
    private const int PacketHeader = PacketConstant.PACK_HEADER_SIZE_LM, SliceHeader = PacketConstant.PACK_HEADER_SIZE_LMB;
    private const int MostInPacket = PacketConstant.MAX_PACK_DATA_SIZE_M, MostInSlice = PacketConstant.MAX_PACK_DATA_SIZE_B;
    internal const int LargestPacket = PacketConstant.MAX_PACK_SIZE_L, LargestBatch = PacketConstant.MAX_SEND_DATA_SIZE;

    public static bool IsBPack(ushort packFlag) =>
        packFlag is >= MPackFlag.TCP_MESSAGE_TYPE_BIGPACK and <= MPackFlag.TCP_MESSAGE_TYPE_BIGPACK_END;

    /// <summary>Takes the header off a packet that came in; what stays is the body. False when it is too short for one.</summary>
    public static bool SkipPacketHeader(ByteBuffer packet, out ushort msgId, out ushort msgVersion)
    {
        (msgId, msgVersion) = (0, 0);
        if (packet.Length < PacketHeader)
            return false;

        var header = MemoryMarshal.Read<LMPackHeader>(packet.Span);
        msgId = header.M.m_wType;
        msgVersion = header.M.mMsgVersion;
        packet.Data.RemoveRange(0, PacketHeader);
        packet.Postion = 0;
        return true;
    }

    /// <summary>Forgets what one connection leaves for the next. The seed stays.</summary>
    public void Clear()
    {
        ClearReceived();
        ClearSent();
    }

    /// <summary>
    /// Hides the bytes from an offset on, or shows them again: both are the same. The seed moves on by four steps.
    /// </summary>
    public static void NetEncode(ByteBuffer packet, ref ushort seed, int offset)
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

    public static void NetDecode(ByteBuffer packet, ref ushort seed, int offset) => NetEncode(packet, ref seed, offset);

    /// <summary>One step of a linear congruential generator whose state is cut to 16 bits.</summary>
    public static ushort NetRand(ref ushort seed)
    {
        var next = seed * 214013u + 2531011u;
        seed = (ushort)next;
        return (ushort)(next & 0x7FFF);
    }

    private static LMPackHeader HeaderOf(int size, ushort seed, ushort flag, ushort msgId, ushort msgVersion) => new()
    {
        L = { m_wPackSize = (ushort)size, mEncodeData = seed },
        M =
        {
            m_wMPackSize = (ushort)(size - PacketConstant.PACK_HEADER_SIZE_L),
            m_wMPackFlag = flag,
            m_wType = seed == InTheClear ? msgId : (ushort)(msgId ^ seed),
            m_wConnectionID = ushort.MaxValue,
            mMsgVersion = msgVersion,
        },
    };
}
