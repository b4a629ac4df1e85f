namespace Meridel;

/// <summary>Counts its own instances, for scripts.</summary>
[NoOverrides] // the finaliser runs on another thread, where no script may
public sealed class SAutoCheckAddState
{
    private static int _count;

    public SAutoCheckAddState() => Interlocked.Increment(ref _count);

    ~SAutoCheckAddState() => Interlocked.Decrement(ref _count);

    public static int AddStateNum => Volatile.Read(ref _count);
}
