using System.Diagnostics;

namespace Engine;

/// <summary>A list whose items are written and changed in place, and which keeps its memory.</summary>
internal sealed class GrowingArray<T> where T : struct
{
    public T[] Items = [];
    public int Count;

    public ref T this[int index]
    {
        get
        {
            Debug.Assert(index < Count, "Behind the end stands what was there before");
            return ref Items[index];
        }
    }

    public Span<T> Span => Items.AsSpan(0, Count);

    /// <summary>A new last item, with whatever stood there before.</summary>
    public ref T Add()
    {
        Reserve(1);
        return ref Items[Count++];
    }

    /// <summary>So many new items at the end, with whatever stood there before.</summary>
    public Span<T> Add(int count)
    {
        Reserve(count);
        Count += count;
        return Items.AsSpan(Count - count, count);
    }

    /// <summary>After the list got shorter: what it held before is no longer kept alive by it.</summary>
    public void ForgetUpTo(int countBefore)
    {
        if (countBefore > Count)
            Array.Clear(Items, Count, countBefore - Count);
    }

    private void Reserve(int more)
    {
        if (Count + more > Items.Length)
            Array.Resize(ref Items, Math.Max(Count + more, Math.Max(8, Items.Length * 2)));
    }
}
