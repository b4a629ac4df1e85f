namespace Meridel;

public sealed partial class PacketManager
{
    /// <summary>
    /// Sizes in bytes. Every packet begins with the headers L and M; a slice of a large message has B behind them.
    /// </summary>
    public static class PacketConstant
    {
        /// <summary>A seed that hides nothing.</summary>
        public const ushort INVALID_ENCODE_DATA = 1;

        public const int PACK_HEADER_SIZE_L = 4, PACK_HEADER_SIZE_M = 10, PACK_HEADER_SIZE_B = 12;
        public const int PACK_HEADER_SIZE_LM = PACK_HEADER_SIZE_L + PACK_HEADER_SIZE_M;
        public const int PACK_HEADER_SIZE_MB = PACK_HEADER_SIZE_M + PACK_HEADER_SIZE_B;
        public const int PACK_HEADER_SIZE_LMB = PACK_HEADER_SIZE_LM + PACK_HEADER_SIZE_B;

        // What stays of a packet after each header.
        public const int MAX_PACK_SIZE_L = 512, MAX_PACK_DATA_SIZE_L = MAX_PACK_SIZE_L - PACK_HEADER_SIZE_L;
        public const int MAX_PACK_SIZE_M = MAX_PACK_DATA_SIZE_L, MAX_PACK_DATA_SIZE_M = MAX_PACK_SIZE_M - PACK_HEADER_SIZE_M;
        public const int MAX_PACK_SIZE_B = MAX_PACK_DATA_SIZE_M, MAX_PACK_DATA_SIZE_B = MAX_PACK_SIZE_B - PACK_HEADER_SIZE_MB;

        /// <summary>One write to the socket stays below it.</summary>
        public const int MAX_SEND_DATA_SIZE = 2048;
    }

    /// <summary>Kinds of packet, each a range. Everything that is no slice counts as a whole message.</summary>
    public static class MPackFlag
    {
        public const ushort TCP_MESSAGE_NOMALPACK = 0, TCP_MESSAGE_NOMALPACK_END = 127;
        public const ushort TCP_MESSAGE_TYPE_BIGPACK = 128, TCP_MESSAGE_TYPE_BIGPACK_END = 154;
        public const ushort TCP_MESSAGE_TYPE_PING = 155, TCP_MESSAGE_TYPE_PING_END = 254;
        public const ushort TCP_MESSAGE_TYPE_END = 255;
    }
}
