/*
 * Appends values to the end of the byte list; the read cursor plays no part and stays where it is.
 * Numbers, spans and long texts go through Extend, which lengthens the list and hands out the new
 * bytes to be filled. Both forms of text put their length in UTF-8 bytes in front, one byte or
 * four, and must be read with the matching method.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Meridel;

public sealed partial class ByteBuffer
{
    public void WriteByte(byte value) => bytes.Add(value);
    public void WriteBoolean(bool value) => bytes.Add(value ? (byte)1 : (byte)0);
    public void WriteShort(short value) => Write(value);
    public void WriteUShort(ushort value) => Write(value);
    public void WriteInt(int value) => Write(value);
    public void WriteUInt(uint value) => Write(value);
    public void WriteInt64(long value) => Write(value);
    public void WriteUInt64(ulong value) => Write(value);
    public void WriteChar(char value) => Write(value);
    public void WriteFloat(float value) => Write(value);
    public void WriteDouble(double value) => Write(value);

    /// <summary>Its length has one byte, so a text of more than 255 loses its end.</summary>
    public void WriteString(string value)
    {
        // As a span, null would pass for an empty text.
        ArgumentNullException.ThrowIfNull(value);
        Span<byte> text = stackalloc byte[byte.MaxValue];

        if (!Encoding.UTF8.TryGetBytes(value, text, out var length))
        {
            // Stops before a character that does not fit whole.
            Encoding.UTF8.GetEncoder().Convert(value, text, flush: true, out _, out length, out _);
            // For example, 128 letters of two bytes need 256. Only 127 fit whole, so length
            // becomes 254 and the last byte of the span is left out.
            Repo.LogWarning($"WriteString: a text of {Encoding.UTF8.GetByteCount(value)} bytes is cut to {length}");
        }

        WriteByte((byte)length);
        Write(text[..length]);
    }

    public void WriteLongString(string value)
    {
        // Counted beforehand because the length goes in front, and Extend must add exactly as many
        // bytes as the text fills.
        var length = Encoding.UTF8.GetByteCount(value);
        WriteInt(length);
        Encoding.UTF8.GetBytes(value, Extend(length));
    }

    public void WriteBytes(byte[] value) => bytes.AddRange(value);
    /// <summary>
    /// Data can be longer than the content, since pooled arrays are rounded up: 4 bytes lie in an
    /// array of 8.
    /// </summary>
    public void WriteBytes(ByteUtility.ByteArray value) => Write(value.Data.AsSpan(0, value.Length));
    public void WriteBytes(byte[] value, int offset, int length) => Write(value.AsSpan(offset, length));
    public void WriteBytes(ByteBuffer value, int offset, int length) => Write(value.Span.Slice(offset, length));
    public void WriteByteBuffer(ByteBuffer value) => WriteBytes(value, 0, value.Length);

    internal void Write(ReadOnlySpan<byte> value) => value.CopyTo(Extend(value.Length));

    /// <summary>
    /// Copies the value's memory as it lies: on a little-endian machine the int 258 becomes 2, 1,
    /// 0, 0.
    /// </summary>
    internal void Write<T>(T value) where T : unmanaged => MemoryMarshal.Write(Extend(Unsafe.SizeOf<T>()), in value);

    // The new bytes at the end, to be filled.
    private Span<byte> Extend(int count)
    {
        var start = Length;
        // SetCount doesn't clear the new bytes, so the caller must fill them all. It may also move
        // the list to larger storage, which is why the span is taken only afterwards.
        CollectionsMarshal.SetCount(bytes, start + count);
        return Span[start..];
    }
}
