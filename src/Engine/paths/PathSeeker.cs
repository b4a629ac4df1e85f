namespace Engine;

/// <summary>Asks the grid for paths, one at a time. Without a grid every search fails.</summary>
public sealed class PathSeeker : Component
{
    /// <summary>Called in a later path pass, for failures too. Claim the path to keep it.</summary>
    public Action<GridPath>? Done;

    /// <summary>Of the body that walks. Its ways lead through no gap that it does not fit.</summary>
    public float Radius;

    private Func<Vector3, bool>? _suitsAsEnd;

    public bool IsIdle => Current is null;

    /// <summary>The request under way.</summary>
    public GridPath? Current { get; private set; }

    /// <summary>Has its place in the line of those who wait.</summary>
    internal bool IsQueued { get; set; }

    /// <summary>Replaces a request under way, which is never answered.</summary>
    /// <param name="suitsAsEnd">Whether the way may end at a point. If none that suits can be reached, it ends at the nearest free one.</param>
    public void Find(Vector3 from, Vector3 to, Func<Vector3, bool>? suitsAsEnd = null)
    {
        Cancel();
        _suitsAsEnd = suitsAsEnd;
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
        path.Failed = grid is null || !grid.Search(path.From, path.To, path.Points, Radius, _suitsAsEnd);
        Guard.Call((Done, path), static answer => answer.Done?.Invoke(answer.path));
        path.Release(this);
    }
}
