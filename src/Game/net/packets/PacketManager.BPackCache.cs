namespace Meridel;

public sealed partial class PacketManager
{
    /// <summary>A large message that is on its way, slice by slice.</summary>
    public sealed class BPackCache
    {
        private ushort mAllDataSize, mLeftDataSize; // bytes of the body, and those that are still missing
        private ushort mNextSliceId, mNextSlicePos;
        private uint mBPackId;
        private ByteBuffer? mBPack; // none while nothing is on its way

        /// <summary>Gives up what is unfinished.</summary>
        public void Clear()
        {
            ByteBuffer.DeleteByteBuffer(mBPack);
            mBPack = null;
            mAllDataSize = mLeftDataSize = mNextSliceId = mNextSlicePos = 0;
            mBPackId = 0;
        }

        internal void Begin(MPackHeader header, BPackHeader first)
        {
            Clear();
            mAllDataSize = mLeftDataSize = first.m_wWholePackSize;
            mBPackId = first.m_dwBigPackID;

            var size = PacketHeader + first.m_wWholePackSize;
            mBPack = ByteBuffer.CreateByteBuffer(size);
            mBPack.Write(HeaderOf(size, InTheClear, MPackFlag.TCP_MESSAGE_NOMALPACK, header.m_wType, header.mMsgVersion));
        }

        internal bool IsNext(BPackHeader slice) =>
            mBPack is not null
            && slice.m_wWholePackSize == mAllDataSize
            && slice.m_wSlicePackID == mNextSliceId
            && slice.m_wCurPos == mNextSlicePos
            && slice.m_dwBigPackID == mBPackId
            && slice.m_wCurPackSize <= mLeftDataSize;

        /// <summary>Takes the bytes of the next slice. The last one gives the whole message.</summary>
        internal ByteBuffer? Add(ReadOnlySpan<byte> part)
        {
            var whole = mBPack!;
            whole.Write(part);
            mNextSliceId++;
            mNextSlicePos += (ushort)part.Length;
            mLeftDataSize -= (ushort)part.Length;
            if (mLeftDataSize > 0)
                return null;

            mBPack = null;
            return whole;
        }
    }
}
