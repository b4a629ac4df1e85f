namespace Engine;

/// <summary>Commands on their way from one thread to one other. Neither waits.</summary>
internal sealed class CommandRing
{
    private const int Size = 1024; // a power of two, so that the counters may run over

    private readonly (Voice Voice, Levels Levels)[] _items = new (Voice, Levels)[Size];
    private uint _added, _taken; // each is written by one side only

    /// <summary>False when the ring is full.</summary>
    public bool TryAdd(Voice voice, in Levels levels)
    {
        var added = _added;
        if (added - Volatile.Read(ref _taken) == Size)
            return false;

        _items[added % Size] = (voice, levels);
        Volatile.Write(ref _added, added + 1);
        return true;
    }

    public bool TryTake(out Voice voice, out Levels levels)
    {
        var taken = _taken;
        if (taken == Volatile.Read(ref _added))
        {
            (voice, levels) = (null!, default);
            return false;
        }

        (voice, levels) = _items[taken % Size];
        Volatile.Write(ref _taken, taken + 1);
        return true;
    }
}
