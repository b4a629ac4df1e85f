using System.Runtime.InteropServices;

namespace Meridel;

/// <summary>
/// The bytes of messages and records, little-endian. Writes go to the end, reads begin at the cursor. One thread at a
/// time may use a buffer; whoever got it from a factory gives it back with <see cref="DeleteByteBuffer"/>.
/// </summary>
public sealed partial class ByteBuffer
{
    private readonly List<byte> bytes;
    private readonly int usedCapacity;
    private bool released;

    public ByteBuffer() : this(8) { }

    public ByteBuffer(int capacity)
    {
        bytes = new List<byte>(capacity);
        usedCapacity = capacity;
    }

    public ByteBuffer(byte[] buffer) : this(buffer.Length) => bytes.AddRange(buffer);

    /// <summary>What the buffer was made for; it may have grown since.</summary>
    public int Capacity => usedCapacity;

    /// <summary>It lies in the pool.</summary>
    public bool Released => released;

    /// <summary>The content itself, for reading and for changing.</summary>
    public List<byte> Data => bytes;

    public int Length => bytes.Count;

    /// <summary>The read cursor; any value is taken.</summary>
    public int Postion { get; set; }

    public bool IsHaveData => Postion < Length;

    /// <summary>A copy of all bytes.</summary>
    public byte[] ToArray => [.. bytes];

    /// <summary>A copy of all bytes.</summary>
    public byte[] Buffer => ToArray;

    /// <summary>The content in place. Holds until the next write.</summary>
    internal Span<byte> Span => CollectionsMarshal.AsSpan(bytes);

    public void Initialize() => released = false;

    public void Release()
    {
        clear();
        released = true;
    }

    public void clear()
    {
        Postion = 0;
        IsShort = false;
        bytes.Clear();
    }

    /// <summary>Moves the cursor to a byte that exists, else leaves it.</summary>
    public void Offset(int offset)
    {
        if (offset >= 0 && offset < Length)
            Postion = offset;
    }

    public void CopyBuffer(byte[]? array, int size)
    {
        if (array is not null)
            CopyTo(0, array, 0, size);
    }

    public void CopyTo(int index, byte[] array, int arrayIndex, int count) => bytes.CopyTo(index, array, arrayIndex, count);

    /// <summary>Warns about a buffer that somebody uses after giving it back.</summary>
    public void CheckReleased()
    {
        if (released && Repo.IsLog)
            Repo.LogWarning("ByteBuffer is already released, should not be used any more!");
    }

    /// <summary>Does nothing: a buffer grows by itself.</summary>
    public void CheckIncreaseCapacity() { }
}
