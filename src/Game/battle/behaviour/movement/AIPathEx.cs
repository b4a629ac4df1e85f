namespace Meridel;

/// <summary>
/// Asks for a path and walks its node along it. The node always goes where it faces, and turns bit by bit towards a
/// point a little ahead on the path; the more it has to turn, and the nearer the end, the slower it goes.
/// All that happens on the way is reported through the virtual methods. Times are those of the battle.
/// </summary>
public partial class AIPathEx : Component, IFixedStep
{
    // A path that arrives so soon after a waypoint was passed is joined from there.
    private const float RecentWaypoint = 0.3f; // seconds

    public bool canMove = true;

    /// <summary>Metres per second.</summary>
    public float speed = 3;

    /// <summary>A new path is joined where the node is by then, not at its first waypoint.</summary>
    public bool closestOnPathCheck = true;

    protected PathSeeker? seeker;

    /// <summary>Keeps it apart from others.</summary>
    protected Walker? rvoController;

    /// <summary>The path that it follows, and has claimed.</summary>
    protected GridPath? path;
    protected Vector3 destination;

    /// <summary>Whether the way there may end at a point; null = anywhere near.</summary>
    protected Func<Vector3, bool>? suitsAsEnd;
    protected bool targetReached = true;
    protected bool startHasRun;

    // How wide it is, and how wide for the present search. The grid takes no notice of either.
    protected float diameter;
    protected float tempDiameter;

    private bool canSearchPath; // a search is asked for, and not yet begun
    private bool targetStopedSearchPath;
    private bool startMovedOnNewPath;
    private Action<GridPath>? _onPathComplete;

    public bool TargetReached => targetReached;

    /// <summary>A search has been asked for, and its answer has not come.</summary>
    protected bool IsSearching => canSearchPath || seeker is { IsIdle: false };

    /// <summary>The search begins later in this step, or when the one before has ended. Till then the old path holds.</summary>
    public void SearchPath(Vector3 targetPosition, bool useTraverseSize)
    {
        targetStopedSearchPath = false;
        destination = targetPosition;
        suitsAsEnd = null;
        canSearchPath = true;
        tempDiameter = useTraverseSize ? diameter : 0;
    }

    /// <summary>Also calls off a search.</summary>
    public void Stop()
    {
        StopMoving();
        ReleasePath();
        canSearchPath = false;
        targetStopedSearchPath = true;
        OnStopped();
    }

    public virtual float OnGetTraverseSize()
    {
        if (rvoController is { } walker)
            return 2 * walker.Radius;

        var width = Node.Get<Volume>() switch
        {
            BoxVolume box when Node.Get<Body>() is not null => MathF.Max(box.Size.X, box.Size.Z),
            CapsuleVolume capsule => 2 * capsule.Radius,
            _ => 0,
        };
        return width * GroundScale;
    }

    public virtual void OnStartSearchPath() { }

    public virtual void OnSearchPathFailed(Vector3 start, Vector3 end) { }

    public virtual void OnStartMove() { }

    /// <summary>True begins the count anew; else it is called in every further step that the node is stuck.</summary>
    public virtual bool OnMovingStucked() => false;

    /// <summary>Once for a path, which is followed further on.</summary>
    public virtual void OnPathBecomeInvalid() { }

    public virtual void OnStopped() { }

    /// <param name="hasMoved">False when it stood at the end already as the path came.</param>
    public virtual void OnTargetReached(bool hasMoved) => Stop();

    public virtual void OnPathComplete(GridPath p)
    {
        if (targetStopedSearchPath)
            return;

        if (p.Failed)
        {
            OnSearchPathFailed(p.From, p.To);
            return;
        }

        path?.Release(this);
        p.Claim(this);
        path = p;
        currentWaypointIndex = 0;
        pathValidCheckWaypointIndex = 0;
        pathValidRuntime = true;
        startMovedOnNewPath = false;
        targetReached = false;
        stuckedTime = 0; // it may have to turn first, and gets nowhere meanwhile
        if (closestOnPathCheck)
            PassWaypointsBehind(p);

        if (targetReached)
            return;

        OnStartMove();
        startMovedOnNewPath = true;
    }

    public virtual Vector3 GetFeetPosition() => Node.Position;

    void IFixedStep.FixedStep()
    {
        if (!canSearchPath || seeker is not { IsIdle: true })
            return;

        canSearchPath = false;
        OnStartSearchPath();
        seeker.Find(GetFeetPosition(), destination, suitsAsEnd);
    }

    protected float GroundScale => MathF.Max(Node.WorldScale.X, Node.WorldScale.Z);

    protected override void OnCreated()
    {
        seeker = Node.Get<PathSeeker>();
        rvoController = FindWalker();
    }

    protected virtual Walker? FindWalker()
    {
        const float UsualWidth = 1; // metres

        if (Node.Get<Walker>() is { } own)
            return own;

        var width = OnGetTraverseSize();
        var walker = Node.Add<Walker>();
        walker.Radius = (width > 0 ? width : UsualWidth) / 2;
        return walker;
    }

    protected override void OnStarted()
    {
        startHasRun = true;
        OnEnabled();
        diameter = OnGetTraverseSize();
    }

    protected override void OnEnabled()
    {
        lastFoundWaypointPosition = GetFeetPosition();
        previousPosition = Node.Position;
        stuckedTime = 0;
        stuckedError = Vector3.Abs(stuckedError);
        if (startHasRun)
            seeker?.Done += _onPathComplete ??= OnPathComplete;
    }

    protected override void OnDisabled()
    {
        Stop();
        seeker?.Done -= _onPathComplete;
    }

    protected override void OnDestroyed()
    {
        ReleasePath();
        seeker?.Done = null;
        seeker = null;
    }

    /// <summary>Calls off the search under way, and lets go of the path.</summary>
    protected void ReleasePath()
    {
        seeker?.Cancel();
        path?.Release(this);
        path = null;
    }

    /// <summary>The node has gone on while the path was searched: this goes the same way, a metre at a time.</summary>
    private void PassWaypointsBehind(GridPath found)
    {
        var point = TsTime.time - lastFoundWaypointTime < RecentWaypoint ? lastFoundWaypointPosition : found.From;
        var feet = GetFeetPosition();

        // The server may have put it anywhere meanwhile.
        var strides = MathF.Min(MathF.Floor(Vector3.Distance(point, feet) / pickNextWaypointDist), found.Points.Count);
        var stride = Mathfx.NodicalPos(point, feet, 1) - point;
        for (var i = 0; i <= strides && path is not null; i++)
        {
            CalculateVelocity(point);
            point += stride;
        }
    }
}
