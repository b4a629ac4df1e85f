namespace Meridel;

/// <summary>
/// Walks a unit over the battlefield, and makes it an obstacle while it stands.
/// A unit avoids others twice over: its path leads round the cells that standing units block, and its walker
/// keeps each single step clear of everybody near. Buildings only stand.
/// The animation states give it destinations and hear through the callbacks how it fares.
/// </summary>
public partial class PathfindingAgent : AIPathEx
{
    public delegate void OnSearchPathDelegate();

    /// <summary>Priorities of the walker: who walks gives way to who stands.</summary>
    public const int NAVMESH_AGENT_AP_STOP = 0, NAVMESH_AGENT_AP_NORMAL = 50;

    // Metres.
    private const float AtCorner = 0.4f;
    private const float KneeHeight = 0.35f;
    private const float Touching = 0.25f;

    /// <summary>A path has come, and the unit sets out.</summary>
    public OnSearchPathDelegate? m_cSearchPathComplete;
    public OnSearchPathDelegate? m_cSearchPathFailed;

    /// <summary>Again and again, while it stays stuck.</summary>
    public OnSearchPathDelegate? m_cMoveStucked;
    public OnSearchPathDelegate? m_cMoveReached;
    public OnSearchPathDelegate? m_cMoveReachedWhenPathTooShort;
    public OnSearchPathDelegate? m_cPathBecomeInvalid;

    /// <summary>Also just before an end is reported.</summary>
    public OnSearchPathDelegate? m_cStopMoving;

    /// <summary>The grid has changed, and the unit is not standing.</summary>
    public OnSearchPathDelegate? m_cAstarGraphsUpdated;

    private Agent? m_cAgent;
    private Walker? m_cNavMeshAgent; // of an army unit
    private WalkObstacle? m_cNavMeshObstacle; // of any other, on its hidden node
    private bool m_bCombatStart;
    private bool _wasHindered; // in its last step
    private Func<Vector3, bool>? _reachesTarget;

    /// <summary>It walks.</summary>
    public bool ArmyAgent { get; set; } = true;

    /// <summary>An army unit that is an obstacle until it first walks.</summary>
    public bool EnabledObstacleAtStart { get; set; }

    public bool PathPending => IsSearching;
    public bool PathEmpty => path is not { Points.Count: > 0 };
    public Vector3 Velocity => m_vVelocity;

    public void Initialize(Agent? cAgent)
    {
        if (cAgent is null)
        {
            Repo.LogError("You must initialize PathfindingAgent with Agent!");
            return;
        }

        m_cAgent = cAgent;
        ArmyAgent = cAgent is AgentMonster;
        EnabledObstacleAtStart = cAgent.EnableNavMeshObstacleAtStart();
        m_bCombatStart = true;
        if (TableTool.GetNpcData(cAgent.ExcelId) is not { } row)
            return;

        m_cDynamicObstacle ??= MakeGridObstacle(cAgent);
        if (ArmyAgent)
            AddWalker(cAgent);
        else
            AddWalkObstacle(cAgent, m_cDynamicObstacle);

        canMove = ArmyAgent;
        turningSpeed = cAgent.AttributeBasic.MaxRotationSpeed / 180;
        pickNextWaypointDist = 1;
        endReachedDistance = 0.1f;
    }

    public void SetDestination(Vector3 vTarget)
    {
        if (ArmyAgent && m_bCombatStart)
            SearchPath(vTarget, useTraverseSize: true);
    }

    /// <summary>
    /// The way ends where its blow reaches the target. The free ground nearest to the point itself may lie behind friends who
    /// leave no room, and on another side of a wall from each place: the unit would run to and fro.
    /// </summary>
    internal void SetDestinationToStrike(Vector3 point)
    {
        SetDestination(point);
        suitsAsEnd = _reachesTarget;
    }

    /// <summary>One step at that velocity, round whoever is in the way.</summary>
    public void Move(Vector3 vVelocity) => MoveBy(vVelocity * TsTime.deltaTime);

    /// <summary>Through whatever is in the way.</summary>
    public void MoveDistance(Vector3 vOffset)
    {
        Node.Move(vOffset);
        TakeObstacleAlong();
    }

    /// <summary>Nothing moves it afterwards.</summary>
    public void OnCombatEnd()
    {
        m_bCombatStart = false;
        Stop();
    }

    /// <summary>The nearest free ground; the position itself where there is no grid.</summary>
    public Vector3 GetNearestPoint(Vector3 vPosition) => PathGrid.Active?.NearestFree(vPosition, float.PositiveInfinity) ?? vPosition;

    /// <summary>The nearest place that is neither beside the ground nor in a tree, whoever else stands there.</summary>
    internal static Vector3 OnGround(Vector3 place) =>
        PathGrid.Active?.NearestThatBears(new Vector2(place.X, place.Z)) is { } ground ? new Vector3(ground.X, place.Y, ground.Y) : place;

    /// <summary>Whether the grid blocks the straight way.</summary>
    public bool Linecast(Vector3 vStart, Vector3 vEnd) => PathGrid.Active?.IsBlocked(vStart, vEnd) == true;

    public override void FrameMove()
    {
        if (!m_bCombatStart || TsTime.IsPause)
            return;

        // Who follows a path is kept apart from the others by his walker.
        var push = m_cAgent!.CalculateExtrude();
        if (canMove && IsFollowing)
            FollowPath();
        else
            MoveDistance(canMove ? KeepOnGround(push) : Vector3.Zero);
    }

    public override float OnGetTraverseSize() =>
        m_cNavMeshAgent is { } walker ? 2 * walker.Radius * GroundScale : base.OnGetTraverseSize();

    /// <summary>So it never blocks its own path.</summary>
    public override void OnStartSearchPath() => EnableObstacle(false);

    public override void OnSearchPathFailed(Vector3 start, Vector3 end) => m_cSearchPathFailed?.Invoke();

    public override void OnStartMove()
    {
        EnableObstacle(false);
        m_cSearchPathComplete?.Invoke();
    }

    public override bool OnMovingStucked()
    {
        m_cMoveStucked?.Invoke();
        return true;
    }

    public override void OnPathBecomeInvalid() => m_cPathBecomeInvalid?.Invoke();

    public override void OnStopped() => m_cStopMoving?.Invoke();

    public override void OnTargetReached(bool hasMoved)
    {
        base.OnTargetReached(hasMoved);
        (hasMoved ? m_cMoveReached : m_cMoveReachedWhenPathTooShort)?.Invoke();
    }

    /// <summary>The unit has been put in its place for a life, which may be after it was enabled.</summary>
    internal void BeginLife()
    {
        Enabled = true;
        speed = m_cAgent?.AttributeBasic.MaxRunSpeed ?? speed;
        m_bCombatStart = m_cAgent is not null;
        if (IsObstacleEnable())
            PlaceObstacle();
    }

    protected void OnAstarGraphsUpdated(PathGrid? grid)
    {
        if (grid is null || !IsRunning || m_cDynamicObstacle is not { Active: false })
            return;

        m_cAstarGraphsUpdated?.Invoke();

        // Else it would slide to and fro before whoever has stopped there, and never count as stuck.
        if (IsFollowing && pathValidRuntime && IsPathBlocked(grid, path!.Points))
            InvalidatePath();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        PathGrid.Updated += OnAstarGraphsUpdated;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (!startHasRun)
            return;

        SwitchAvoidance(true);
        if (!ArmyAgent || EnabledObstacleAtStart)
            EnableObstacle(true);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Reset();
        SwitchAvoidance(false);
    }

    protected override void OnDestroyed()
    {
        PathGrid.Updated -= OnAstarGraphsUpdated;
        m_cDynamicObstacle?.Destroy();
        m_cDynamicObstacle = null;
        m_cSearchPathComplete = m_cSearchPathFailed = m_cMoveStucked = m_cMoveReached = null;
        m_cMoveReachedWhenPathTooShort = m_cPathBecomeInvalid = m_cStopMoving = m_cAstarGraphsUpdated = null;
        m_bCombatStart = false;
        base.OnDestroyed();
    }

    /// <summary>An army unit has a walker of its own, and no other unit walks.</summary>
    protected override Walker? FindWalker() => null;

    protected override void MoveBy(Vector3 offset)
    {
        var goal = Node.Position + offset;
        if (m_cNavMeshAgent is { IsRunning: true } walker)
            walker.Move(offset);
        else
            base.MoveBy(offset);

        _wasHindered = XZSqrMagnitude(goal, Node.Position) > 1e-8f;
    }

    /// <summary>It cuts no corner that it cannot see past: that would lead it against the wall, not round it.</summary>
    protected override bool HasPassed(Vector3 position, Vector3 waypoint, Vector3 next) =>
        base.HasPassed(position, waypoint, next)
        && (XZSqrMagnitude(position, waypoint) < AtCorner * AtCorner || !Linecast(position, next));

    protected override bool CheckPathValidation(Vector3 currentPosition, Vector3 currentWaypoint, Vector3 nextWaypoint)
    {
        var feet = GetFeetPosition();
        var obstacles = m_cAgent!.LayerMaskObstacle;
        var sight = pickNextWaypointDist + (m_cNavMeshAgent?.Radius ?? 0);
        var room = m_cNavMeshAgent?.Radius + 0.1f ?? pickNextWaypointDist;
        return !Space.CastRay(new Ray(feet, Node.Forward), out _, sight, obstacles) && !Space.TouchesSphere(feet, room, obstacles);
    }

    protected override bool CheckCollideWithOthers()
    {
        // A walker that went as it was asked to has nobody that near before it, which spares most units the ray.
        if (m_cNavMeshAgent is { IsRunning: true } && !_wasHindered)
            return false;

        // Along the ground the ray would pass under all round bodies, and walkers never quite touch.
        var knee = GetFeetPosition() + KneeHeight * Vector3.UnitY;
        var reach = m_cNavMeshAgent is { Radius: > 0 } walker ? walker.Radius + Touching : 0.01f;
        return Space.CastRay(new Ray(knee, Node.Forward), out _, reach, m_cAgent!.LayerMaskPlayerMonster);
    }

    /// <summary>A crowd presses nobody off the board or into a tree, but somebody thrown may be passing over one.</summary>
    private Vector3 KeepOnGround(Vector3 push)
    {
        if (push == Vector3.Zero)
            return push;

        var from = Node.Position;
        var isOnGround = PathGrid.Active?.Bears(new Vector2(from.X, from.Z)) == true;
        return isOnGround ? OnGround(from + push) - from : push;
    }

    private bool IsPathBlocked(PathGrid grid, List<Vector3> waypoints)
    {
        var from = GetFeetPosition();
        for (var i = Math.Max(currentWaypointIndex, 1); i < waypoints.Count; i++)
        {
            if (grid.IsBlocked(from, waypoints[i]))
                return true;

            from = waypoints[i];
        }

        return false;
    }

    private void AddWalker(Agent unit)
    {
        seeker = Node.Get<PathSeeker>() ?? Node.Add<PathSeeker>();
        seeker.Radius = unit.Radius;
        _reachesTarget ??= unit.AttackManager.ReachesTargetFrom;
        m_cNavMeshAgent = Node.Get<Walker>() ?? Node.Add<Walker>();
        m_cNavMeshAgent.Radius = unit.Radius;
        m_cNavMeshAgent.Height = unit.Height;
        m_cNavMeshAgent.Priority = NAVMESH_AGENT_AP_NORMAL;
    }

    /// <summary>The hidden node stands as its cells do, while the unit turns to aim.</summary>
    private void AddWalkObstacle(Agent unit, Node hidden)
    {
        m_cNavMeshObstacle = hidden.Get<WalkObstacle>() ?? hidden.Add<WalkObstacle>();
        m_cNavMeshObstacle.Shape = unit.Shape;
        m_cNavMeshObstacle.Center = unit.Center;
        m_cNavMeshObstacle.Size = unit.Size;
        m_cNavMeshObstacle.Radius = unit.Radius;
        m_cNavMeshObstacle.Height = unit.Height;
    }

    private void SwitchAvoidance(bool on)
    {
        m_cNavMeshAgent?.Priority = NAVMESH_AGENT_AP_NORMAL;
        m_cNavMeshAgent?.Enabled = on;
    }
}
