namespace Engine;

/// <summary>Asks the grid for paths, one at a time. Without a grid every search fails.</summary>
public sealed class PathSeeker : Component
{
    /// <summary>Called in a later path pass, for failures too. Claim the path to keep it.</summary>
    public Action<GridPath>? Done;

    /// <summary>Of the body that walks. One too wide for the grid's clearance keeps a cell farther off all obstacles.</summary>
    public float Radius;

    /// <summary>Whether a way may end at a point. If it can reach none that suits, it ends at the nearest free one.</summary>
    public Func<Vector3, bool>? SuitsAsEnd;

    public bool IsIdle => Current is null;

    /// <summary>The request under way.</summary>
    public GridPath? Current { get; private set; }

    /// <summary>Has its place in the line of those who wait.</summary>
    internal bool IsQueued { get; set; }

    /// <summary>Replaces a request under way, which is never answered.</summary>
    public void Find(Vector3 from, Vector3 to)
    {
        Cancel();
        Current = GridPath.Take(this, from, to);
        PathLoop.Queue(this);
    }

    public void Cancel()
    {
        Current?.Release(this);
        Current = null;
    }

    internal override void Left() => Cancel();

    internal void Answer(PathGrid? grid)
    {
        if (Current is not { } path)
            return;

        Current = null;
        path.Failed = grid is null || !grid.Search(path.From, path.To, path.Points, Radius, SuitsAsEnd);
        Guard.Call((Done, path), static answer => answer.Done?.Invoke(answer.path));
        path.Release(this);
    }
}
