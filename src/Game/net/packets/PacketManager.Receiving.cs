using System.Runtime.InteropServices;

namespace Meridel;

public sealed partial class PacketManager
{
    private readonly List<ByteBuffer> mReceivePackets = [];
    private int _received; // packets since the last were taken

    // The large message that is on its way.
    private ByteBuffer? mBPack;
    private BPackHeader _nextSlice; // as it must come, but for its length

    /// <summary>Packets, slices too, that came in and were not taken yet. May be asked without the lock.</summary>
    internal int Received => Volatile.Read(ref _received);

    /// <summary>Bytes of the largest message that is taken in slices.</summary>
    internal int LargestSliced { get; set; } = ushort.MaxValue;

    /// <summary>Takes a packet as it came. False when the other side is broken or hostile and must be dropped.</summary>
    internal bool ReceivePacket(ByteBuffer packet)
    {
        _received++;
        if (Accept(packet))
            return true;

        ByteBuffer.DeleteByteBuffer(packet);
        return false;
    }

    /// <summary>Hands over the whole messages, each behind a header, in order of arrival.</summary>
    internal void GetReceivePacket(List<ByteBuffer> packets)
    {
        packets.AddRange(mReceivePackets);
        mReceivePackets.Clear();
        _received = 0;
    }

    private bool Accept(ByteBuffer packet)
    {
        var bytes = packet.Span;
        if (bytes.Length < PacketHeader)
            return false;

        ref var header = ref MemoryMarshal.AsRef<LMPackHeader>(bytes);
        if (header.L.m_wPackSize != bytes.Length || header.M.m_wMPackSize + PacketConstant.PACK_HEADER_SIZE_L != bytes.Length)
            return false;

        var seed = header.L.mEncodeData;
        if (seed != InTheClear)
            header.M.m_wType ^= seed;

        if (IsBPack(header.M.m_wMPackFlag))
            return AcceptSlice(packet, header, seed);

        if (seed != InTheClear)
            NetEncode(packet, ref seed, PacketHeader);

        mReceivePackets.Add(packet);
        return true;
    }

    private bool AcceptSlice(ByteBuffer packet, LMPackHeader header, ushort seed)
    {
        if (packet.Length < SliceHeader)
            return false;

        var slice = MemoryMarshal.Read<BPackHeader>(packet.Span[PacketHeader..]);
        if (slice.m_wCurPackSize == 0 || slice.m_wCurPackSize + SliceHeader != packet.Length)
            return false;

        if (slice.m_wWholePackSize > LargestSliced)
            return false;

        if (slice.m_wSlicePackID == 0)
            Begin(header, slice);

        if (mBPack is null || !IsNext(slice))
            return false;

        if (seed != InTheClear)
            NetEncode(packet, ref seed, SliceHeader);

        mBPack.Write(packet.Span[SliceHeader..]);
        _nextSlice.m_wSlicePackID++;
        _nextSlice.m_wCurPos += slice.m_wCurPackSize;
        if (_nextSlice.m_wCurPos == _nextSlice.m_wWholePackSize)
        {
            mReceivePackets.Add(mBPack);
            mBPack = null;
        }

        ByteBuffer.DeleteByteBuffer(packet);
        return true;
    }

    // An unfinished message before it is given up.
    private void Begin(LMPackHeader header, BPackHeader slice)
    {
        ByteBuffer.DeleteByteBuffer(mBPack);
        mBPack = ByteBuffer.CreateByteBuffer(PacketHeader + slice.m_wWholePackSize);
        mBPack.Write(header);
        _nextSlice = slice with { m_wCurPos = 0 };
    }

    private bool IsNext(BPackHeader slice) =>
        slice.m_wWholePackSize == _nextSlice.m_wWholePackSize
        && slice.m_wSlicePackID == _nextSlice.m_wSlicePackID
        && slice.m_wCurPos == _nextSlice.m_wCurPos
        && slice.m_dwBigPackID == _nextSlice.m_dwBigPackID
        && slice.m_wCurPackSize <= slice.m_wWholePackSize - slice.m_wCurPos;

    private void ClearReceived()
    {
        ByteBuffer.DeleteByteBuffer(mBPack);
        mBPack = null;
        foreach (var packet in mReceivePackets)
            ByteBuffer.DeleteByteBuffer(packet);

        mReceivePackets.Clear();
        _received = 0;
    }
}
