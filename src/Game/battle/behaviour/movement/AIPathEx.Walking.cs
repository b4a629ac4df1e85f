namespace Meridel;

// One step along the path, and the watch over it: is the node stuck, is the way still free?
public partial class AIPathEx
{
    /// <summary>Share of the remaining angle that it turns in a second.</summary>
    public float turningSpeed = 5;

    /// <summary>Share of its speed that is left when it faces away.</summary>
    public float minMoveScale = 0.05f;

    // Metres: it slows down within the first, has passed a waypoint within the second, and has arrived within the third.
    public float slowdownDistance = 0.6f;
    public float pickNextWaypointDist = 2;
    public float endReachedDistance = 0.2f;

    /// <summary>Metres ahead on the path that it heads for.</summary>
    public float forwardLook = 1;

    /// <summary>Seconds without progress after which it is stuck, at the standard speed. Slower ones get longer.</summary>
    public float minStuckedTime = 1;
    public float standardSpeedStucked = 3;

    /// <summary>Less than this along x and z is no progress.</summary>
    public Vector3 stuckedError = new(0.001f);

    // The point that it heads for, and the way there along the ground.
    protected Vector3 targetPoint;
    protected Vector3 targetDirection;

    /// <summary>The one that it approaches.</summary>
    protected int currentWaypointIndex;

    /// <summary>Of its last step.</summary>
    protected Vector3 m_vVelocity;

    /// <summary>Nobody has heard yet that the way is blocked.</summary>
    protected bool pathValidRuntime = true;

    private Vector3 lastFoundWaypointPosition;
    private float lastFoundWaypointTime = -9999;
    private Vector3 previousPosition;
    private float stuckedTime;
    private int pathValidCheckWaypointIndex;

    protected bool IsFollowing => path is { Points.Count: > 0 } && !targetReached;

    /// <summary>Its owner calls this in each step of the battle.</summary>
    public virtual void FrameMove()
    {
        if (canMove && IsFollowing && !TsTime.IsPause)
            FollowPath();
    }

    protected static float XZSqrMagnitude(Vector3 a, Vector3 b) => (b.X - a.X) * (b.X - a.X) + (b.Z - a.Z) * (b.Z - a.Z);

    protected void FollowPath()
    {
        var velocity = CalculateVelocity(GetFeetPosition());
        if (path is null)
            return; // it has arrived

        m_vVelocity = velocity;
        RotateTowards(targetDirection);
        MoveBy(velocity * TsTime.deltaTime);

        var position = Node.Position;
        CheckProgress(velocity, position);
        previousPosition = position;
    }

    protected virtual void MoveBy(Vector3 offset)
    {
        if (rvoController is { IsRunning: true } walker)
            walker.Move(offset);
        else
            Node.Move(offset);
    }

    protected void StopMoving() => m_vVelocity = Vector3.Zero;

    /// <summary>Passes the waypoints that are near, and reports the end when it is there.</summary>
    protected Vector3 CalculateVelocity(Vector3 currentPosition)
    {
        if (path?.Points is not { Count: > 0 } waypoints)
            return Vector3.Zero;

        if (waypoints.Count == 1)
            waypoints.Insert(0, currentPosition);

        var last = waypoints.Count - 1;
        var index = Math.Clamp(currentWaypointIndex, 1, last);
        while (index < last && HasPassed(currentPosition, waypoints[index], waypoints[index + 1]))
        {
            lastFoundWaypointPosition = currentPosition;
            lastFoundWaypointTime = TsTime.time;
            index++;
        }

        currentWaypointIndex = index;
        targetPoint = CalculateTargetPoint(currentPosition, waypoints[index - 1], waypoints[index]);
        targetDirection = (targetPoint - currentPosition) with { Y = 0 };
        var distance = targetDirection.Length();
        if (index < last || distance > endReachedDistance)
            return Node.Forward * SpeedAt(distance);

        if (!targetReached)
        {
            targetReached = true;
            OnTargetReached(startMovedOnNewPath);
        }

        return Vector3.Zero;
    }

    protected virtual bool HasPassed(Vector3 position, Vector3 waypoint, Vector3 next) =>
        XZSqrMagnitude(waypoint, position) < pickNextWaypointDist * pickNextWaypointDist;

    /// <summary>The point of a segment to head for. The farther off the segment p is, the less it looks ahead.</summary>
    protected Vector3 CalculateTargetPoint(Vector3 p, Vector3 a, Vector3 b)
    {
        a.Y = b.Y = p.Y;
        var segment = b - a;
        var length = segment.Length();
        if (length == 0)
            return a;

        var nearest = Math.Clamp(Vector3.Dot(p - a, segment) / (length * length), 0, 1);
        var ahead = MathF.Max(forwardLook - Vector3.Distance(p, a + segment * nearest), 0);
        return a + segment * MathF.Min(nearest + ahead / length, 1);
    }

    protected virtual void RotateTowards(Vector3 dir)
    {
        if (dir.X == 0 && dir.Z == 0)
            return;

        var forward = Node.Forward;
        var yaw = SameMath.Atan2(forward.X, forward.Z);
        var turn = MathF.IEEERemainder(SameMath.Atan2(dir.X, dir.Z) - yaw, MathF.Tau);
        yaw += turn * Math.Clamp(turningSpeed * TsTime.deltaTime, 0, 1);
        Node.Rotation = SameMath.Heading(yaw);
    }

    /// <summary>Asked at each new waypoint: whether the way on is still free.</summary>
    protected virtual bool CheckPathValidation(Vector3 currentPosition, Vector3 currentWaypoint, Vector3 nextWaypoint) => true;

    /// <summary>True makes this step count as one without progress.</summary>
    protected virtual bool CheckCollideWithOthers() => false;

    /// <summary>Reports that the way is blocked, once for each path.</summary>
    protected void InvalidatePath()
    {
        if (!pathValidRuntime)
            return;

        pathValidRuntime = false;
        OnPathBecomeInvalid();
    }

    private float SpeedAt(float distance)
    {
        if (distance == 0)
            return 0;

        var heading = MathF.Max(Vector3.Dot(targetDirection / distance, Node.Forward), minMoveScale);
        var wanted = speed * heading * MathF.Min(distance / slowdownDistance, 1);

        // Never more than half the way in one step: so it does not overshoot.
        var seconds = TsTime.deltaTime;
        return seconds > 0 ? Math.Clamp(wanted, 0, distance / (2 * seconds)) : wanted;
    }

    private void CheckProgress(Vector3 velocity, Vector3 position)
    {
        var isStuck = IsNothing(velocity) || IsNothing(position - previousPosition) || CheckCollideWithOthers();
        stuckedTime = isStuck ? stuckedTime + TsTime.deltaTime : 0;
        if (stuckedTime < minStuckedTime * standardSpeedStucked / speed)
            CheckWayAhead(position);
        else if (OnMovingStucked())
            stuckedTime = 0;
    }

    private void CheckWayAhead(Vector3 position)
    {
        var index = currentWaypointIndex;
        if (!pathValidRuntime || index == pathValidCheckWaypointIndex || path?.Points is not { Count: > 2 } waypoints)
            return;

        pathValidCheckWaypointIndex = index;
        if (!CheckPathValidation(position, waypoints[index - 1], waypoints[index]))
            InvalidatePath();
    }

    private bool IsNothing(Vector3 way) => MathF.Abs(way.X) <= stuckedError.X && MathF.Abs(way.Z) <= stuckedError.Z;
}
