using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Meridel;

public sealed partial class PacketManager
{
    private readonly Lock mReceiveLock = new(); // guards what follows
    private readonly List<ByteBuffer> mReceivePackets = [];
    private readonly BPackCache mReceiveBPackCache = new();
    private int _received; // packets since the last were taken

    /// <summary>Packets, slices too, that came in and were not taken yet. May be asked without the lock.</summary>
    internal int Received => Volatile.Read(ref _received);

    /// <summary>Bytes of the largest message that is taken in slices.</summary>
    internal int LargestSliced { get; set; } = ushort.MaxValue;

    /// <summary>
    /// Takes a packet as it came, and keeps the buffer. False when the other side is broken or hostile and must be dropped.
    /// </summary>
    public bool ReceivePacket(ByteBuffer packet)
    {
        lock (mReceiveLock)
            return Receive(packet);
    }

    /// <summary>Takes the whole packets that a stream begins with, and leaves the rest in it. False as for one packet.</summary>
    internal bool ReceivePackets(ref Span<byte> stream)
    {
        lock (mReceiveLock)
        {
            while (stream.Length > 1 && BinaryPrimitives.ReadUInt16LittleEndian(stream) is var length && length <= stream.Length)
            {
                var packet = ByteBuffer.CreateByteBuffer(length);
                packet.Write(stream[..length]);
                if (!Receive(packet))
                    return false;

                stream = stream[length..];
            }

            return true;
        }
    }

    /// <summary>Hands over the whole messages, each behind a header, in order of arrival.</summary>
    public void GetReceivePacket(List<ByteBuffer> packets)
    {
        lock (mReceiveLock)
        {
            packets.AddRange(mReceivePackets);
            mReceivePackets.Clear();
            _received = 0;
        }
    }

    private bool Receive(ByteBuffer packet)
    {
        _received++;
        if (Accept(packet))
            return true;

        ByteBuffer.DeleteByteBuffer(packet);
        return false;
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
            return AcceptSlice(packet, header.M, seed);

        if (seed != InTheClear)
            NetEncode(packet, ref seed, PacketHeader);

        mReceivePackets.Add(packet);
        return true;
    }

    private bool AcceptSlice(ByteBuffer packet, MPackHeader header, ushort seed)
    {
        if (packet.Length < SliceHeader)
            return false;

        var slice = MemoryMarshal.Read<BPackHeader>(packet.Span[PacketHeader..]);
        if (slice.m_wCurPackSize == 0 || slice.m_wCurPackSize + SliceHeader != packet.Length)
            return false;

        if (slice.m_wWholePackSize > LargestSliced)
            return false;

        if (slice.m_wSlicePackID == 0)
            mReceiveBPackCache.Begin(header, slice);

        if (!mReceiveBPackCache.IsNext(slice))
            return false;

        if (seed != InTheClear)
            NetEncode(packet, ref seed, SliceHeader);

        if (mReceiveBPackCache.Add(packet.Span[SliceHeader..]) is { } whole)
            mReceivePackets.Add(whole);

        ByteBuffer.DeleteByteBuffer(packet);
        return true;
    }

    private void ClearReceived()
    {
        lock (mReceiveLock)
        {
            mReceiveBPackCache.Clear();
            foreach (var packet in mReceivePackets)
                ByteBuffer.DeleteByteBuffer(packet);

            mReceivePackets.Clear();
            _received = 0;
        }
    }
}
