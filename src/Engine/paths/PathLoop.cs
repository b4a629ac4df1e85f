namespace Engine;

/// <summary>What the world calls of this folder in each step.</summary>
internal static class PathLoop
{
    private const int MostSearches = 32; // in one pass

    private static readonly Queue<PathSeeker> Waiting = new();

    public static void Queue(PathSeeker seeker)
    {
        if (seeker.IsQueued)
            return;

        seeker.IsQueued = true;
        Waiting.Enqueue(seeker);
    }

    /// <summary>Updates come first, so a unit may free its own cells and ask at once.</summary>
    public static void Pass()
    {
        PathGrid.Active?.ApplyUpdates();

        // Who asks again on getting his answer waits for the next pass.
        for (var left = Math.Min(Waiting.Count, MostSearches); left > 0; left--)
        {
            var seeker = Waiting.Dequeue();
            seeker.IsQueued = false;
            seeker.Answer(PathGrid.Active);
        }
    }

    public static void Reset()
    {
        Waiting.Clear();
        PathGrid.Reset();
    }
}
