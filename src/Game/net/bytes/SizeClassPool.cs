using System.Collections.Concurrent;

namespace Meridel;

/// <summary>
/// Recycles objects that hold up to 128 bytes, by size in steps of 8, the longest unused first. Any thread may use it.
/// </summary>
internal sealed class SizeClassPool<T> where T : class
{
    public const int Step = 8, Largest = 128; // bytes
    public const int Sizes = Largest / Step;

    public SizeClassPool()
    {
        for (var i = 0; i < Lists.Length; i++)
            Lists[i] = new ConcurrentQueue<T>();
    }

    /// <summary>By size class.</summary>
    public ConcurrentQueue<T>[] Lists { get; } = new ConcurrentQueue<T>[Sizes];

    public static int RoundUp(int bytes) => (bytes + Step - 1) & -Step;

    public static int IndexOf(int bytes) => (bytes + Step - 1) / Step - 1;

    /// <summary>Null when there is no spare one of that size.</summary>
    public T? Take(int bytes) => Lists[IndexOf(bytes)].TryDequeue(out var spare) ? spare : null;

    /// <summary>Drops what is larger than the largest size.</summary>
    public void Return(T item, int bytes)
    {
        if (bytes <= Largest)
            Lists[IndexOf(Math.Max(bytes, 1))].Enqueue(item);
    }
}
