namespace Meridel;

/// <summary>For those who build stages: searches one path between two points, and keeps it to be looked at.</summary>
public sealed class PathTester : Component
{
    public Vector3 startPos, endPos;
    public float traverseSize;

    private PathSeeker? seeker;

    /// <summary>The last that was found; a search that fails leaves it.</summary>
    public GridPath? path { get; private set; }

    public void SearchPath() => seeker?.Find(startPos, endPos);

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
