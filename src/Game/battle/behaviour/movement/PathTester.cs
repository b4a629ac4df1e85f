namespace Meridel;

/// <summary>For those who build stages: searches one path between two points, and keeps it to be looked at.</summary>
public sealed class PathTester : Component, IEveryFrame
{
    public Vector3 startPos, endPos;
    public float traverseSize;

    private static readonly Color StartColor = new(1, 0.92f, 0.016f, 0.7f), EndColor = new(0, 0, 0.8f, 0.7f);

    private PathSeeker? seeker;

    /// <summary>The last that was found; a search that fails leaves it.</summary>
    public GridPath? path { get; private set; }

    public void SearchPath() => seeker?.Find(startPos, endPos);

    void IEveryFrame.EveryFrame()
    {
        const float Radius = 1.5f;
        DebugShapes.Ball(startPos, Radius, StartColor);
        DebugShapes.Ball(endPos, Radius, EndColor);
    }

    protected override void OnCreated()
    {
        seeker = Node.Get<PathSeeker>() ?? Node.Add<PathSeeker>();
        seeker.Done += OnPathComplete;
    }

    protected override void OnDestroyed()
    {
        seeker?.Done -= OnPathComplete;
        path?.Release(this);
        path = null;
    }

    private void OnPathComplete(GridPath found)
    {
        if (found.Failed)
            return;

        path?.Release(this);
        found.Claim(this);
        path = found;
    }
}
