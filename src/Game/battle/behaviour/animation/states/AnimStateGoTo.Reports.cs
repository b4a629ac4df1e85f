namespace Meridel;

// What the path agent reports. It does so while other states run, too.
public sealed partial class AnimStateGoTo
{
    private const int FailuresPerSideStep = 4;

    /// <summary>The cosine of 15 degrees.</summary>
    private const float agentForwardAngleDiff = 0.9659258f;

    private PathfindingAgent? _listenedTo;

    /// <summary>Since the last stretch that was walked to its end.</summary>
    private int agentPathFailedTimes;

    private void Listen(PathfindingAgent? path)
    {
        if (path is null || path == _listenedTo)
            return;

        _listenedTo = path;
        path.m_cSearchPathComplete += OnSearchComplete;
        path.m_cSearchPathFailed += OnSearchFailed;
        path.m_cMoveStucked += OnMoveStucked;
        path.m_cMoveReachedWhenPathTooShort += OnMoveReachedWhenPathTooShort;
        path.m_cMoveReached += OnMoveReached;
        path.m_cPathBecomeInvalid += OnPathBecomeInvalid;
        path.m_cStopMoving += OnStopMoving;
        path.m_cAstarGraphsUpdated += OnAstarGraphsUpdated;
    }

    public void OnSearchComplete()
    {
        _due = Due.Nothing;
        _checkPath = false;
        agentPathEmpty = false;
    }

    public void OnSearchFailed() => Fail();

    public void OnMoveStucked() => Fail();

    public void OnMoveReachedWhenPathTooShort() => Fail();

    public void OnMoveReached()
    {
        _due = Due.Forward;
        agentPathFailedTimes = 0;
    }

    public void OnPathBecomeInvalid() => SearchAgain();

    public void OnStopMoving()
    {
        if (_due == Due.Nothing)
            agentPathEmpty = true;
    }

    /// <summary>Somebody has stopped or started. A unit that heads straight on cares only if that blocks its line.</summary>
    public void OnAstarGraphsUpdated()
    {
        if (Agent.NavGridAgent is not { Enabled: true } path)
            return;

        var from = Agent.Position;
        var way = _vEndPos - from;
        var headsStraightOn = Vector3.Dot(way, Agent.Forward) > agentForwardAngleDiff * way.Length();
        if (!headsStraightOn || !IsNearEndOfStretch && IsLineBlocked(path, from))
            SearchAgain();
    }

    private bool IsLineBlocked(PathfindingAgent path, Vector3 from) =>
        path.Linecast(from, _vEndPos) && Space.IsBlocked(from, _vEndPos, Agent.LayerMaskPlayerMonster); // the cheaper test first

    private void Fail() => _due = ++agentPathFailedTimes % FailuresPerSideStep == 0 ? Due.SideStep : Due.Forward;

    private void SearchAgain()
    {
        if (IsSteppingAside)
            return;

        agentPathFailedTimes++;
        _due = Due.Forward;
    }
}
