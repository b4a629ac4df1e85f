using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using ByteArray = Meridel.ByteUtility.ByteArray;

namespace Meridel;

// A read past the end gives a warning and a fixed value, and leaves the cursor: a message that is too short must not
// stop the game.
public sealed partial class ByteBuffer
{
    // A wrong length from outside; no memory is spent on it.
    private const int MostMissing = ushort.MaxValue;

    /// <summary>A read went past the end: the message is not what it should be.</summary>
    internal bool IsShort { get; private set; }

    public byte ReadByte() => ReadOne();
    public bool ReadBoolean() => ReadOne() != 0;
    public short ReadShort() => Read<short>();
    public ushort ReadUShort() => Read<ushort>();
    public int ReadInt() => Read<int>();
    public uint ReadUInt() => Read<uint>();
    public long ReadInt64() => Read<long>();
    public char ReadChar() => Read(missing: ' ');
    public float ReadFloat() => Read<float>();
    public double ReadDouble() => Read<double>();

    public string ReadString() => ReadText(ReadByte());
    public string ReadLongString() => ReadText(ReadInt());
    public string ReadString(int length) => ReadText(length);

    /// <summary>Everything from the cursor on.</summary>
    public ByteArray ReadBytes() => ReadArray(Math.Max(0, Length - Postion));

    /// <summary>Zeros when there are fewer.</summary>
    public ByteArray ReadBytes(int length) => ReadArray(length);

    public ByteArray ReadBytesToByteArray() => ReadBytes();
    public ByteArray ReadBytesToByteArray(int length) => ReadArray(length);

    /// <summary>Appends the next bytes to another buffer. All of them or, with the answer 0, none.</summary>
    public int ReadBuffer(ByteBuffer data, int nLength)
    {
        if (nLength <= 0 || !Has(nLength))
            return 0;

        data.WriteBytes(this, Postion, nLength);
        Postion += nLength;
        return nLength;
    }

    /// <summary>So many items follow, or none when there are too few bytes for them.</summary>
    internal int CheckCount(int count, int size)
    {
        if (Has(count * size))
            return count;

        IsShort = true;
        return 0;
    }

    private bool Has(int count) => Postion >= 0 && count >= 0 && count <= Length - Postion;

    private ReadOnlySpan<byte> Take(int count)
    {
        Postion += count;
        return Span.Slice(Postion - count, count);
    }

    private byte ReadOne([CallerMemberName] string reader = "")
    {
        if (Has(1))
            return bytes[Postion++];

        IsShort = true;
        Repo.LogWarning($"{reader}[{Postion}] >= bytes.Count({Length})");
        return 0;
    }

    private T Read<T>(T missing = default, [CallerMemberName] string reader = "") where T : unmanaged
    {
        var size = Unsafe.SizeOf<T>();
        if (Has(size))
            return MemoryMarshal.Read<T>(Take(size));

        WarnOfEnd(reader, size);
        return missing;
    }

    private string ReadText(int length, [CallerMemberName] string reader = "")
    {
        IsShort |= length < 0;
        if (length <= 0)
            return "";

        if (Has(length))
            return Encoding.UTF8.GetString(Take(length));

        WarnOfEnd(reader, length);
        return "";
    }

    private ByteArray ReadArray(int length, [CallerMemberName] string reader = "")
    {
        if (!Has(length))
        {
            WarnOfEnd(reader, length);
            var missing = (long)length - Math.Max(0, Length - Postion);
            return ByteArray.Create(missing > MostMissing ? 0 : Math.Max(length, 0));
        }

        var array = ByteArray.Create(length);
        Take(length).CopyTo(array.Data);
        return array;
    }

    private void WarnOfEnd(string reader, int size)
    {
        IsShort = true;
        Repo.LogWarning($"{reader}[{Postion}+{size}] > bytes.Count({Length})");
    }
}
