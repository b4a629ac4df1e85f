/*
 * Keeps one growing list of bytes that is written at its end and read from a separate cursor, so
 * writing never moves the cursor. Numbers go through the generic Write and Read, which copy their
 * memory as it is, in the byte order of the machine. Fixed-size reads and raw bytes pass through
 * Take, which checks the range and moves the cursor; texts pass through ReadText, which tolerates
 * a short end. A text with a length prefix must be read by the method whose prefix has the same
 * width.
 */
using System.Globalization;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Meridel;

/// <summary>Bytes that scripts put together or take apart. Writes go to the end, reads begin at the cursor.</summary>
[NoOverrides]
public sealed class LuaByteBuffer
{
    // A text may end a little beyond its data; more than this is a wrong length, and no memory is spent on it.
    private const int MostMissing = ushort.MaxValue;

    private readonly List<byte> bytes = [];

    public LuaByteBuffer() { }

    public LuaByteBuffer(byte[] buffer) => bytes.AddRange(buffer);

    /// <summary>The read cursor.</summary>
    public int Postion { get; set; }

    public int Length => bytes.Count;

    /// <summary>A copy of all bytes.</summary>
    public byte[] Buffer => [.. bytes];

    public void WriteByte(byte value) => bytes.Add(value);
    public void WriteBytes(byte[] value) => bytes.AddRange(value);
    public void WriteBytes(byte[] value, int offset, int length) => bytes.AddRange(value.AsSpan(offset, length));
    public void WriteBoolean(bool value) => Write(value);
    public void WriteShort(short value) => Write(value);
    public void WriteUShort(ushort value) => Write(value);
    public void WriteChar(char value) => Write(value);
    public void WriteInt(int value) => Write(value);
    public void WriteUInt(uint value) => Write(value);
    public void WriteFloat(float value) => Write(value);
    public void WriteInt64(long value) => Write(value);
    public void WriteDouble(double value) => Write(value);

    /// <summary>The number as decimal text, for those that scripts cannot hold exactly.</summary>
    public void WriteInt64(string? value) => Write(value is null ? 0 : long.Parse(value, CultureInfo.InvariantCulture));

    /// <summary>
    /// The prefix is an int that counts UTF-8 bytes, not characters: "é" gives the length 2 and
    /// then two bytes, six in all.
    /// </summary>
    public void WriteString(string value)
    {
        var text = Encoding.UTF8.GetBytes(value);
        Write(text.Length);
        WriteBytes(text);
    }

    public void WriteStringByUShort(string value)
    {
        // Encode throws for a text that is too long before anything is written, so the buffer
        // keeps no half-written entry and the cast below cannot cut the length.
        var text = Encode(value, ushort.MaxValue);
        Write((ushort)text.Length);
        WriteBytes(text);
    }

    public void WriteStringByByte(string value)
    {
        var text = Encode(value, byte.MaxValue);
        Write((byte)text.Length);
        WriteBytes(text);
    }

    public byte ReadByte() => Read<byte>();
    /// <summary>
    /// Any byte other than zero counts as true.
    /// </summary>
    public bool ReadBoolean() => Read<byte>() != 0;
    public short ReadShort() => Read<short>();
    public ushort ReadUShort() => Read<ushort>();
    public char ReadChar() => Read<char>();
    public int ReadInt() => Read<int>();
    public uint ReadUInt() => Read<uint>();
    public float ReadFloat() => Read<float>();
    public long ReadInt64() => Read<long>();
    public ulong ReadUInt64() => Read<ulong>();
    public double ReadDouble() => Read<double>();
    public string ReadInt64ToString() => Read<long>().ToString(CultureInfo.InvariantCulture);

    /// <summary>The 64 bits of the number, the lowest first.</summary>
    public List<byte> ReadInt64ToList()
    {
        var value = Read<long>();
        var bits = new List<byte>(64);
        // Shifts bit i down to the lowest place and masks it: 5 gives 1, 0, 1 and then 61 zeros.
        for (var i = 0; i < 64; i++)
            bits.Add((byte)(value >> i & 1));

        return bits;
    }

    /// <summary>Everything from the cursor on.</summary>
    public byte[] ReadBytes() => ReadBytes(Math.Max(0, Length - Postion));

    /// <summary>
    /// Copies, because Take returns a view into the list's own memory.
    /// </summary>
    public byte[] ReadBytes(int length) => Take(length).ToArray();

    public string ReadString()
    {
        var start = Postion;
        var length = Read<int>();
        try
        {
            return ReadString(length);
        }
        catch
        {
            // Back to before the length prefix, so that a caller who catches the exception finds
            // the cursor where it was.
            Postion = start;
            throw;
        }
    }

    public string ReadString(int length) => ReadText(length, Encoding.UTF8);

    /// <summary>In the encoding of the machine.</summary>
    public string ReadStringEx(int length) => ReadText(length, Encoding.Default);

    /// <summary>
    /// A prefix of at most 255 can never exceed MostMissing, so a text cut short is filled with
    /// zeros here and does not throw.
    /// </summary>
    public string ReadStringByByte() => ReadString(Read<byte>());

    private static byte[] Encode(string value, int most)
    {
        var text = Encoding.UTF8.GetBytes(value);
        return text.Length <= most
            ? text
            : throw new ArgumentException($"a text of {text.Length} bytes is too long: its length must fit in {most}");
    }

    private void Write<T>(T value) where T : unmanaged => bytes.AddRange(MemoryMarshal.AsBytes(new ReadOnlySpan<T>(in value)));

    private T Read<T>() where T : unmanaged => MemoryMarshal.Read<T>(Take(Unsafe.SizeOf<T>()));

    private ReadOnlySpan<byte> Take(int count)
    {
        // Zero bytes can be taken even with the cursor beyond the end, where ReadText may have
        // left it.
        if (count == 0)
            return [];

        // Compares with what is left instead of adding count to the cursor, since that sum could
        // overflow for a huge count.
        if (Postion < 0 || count < 0 || count > Length - Postion)
            throw new EndOfStreamException($"{count} bytes from {Postion} on, but there are {Length}");

        Postion += count;
        // The view is valid only until the list changes, as adding bytes may move its storage;
        // callers copy from it at once.
        return CollectionsMarshal.AsSpan(bytes).Slice(Postion - count, count);
    }

    // What lies past the end reads as zeros, and the cursor moves past it.
    private string ReadText(int length, Encoding encoding)
    {
        if (length <= 0)
            return "";

        // With 10 bytes, the cursor at 7 and a length of 5, held is 3: the text gets three bytes
        // and two zeros, and the cursor ends at 12.
        var held = Math.Clamp(Length - Postion, 0, length);
        if (length - held > MostMissing)
            throw new EndOfStreamException($"a text of {length} bytes from {Postion} on, but there are {Length}");

        var text = new byte[length];
        Take(held).CopyTo(text);
        // Take has already moved the cursor by held, so only the missing part is added.
        Postion += length - held;
        return encoding.GetString(text);
    }
}
