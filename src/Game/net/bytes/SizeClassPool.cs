namespace Meridel;

/// <summary>
/// Recycles objects that hold up to 128 bytes, by size in steps of 8, the longest unused first. Any thread may use it.
/// </summary>
internal sealed class SizeClassPool<T> where T : class
{
    public const int Largest = 128; // bytes
    private const int Step = 8;

    private readonly Lock _gate = new();

    /// <summary>By size class; a list appears with its first object.</summary>
    public Queue<T>?[] Lists { get; } = new Queue<T>?[Largest / Step];

    public static int RoundUp(int bytes) => (bytes + Step - 1) & -Step;

    public static int IndexOf(int bytes) => (bytes + Step - 1) / Step - 1;

    /// <summary>Null when there is no spare one of that size.</summary>
    public T? Take(int bytes)
    {
        lock (_gate)
            return Lists[IndexOf(bytes)]?.TryDequeue(out var spare) == true ? spare : null;
    }

    /// <summary>Drops what is larger than the largest size.</summary>
    public void Return(T item, int bytes)
    {
        if (bytes > Largest)
            return;

        lock (_gate)
            (Lists[IndexOf(Math.Max(bytes, 1))] ??= new()).Enqueue(item);
    }
}
