using System.Runtime.InteropServices;

namespace Meridel;

public sealed partial class PacketManager
{
    private readonly Lock mSendLock = new(); // guards what follows
    private readonly Queue<ByteBuffer> mSendPackets = new();
    private uint mSendBPackId; // of the last large message
    private bool mIsSending;

    /// <summary>The seed that hides what is sent; 1 sends in the clear. Outlives the connection.</summary>
    public ushort EncodeData { get; set; } = InTheClear;

    /// <summary>Packets that wait to be sent.</summary>
    internal int Waiting => mSendPackets.Count;

    /// <summary>Queues a copy of the message, in slices when it is large.</summary>
    /// <param name="maxSendQueue">Not looked at: who owns the connection watches over <see cref="Waiting"/>.</param>
    public void SendPacket(ushort msgId, ByteBuffer? rawData, ushort msgVersion, int maxSendQueue = int.MaxValue)
    {
        lock (mSendLock)
            Queue(msgId, rawData, msgVersion);
    }

    /// <summary>
    /// Moves the next packets for one write to the array's start. 0 when nothing waits or the last ones are still under way.
    /// </summary>
    public int GetSendPacket(byte[] eventArgsBuffer)
    {
        lock (mSendLock)
        {
            if (mIsSending)
                return 0;

            var room = Math.Min(eventArgsBuffer.Length, LargestBatch - 1);
            var length = 0;
            while (mSendPackets.TryPeek(out var packet) && length + packet.Length <= room)
            {
                packet.Span.CopyTo(eventArgsBuffer.AsSpan(length));
                length += packet.Length;
                ByteBuffer.DeleteByteBuffer(mSendPackets.Dequeue());
            }

            mIsSending = length > 0;
            return length;
        }
    }

    /// <summary>The last packets have gone: the next ones may follow.</summary>
    /// <param name="msgLength">Not looked at.</param>
    public void SendPacketComplete(int msgLength = 0)
    {
        if (Repo.IsLog)
            Repo.Assert(mIsSending);

        lock (mSendLock)
            mIsSending = false;
    }

    private void Queue(ushort msgId, ByteBuffer? rawData, ushort msgVersion)
    {
        var body = rawData is null ? [] : rawData.Span;
        if (body.Length <= MostInPacket)
        {
            Queue(msgId, msgVersion, MPackFlag.TCP_MESSAGE_NOMALPACK, [], body);
            return;
        }

        if (body.Length > ushort.MaxValue)
        {
            Repo.LogError($"{name}: message {msgId} not sent, its {body.Length} bytes are more than {ushort.MaxValue}");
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

    private void Queue(ushort msgId, ushort msgVersion, ushort flag, ReadOnlySpan<byte> slice, ReadOnlySpan<byte> body)
    {
        var seed = EncodeData;
        var size = PacketHeader + slice.Length + body.Length;
        var packet = ByteBuffer.CreateByteBuffer(size);
        packet.Write(HeaderOf(size, seed, flag, msgId, msgVersion));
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
        lock (mSendLock)
        {
            mIsSending = false;
            while (mSendPackets.TryDequeue(out var packet))
                ByteBuffer.DeleteByteBuffer(packet);
        }
    }
}
