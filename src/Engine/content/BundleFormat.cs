/*
 * Builds a bundle as one byte array and reads the head, hash and table of a bundle back from an
 * open handle. BundleFile calls the three readers in a fixed order: ReadHead gives out the hash
 * and the length, CheckHash needs that hash, and ReadTable needs that length. Each refuses bad
 * content with an InvalidDataException. Nothing is kept between calls, and every read names its
 * own position in the file. A change to the layout must be made in Write and in the readers alike.
 */
using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>Where an asset lies in a bundle file.</summary>
internal readonly record struct BundleEntry(string Name, AssetKind Kind, long Offset, int Length);

/// <summary>
/// The bytes of a bundle, little-endian. Head: "BNDL", u16 version, u16 0, i64 file length, 16 bytes hash of all that
/// follows. Then i32 asset count, i32 table length; per asset u16 name length, name, u8 kind, i64 offset, i32 length;
/// then the contents.
/// </summary>
internal static class BundleFormat
{
    public const int HeadLength = 32;
    /// <summary>
    /// 40: the head, then the two i32 for asset count and table length.
    /// </summary>
    public const int TableStart = HeadLength + 8;
    /// <summary>
    /// The hash ends the head, just before the bytes that it covers, so it never covers itself.
    /// </summary>
    private const int HashStart = 16, HashLength = 16;
    private const ushort Version = 1;

    // An entry with a name of one letter.
    private const int SmallestEntry = 2 + 1 + 1 + 8 + 4;

    private static ReadOnlySpan<byte> Magic => "BNDL"u8;

    /// <summary>
    /// Measures everything first, then fills the table and the contents in one pass, in the order
    /// of the list. Names longer than 65535 bytes in UTF-8 throw an OverflowException.
    /// </summary>
    public static byte[] Write(IReadOnlyList<(string Name, AssetKind Kind, byte[] Content)> assets)
    {
        var tableLength = 0;
        long length = TableStart;
        foreach (var (name, _, content) in assets)
        {
            // SmallestEntry counts one letter already, hence the - 1: "a.png" takes 15 + 5 = 20
            // bytes.
            tableLength += SmallestEntry - 1 + Encoding.UTF8.GetByteCount(name);
            length += content.Length;
        }

        length += tableLength;
        var file = new byte[length];
        // Offsets count from the start of the file. With two entries of 20 bytes the first content
        // lies at 80, and if it has 10 bytes, the second lies at 90.
        var offset = TableStart + tableLength;
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(HeadLength), assets.Count);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(HeadLength + 4), tableLength);

        var row = file.AsSpan(TableStart, tableLength);
        foreach (var (name, kind, content) in assets)
        {
            // The name goes in behind the two bytes of its length, which is known only once the
            // name is encoded.
            var nameLength = Encoding.UTF8.GetBytes(name, row[2..]);
            BinaryPrimitives.WriteUInt16LittleEndian(row, checked((ushort)nameLength));
            row = row[(2 + nameLength)..];
            row[0] = (byte)kind;
            BinaryPrimitives.WriteInt64LittleEndian(row[1..], offset);
            BinaryPrimitives.WriteInt32LittleEndian(row[9..], content.Length);
            row = row[13..];
            content.CopyTo(file, offset);
            offset += content.Length;
        }

        Magic.CopyTo(file);
        BinaryPrimitives.WriteUInt16LittleEndian(file.AsSpan(4), Version);
        BinaryPrimitives.WriteInt64LittleEndian(file.AsSpan(8), length);
        // Must come after the table and the contents are in place. Only the first 16 of the 32
        // bytes of the SHA-256 are stored.
        SHA256.HashData(file.AsSpan(HeadLength)).AsSpan(0, HashLength).CopyTo(file.AsSpan(HashStart));
        return file;
    }

    /// <summary>The hash of a whole file in memory.</summary>
    public static UInt128 HashIn(ReadOnlySpan<byte> file) => BinaryPrimitives.ReadUInt128BigEndian(file[HashStart..]);

    /// <summary>The hash and length that the head tells, for files whose length agrees.</summary>
    public static byte[] ReadHead(SafeFileHandle file, out long length)
    {
        Span<byte> head = stackalloc byte[HeadLength];
        length = RandomAccess.GetLength(file);
        // A file shorter than the head gives fewer bytes and ends here too.
        if (RandomAccess.Read(file, head, 0) != HeadLength || !head.StartsWith(Magic))
            throw new InvalidDataException("not a bundle");

        var version = BinaryPrimitives.ReadUInt16LittleEndian(head[4..]);
        if (version != Version)
            throw new InvalidDataException($"bundle version {version}, expected {Version}");

        var told = BinaryPrimitives.ReadInt64LittleEndian(head[8..]);
        // Finds a file that was cut off or grew without reading its contents.
        if (told != length)
            throw new InvalidDataException($"{length} bytes long instead of {told}");

        return head.Slice(HashStart, HashLength).ToArray();
    }

    /// <summary>Compares all that follows the head with the head's hash.</summary>
    public static void CheckHash(SafeFileHandle file, ReadOnlySpan<byte> expected)
    {
        using var sum = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        var block = System.Buffers.ArrayPool<byte>.Shared.Rent(1 << 16);
        try
        {
            for (long at = HeadLength; ;)
            {
                // The rented block may be larger than asked for, so only count says how much of it
                // is filled; 0 is the end of the file.
                var count = RandomAccess.Read(file, block, at);
                if (count == 0)
                    break;

                sum.AppendData(block, 0, count);
                at += count;
            }
        }
        finally
        {
            System.Buffers.ArrayPool<byte>.Shared.Return(block);
        }

        // Compares the beginning only, as expected holds 16 bytes and the sum 32.
        if (!sum.GetHashAndReset().AsSpan().StartsWith(expected))
            throw new InvalidDataException("damaged: its hash differs");
    }

    /// <summary>Reads the table. No number of the file is trusted before it has been held against the file's length.</summary>
    public static BundleEntry[] ReadTable(SafeFileHandle file, long fileLength)
    {
        Span<byte> start = stackalloc byte[TableStart - HeadLength];
        if (RandomAccess.Read(file, start, HeadLength) != start.Length)
            throw new InvalidDataException("no table");

        var count = BinaryPrimitives.ReadInt32LittleEndian(start);
        var tableLength = BinaryPrimitives.ReadInt32LittleEndian(start[4..]);
        if (tableLength < 0 || tableLength > fileLength - TableStart)
            throw new InvalidDataException($"table of {tableLength} bytes in a file of {fileLength}");

        // Limits the array allocated below: a table of 100 bytes can hold at most 100 / 16 = 6
        // entries.
        if (count < 0 || count > tableLength / SmallestEntry)
            throw new InvalidDataException($"{count} assets in a table of {tableLength} bytes");

        var table = new byte[tableLength];
        if (RandomAccess.Read(file, table, TableStart) != tableLength)
            throw new InvalidDataException("table cut off");

        var contentStart = TableStart + tableLength;
        var entries = new BundleEntry[count];
        ReadOnlySpan<byte> rest = table;
        for (var i = 0; i < count; i++)
        {
            var nameLength = rest.Length < 2 ? 0 : BinaryPrimitives.ReadUInt16LittleEndian(rest);
            // A length of 0 stands for an empty name as well as for a missing length field. Past
            // this check the whole row is there, so the slices below cannot run out.
            if (nameLength == 0 || rest.Length < SmallestEntry - 1 + nameLength)
                throw new InvalidDataException($"table entry {i} cut off");

            var name = Encoding.UTF8.GetString(rest.Slice(2, nameLength));
            rest = rest[(2 + nameLength)..];
            var kind = (AssetKind)rest[0];
            var offset = BinaryPrimitives.ReadInt64LittleEndian(rest[1..]);
            var length = BinaryPrimitives.ReadInt32LittleEndian(rest[9..]);
            rest = rest[13..];

            // Scene is the highest kind; one added after it must take its place here.
            if (kind > AssetKind.Scene)
                throw new InvalidDataException($"asset \"{name}\" has the unknown kind {(byte)kind}");

            // Subtracts because offset + length could overflow with a huge offset. In a file of
            // 100 bytes, 30 bytes may start at 70 at the latest.
            if (length < 0 || offset < contentStart || offset > fileLength - length)
                throw new InvalidDataException($"asset \"{name}\" lies outside the file: {length} bytes at {offset}");

            entries[i] = new BundleEntry(name, kind, offset, length);
        }

        return entries;
    }
}
