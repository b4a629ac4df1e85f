using System.Runtime.InteropServices;

namespace Meridel;

public sealed partial class ByteBuffer
{
    // Spare buffers come in these sizes.
    public const int __ALIGN = SizeClassPool<ByteBuffer>.Step;
    public const int __MAX_BYTES = SizeClassPool<ByteBuffer>.Largest;
    public const int __NFREELISTS = SizeClassPool<ByteBuffer>.Sizes;

    private const int MostKept = 1024; // bytes of storage that a spare buffer may hold

    private static readonly SizeClassPool<ByteBuffer> m_FreeList = new();

    public static int RoundUp(int bytes) => SizeClassPool<ByteBuffer>.RoundUp(bytes);

    public static int FreeListIndex(int bytes) => SizeClassPool<ByteBuffer>.IndexOf(bytes);

    public static ByteBuffer CreateByteBuffer(int capacity)
    {
        capacity = Math.Max(capacity, 1);
        if (capacity > __MAX_BYTES)
            return new ByteBuffer(capacity);

        if (m_FreeList.Take(capacity) is not { } spare)
            return new ByteBuffer(RoundUp(capacity));

        spare.Initialize();
        return spare;
    }

    /// <summary>A copy of all bytes, wherever the cursor stands; empty for null.</summary>
    public static ByteBuffer CreateByteBuffer(ByteBuffer? dataBuffer) => CopyOf(dataBuffer is null ? [] : dataBuffer.Span);

    public static ByteBuffer CreateByteBuffer(byte[]? bytes) => CopyOf(bytes);

    public static ByteBuffer CreateByteBuffer(List<byte>? bytes) => CopyOf(CollectionsMarshal.AsSpan(bytes));

    public static ByteBuffer CreateByteBuffer(byte[] dataBuffer, int dataOffset, int dataSize)
    {
        if (dataBuffer is null)
            throw new ArgumentNullException(nameof(dataBuffer), "ByteBuffer need not null data buffer!");
        if (dataOffset < 0 || dataOffset >= dataBuffer.Length)
            throw new ArgumentOutOfRangeException(nameof(dataOffset), "ByteBuffer need proper data offset!");
        if (dataBuffer.Length < dataSize)
            throw new ArgumentOutOfRangeException(nameof(dataSize), "ByteBuffer need proper data buffer and data size!");

        var part = dataBuffer.AsSpan(dataOffset, dataSize);
        var buffer = CreateByteBuffer(dataBuffer.Length);
        buffer.Write(part);
        return buffer;
    }

    public static ByteBuffer CreateSmallByteBuffer() => CreateByteBuffer(1);

    /// <summary>For content of any length; never recycled.</summary>
    public static ByteBuffer CreateBigByteBuffer() => CreateByteBuffer(__MAX_BYTES + 1);

    /// <summary>Takes a buffer back. The caller must not use it any more.</summary>
    public static void DeleteByteBuffer(ByteBuffer? byteBuffer)
    {
        if (byteBuffer is null)
            return;

        // Taken back twice, it would go to two users at once.
        if (byteBuffer.released)
        {
            byteBuffer.CheckReleased();
            return;
        }

        byteBuffer.Release();
        if (byteBuffer.bytes.Capacity > MostKept)
            byteBuffer.bytes.Capacity = 0;

        m_FreeList.Return(byteBuffer, byteBuffer.Capacity);
    }

    /// <summary>Watched to find leaks, without being kept alive.</summary>
    public static List<WeakReference<ByteBuffer>> m_BbWeakReference { get; } = [];

    public static void AddWeakReference(ByteBuffer? byteBuffer)
    {
        if (byteBuffer is not null)
            m_BbWeakReference.Add(new(byteBuffer));
    }

    /// <summary>Forgets the buffers that are gone.</summary>
    public static void UpdateWeakReference() => m_BbWeakReference.RemoveAll(static watched => !watched.TryGetTarget(out _));

    private static ByteBuffer CopyOf(ReadOnlySpan<byte> content)
    {
        var buffer = CreateByteBuffer(content.Length);
        buffer.Write(content);
        return buffer;
    }
}
