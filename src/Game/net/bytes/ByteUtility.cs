/*
 * Lends out byte arrays and turns single values into such arrays. Create takes a spare array of
 * the right size class from a shared pool or makes a new one, and Delete puts it back. Arrays
 * above the largest class are made to measure and dropped on return. ByteConverter gets its arrays
 * from Create too, so its callers also have to give them back.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Runtime.InteropServices;

namespace Meridel;

public static class ByteUtility
{
    /// <summary>
    /// A recycled array of bytes; the first <see cref="Length"/> count. Whoever gets one gives it back with
    /// <see cref="Delete"/>.
    /// </summary>
    public sealed class ByteArray : IEnumerable<byte>
    {
        // Spare arrays come in these sizes.
        public const int __ALIGN = SizeClassPool<ByteArray>.Step;
        public const int __MAX_BYTES = SizeClassPool<ByteArray>.Largest;
        public const int __NFREELISTS = SizeClassPool<ByteArray>.Sizes;

        private static readonly SizeClassPool<ByteArray> m_FreeList = new();

        private readonly byte[] m_Data;
        /// <summary>
        /// Only Create raises it above 0. An array made straight from a constructor has Length 0
        /// and enumerates as empty, whatever its capacity.
        /// </summary>
        private int m_Length;

        public ByteArray() : this(8) { }

        public ByteArray(int capacity) =>
            m_Data = capacity > 0 ? new byte[capacity] : throw new ArgumentException("Capacity of ByteArray must be greater than 0!");

        public static ConcurrentQueue<ByteArray>[] Pool => m_FreeList.Lists;

        public byte[] Data => m_Data;
        public int Length => m_Length;
        public int Capacity => m_Data.Length;

        /// <summary>
        /// The limit is the capacity, not Length: with 3 bytes of content in an array of 8, index 5
        /// can be read and set, but enumeration leaves it out.
        /// </summary>
        public byte this[int index]
        {
            get => m_Data[index];
            set => m_Data[index] = value;
        }

        /// <summary>
        /// Gives the whole storage, not a copy, so its length can exceed the content: 8 for an int
        /// of 4 bytes. After Delete it may belong to another user.
        /// </summary>
        public static implicit operator byte[](ByteArray array) => array.m_Data;

        public static int RoundUp(int bytes) => SizeClassPool<ByteArray>.RoundUp(bytes);

        /// <summary>
        /// 1 to 8 give 0, 9 to 16 give 1, and 128 gives 15, the last list. 0 would give -1, so it
        /// has to be raised to 1 first.
        /// </summary>
        public static int FreeListIndex(int bytes) => SizeClassPool<ByteArray>.IndexOf(bytes);

        /// <summary>All zeros.</summary>
        public static ByteArray Create(int length)
        {
            var capacity = Math.Max(length, 1);
            ByteArray array;
            if (capacity > __MAX_BYTES)
            {
                array = new ByteArray(capacity);
            }
            else if (m_FreeList.Take(capacity) is { } spare)
            {
                array = spare;
                // Release resets only the length, so a spare still holds its last user's bytes.
                // The whole capacity is cleared because Data shows all of it.
                array.Initialize();
            }
            else
            {
                // Rounded up so that it can later serve any request of its class: asked for 5
                // bytes, it gets 8 and returns to the list for 1 to 8.
                array = new ByteArray(RoundUp(capacity));
            }

            array.m_Length = length;
            return array;
        }

        /// <summary>Takes an array back, and the caller's reference with it.</summary>
        public static void Delete(ref ByteArray? byteArray)
        {
            if (byteArray is not { } array)
                return;

            // A second Delete through the same variable then does nothing. Other copies of the
            // reference stay as they are and must not be used or deleted any more.
            byteArray = null;
            array.Release();
            // The list is chosen by capacity, as Length is already 0 here.
            m_FreeList.Return(array, array.Capacity);
        }

        /// <summary>Watched to find leaks, without being kept alive.</summary>
        public static List<WeakReference<ByteArray>> m_BaWeakReference { get; } = [];

        public static void AddWeakReference(ByteArray? byteArray)
        {
            if (byteArray is not null)
                m_BaWeakReference.Add(new(byteArray));
        }

        /// <summary>Forgets the arrays that are gone.</summary>
        public static void UpdateWeakReference() => m_BaWeakReference.RemoveAll(static watched => !watched.TryGetTarget(out _));

        public void Initialize() => Array.Clear(m_Data);

        public void Release() => m_Length = 0;

        public IEnumerator<byte> GetEnumerator()
        {
            for (var i = 0; i < m_Length; i++)
                yield return m_Data[i];
        }

        IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

        /// <summary>As in [1,20,255].</summary>
        public override string ToString() => $"[{string.Join(',', this)}]";
    }

    /// <summary>Numbers as little-endian bytes.</summary>
    public static class ByteConverter
    {
        public static readonly bool IsLittleEndian = true, SwappedWordsInDouble = false;

        public static bool AmILittleEndian() => IsLittleEndian;
        public static bool DoubleWordsAreSwapped() => SwappedWordsInDouble;

        public static ByteArray GetBytes(bool value) => BytesOf(value);
        public static ByteArray GetBytes(char value) => BytesOf(value);
        public static ByteArray GetBytes(short value) => BytesOf(value);
        public static ByteArray GetBytes(ushort value) => BytesOf(value);
        public static ByteArray GetBytes(int value) => BytesOf(value);
        public static ByteArray GetBytes(uint value) => BytesOf(value);
        public static ByteArray GetBytes(long value) => BytesOf(value);
        public static ByteArray GetBytes(ulong value) => BytesOf(value);
        public static ByteArray GetBytes(float value) => BytesOf(value);
        public static ByteArray GetBytes(double value) => BytesOf(value);

        private static ByteArray BytesOf<T>(T value) where T : unmanaged
        {
            // A view of the parameter's own memory, which ends with this call, hence the copy. The
            // int 1 gives 1, 0, 0, 0 on a little-endian machine. No type above has more than 8
            // bytes, so the results all come from the smallest size class.
            var bytes = MemoryMarshal.AsBytes(new ReadOnlySpan<T>(in value));
            var array = ByteArray.Create(bytes.Length);
            bytes.CopyTo(array.Data);
            return array;
        }
    }
}
