using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Meridel;

/// <summary>The blocks of a replay, in the order in which they are written.</summary>
public enum ReplayFileBlockType : byte { Header, CreateRoom, CombatEnd, Opponent, KeyFrame, UpdateUnit }

/// <summary>
/// A replay is a run of records, each a 4-byte length and as many bytes: six times a record of one byte, the type of a
/// block, and then the block. The header comes first and begins with "KZREPLAY". Replays come from other players, so no
/// number in one is trusted. Works on any thread.
/// </summary>
internal static class ReplayFile
{
    public const string Extension = ".rec";
    public const int BlockCount = 6;
    public const int LargestBlock = 100 * 1024;

    /// <summary>Bytes of a file with six full blocks.</summary>
    public const int Largest = BlockCount * (LengthSize + 1 + LengthSize + LargestBlock);

    private const int LengthSize = 4;

    // The blocks without which nothing can be played, and what is said when one is empty.
    private static readonly string[] Needed = ["replayHeaderData Is empty!", "_createRoomData Is empty!", "_endData Is empty!"];

    public static ReadOnlySpan<byte> Mark => "KZREPLAY"u8;

    /// <summary>Empty, by type.</summary>
    public static ByteBuffer[] NewBlocks()
    {
        var blocks = new ByteBuffer[BlockCount];
        foreach (ref var block in blocks.AsSpan())
            block = ByteBuffer.CreateBigByteBuffer();

        return blocks;
    }

    /// <summary>The file that has these blocks.</summary>
    public static byte[] Join(ByteBuffer[] blocks)
    {
        var file = new ByteBuffer();
        for (byte type = 0; type < blocks.Length; type++)
        {
            file.WriteInt(sizeof(byte));
            file.WriteByte(type);
            file.WriteInt(blocks[type].Length);
            file.WriteByteBuffer(blocks[type]);
        }

        return file.ToArray;
    }

    /// <summary>Fills empty blocks.</summary>
    /// <exception cref="InvalidDataException">It is no whole replay.</exception>
    public static void Read(Stream file, ByteBuffer[] blocks)
    {
        ReadHeader(file, blocks[0]);
        Span<bool> isThere = stackalloc bool[BlockCount];
        isThere[0] = true;

        var record = new ByteBuffer();
        while (ReadRecord(file, record))
        {
            if (record.Span is not [> 0 and < BlockCount and var type, ..])
                throw new InvalidDataException($"a block of no known type at byte {file.Position}");

            if (!ReadRecord(file, blocks[type]))
                throw new InvalidDataException($"it ends before its block {(ReplayFileBlockType)type}");

            isThere[type] = true;
        }

        for (var type = 0; type < Needed.Length; type++)
        {
            if (blocks[type].Length == 0)
                throw new InvalidDataException(Needed[type]);
        }

        if (isThere.IndexOf(false) is >= 0 and var missing)
            throw new InvalidDataException($"it ends before its block {(ReplayFileBlockType)missing}");
    }

    /// <exception cref="InvalidDataException">It does not begin as a replay.</exception>
    public static void ReadHeader(Stream file, ByteBuffer header)
    {
        var hasType = ReadRecord(file, header) && header.Span is [(byte)ReplayFileBlockType.Header, ..];
        if (!hasType || !ReadRecord(file, header) || !header.Span.StartsWith(Mark))
            throw new InvalidDataException("it does not begin as a replay");
    }

    /// <summary>False at the end of the file.</summary>
    /// <exception cref="InvalidDataException">The record is too long, or cut off.</exception>
    public static bool ReadRecord(Stream file, ByteBuffer record)
    {
        Span<byte> prefix = stackalloc byte[LengthSize];
        if (file.ReadAtLeast(prefix, LengthSize, throwOnEndOfStream: false) < LengthSize)
            return false;

        var length = BinaryPrimitives.ReadInt32LittleEndian(prefix);
        if (length is < 0 or > LargestBlock || length > file.Length - file.Position)
            throw new InvalidDataException($"no record of {length} bytes can begin at byte {file.Position}");

        record.clear();
        CollectionsMarshal.SetCount(record.Data, length);
        file.ReadExactly(record.Span);
        return true;
    }

    /// <summary>The replay that a packed copy holds.</summary>
    /// <param name="largest">More bytes never come out.</param>
    /// <exception cref="InvalidDataException">It holds no whole replay.</exception>
    public static byte[] Unpack(Stream packed, int largest)
    {
        var file = new MemoryStream();
        try
        {
            LzmaCompression.Unpack(packed, file, largest);
        }
        catch (Exception e)
        {
            // The decoder has many ways to fail on wrong bytes.
            throw new InvalidDataException($"it cannot be unpacked: {e.Message}", e);
        }

        file.Position = 0;
        Read(file, NewBlocks());
        return file.ToArray();
    }
}
