using System.Runtime.InteropServices;

namespace Meridel;

public sealed partial class PacketManager
{
    private readonly Queue<ByteBuffer> mSendPackets = new();
    private uint mSendBPackId; // of the last large message
    private bool mIsSending;

    /// <summary>The seed that hides what is sent; 1 sends in the clear. Outlives the connection.</summary>
    public ushort EncodeData { get; set; } = InTheClear;

    /// <summary>Packets that wait to be sent.</summary>
    internal int Waiting => mSendPackets.Count;

    /// <summary>Queues a copy of the message, in slices when it is large.</summary>
    internal void SendPacket(ushort msgId, ByteBuffer? rawData, ushort msgVersion)
    {
        var body = rawData is null ? [] : rawData.Span;
        if (body.Length <= MostInPacket)
        {
            Queue(msgId, msgVersion, MPackFlag.TCP_MESSAGE_NOMALPACK, [], body);
            return;
        }

        if (body.Length > ushort.MaxValue)
        {
            Repo.LogError($"Message {msgId} not sent: its {body.Length} bytes are more than {ushort.MaxValue}");
            return;
        }

        mSendBPackId++;
        for (var position = 0; position < body.Length; position += MostInSlice)
        {
            var part = body.Slice(position, Math.Min(MostInSlice, body.Length - position));
            var slice = new BPackHeader
            {
                m_wWholePackSize = (ushort)body.Length,
                m_wCurPackSize = (ushort)part.Length,
                m_wSlicePackID = (ushort)(position / MostInSlice),
                m_wCurPos = (ushort)position,
                m_dwBigPackID = mSendBPackId,
            };
            Queue(
                msgId, msgVersion, MPackFlag.TCP_MESSAGE_TYPE_BIGPACK,
                MemoryMarshal.AsBytes(new ReadOnlySpan<BPackHeader>(in slice)), part);
        }
    }

    /// <summary>The next packets for one write, or 0 when nothing waits or the last ones are still under way.</summary>
    internal int GetSendPacket(Span<byte> batch)
    {
        if (mIsSending)
            return 0;

        var length = 0;
        while (mSendPackets.TryPeek(out var packet) && length + packet.Length < LargestBatch)
        {
            packet.Span.CopyTo(batch[length..]);
            length += packet.Length;
            ByteBuffer.DeleteByteBuffer(mSendPackets.Dequeue());
        }

        mIsSending = length > 0;
        return length;
    }

    internal void SendPacketComplete() => mIsSending = false;

    private void Queue(ushort msgId, ushort msgVersion, ushort flag, ReadOnlySpan<byte> slice, ReadOnlySpan<byte> body)
    {
        var seed = EncodeData;
        var size = (ushort)(PacketHeader + slice.Length + body.Length);
        var header = new LMPackHeader
        {
            L = { m_wPackSize = size, mEncodeData = seed },
            M =
            {
                m_wMPackSize = (ushort)(size - PacketConstant.PACK_HEADER_SIZE_L),
                m_wMPackFlag = flag,
                m_wType = seed == InTheClear ? msgId : (ushort)(msgId ^ seed),
                m_wConnectionID = ushort.MaxValue,
                mMsgVersion = msgVersion,
            },
        };

        var packet = ByteBuffer.CreateByteBuffer(size);
        packet.Write(header);
        packet.Write(slice);
        packet.Write(body);
        if (seed != InTheClear)
        {
            NetEncode(packet, ref seed, PacketHeader + slice.Length);
            EncodeData = seed == InTheClear ? NewSeed() : seed;
        }

        mSendPackets.Enqueue(packet);
    }

    private static ushort NewSeed() => (ushort)Environment.TickCount is var seed and not InTheClear ? seed : (ushort)2;

    private void ClearSent()
    {
        mIsSending = false;
        while (mSendPackets.TryDequeue(out var packet))
            ByteBuffer.DeleteByteBuffer(packet);
    }
}
