using Pace = Meridel.AgentActionGoTo.EFollwType;

namespace Meridel;

/// <summary>
/// Walks the unit to a point. The way is searched in stretches of at most 5 m, because the crowd ahead will have
/// changed before a longer one is walked. The path agent reports what becomes of each stretch; the handlers only note
/// what is due, and the next step asks for it. Every fourth failure in a row is answered with a step to the side,
/// and so is treading on the spot. The command never fails: the unit tries until it is there or is told something else.
/// </summary>
public sealed partial class AnimStateGoTo : CommandState
{
    /// <summary>Metres. The next stretch is asked for this far from the end of the last.</summary>
    public static float AGENT_START_PATHFIND_MIN_DIST = 2;

    /// <summary>Metres of the longest stretch.</summary>
    public static float AGENT_PATHFIND_MAX_DIST = 5;

    // Seconds. A unit that gets no farther in the first than it walks in the second is getting nowhere, whatever its path agent
    // reports. For fast ones a few decimetres are enough.
    private const float MostTimeOnSpot = 0.8f, Moment = 0.15f, WidestSpot = 0.3f;

    /// <summary>Seconds for a step to the side. Somebody may have stopped where it ends.</summary>
    private const float MostTimeAside = 3;

    // Seconds and metres. New paths, side steps and further commands do not help here: who stays so near runs on the spot.
    private const float MostTimeNowhere = 1.6f, Nowhere = 0.25f;

    private enum Due { Nothing, Forward, SideStep }

    private Due _due = Due.Forward;

    /// <summary>The end of the stretch that was asked for last.</summary>
    private Vector3 _vEndPos;

    /// <summary>The stretch leads on, not aside.</summary>
    private bool agentFowardMoving = true;

    /// <summary>The next stretch has been asked for already.</summary>
    private bool _checkPath;
    private bool agentPathEmpty = true;
    private Stay _onSpot, _nowhere;
    private float _timeAside;

    public AnimStateGoTo(Agent agent) : base(agent, AgentActionFactory.ActionType.Goto) => Listen(agent.NavGridAgent);

    /// <summary>It has run on the spot for so long that it should rather stand for a while.</summary>
    internal bool HasGotNowhere => _nowhere.Seconds >= MostTimeNowhere;

    private AgentActionGoTo? Command => _action.Command as AgentActionGoTo;

    private bool IsNearEndOfStretch =>
        Mathfx.SqrDistance(Agent.Position, _vEndPos) <= AGENT_START_PATHFIND_MIN_DIST * AGENT_START_PATHFIND_MIN_DIST;

    /// <summary>A step to the side is walked to its end, or it would never get the unit out of the way.</summary>
    private bool IsSteppingAside => !agentFowardMoving && _due == Due.Nothing;

    public override void OnActivate(AgentAction? action)
    {
        agentFowardMoving = true;
        _onSpot.Begin(Agent.Position);
        _nowhere.Begin(Agent.Position);
        base.OnActivate(action);
    }

    private protected override void Start(AgentAction command)
    {
        if (NeedPathAgent("AnimStateGoto") is not { } path)
            return;

        Listen(path);
        if (IsSteppingAside)
            return;

        _due = Due.Forward;
        agentPathFailedTimes = 0;
        agentPathEmpty = true;
        _checkPath = false;
        CalcFinalPositionForward();
    }

    public override void Update()
    {
        if (IsRoomOver || Command is not { } command || Agent.NavGridAgent is not { } path)
        {
            Release();
            Agent.NavMeshCarve();
            return;
        }

        _nowhere.GoOn(Agent.Position, Nowhere);
        if (!path.Enabled || path.PathPending)
        {
            UpdateAnim();
            return;
        }

        path.speed = MaxSpeed();
        WatchProgress(spot: MathF.Min(path.speed * Moment, WidestSpot));
        AskForWhatIsDue(path);
        Board.Speed = path.speed;
        Board.Velocity = path.Velocity;
        UpdateAnim();

        var hasArrived = Mathfx.SqrDistance(Agent.Position, command.FinalPosition) <= command.SqrMinDistance;
        if (hasArrived || Agent.WorldState.Is(PropKey.InFrz))
            Release();
    }

    private void WatchProgress(float spot)
    {
        _timeAside = agentFowardMoving ? 0 : _timeAside + TsTime.deltaTime;
        if (_timeAside > MostTimeAside)
            _due = Due.Forward;

        _onSpot.GoOn(Agent.Position, spot);
        if (_onSpot.Seconds < MostTimeOnSpot)
            return;

        _due = agentFowardMoving ? Due.SideStep : Due.Forward;
        _onSpot.Begin(Agent.Position);
    }

    private void AskForWhatIsDue(PathfindingAgent path)
    {
        if (_due == Due.SideStep)
        {
            CalcFinalPositionLR();
        }
        else if (_due == Due.Forward)
        {
            CalcFinalPositionForward();
        }
        else if (agentFowardMoving && !_checkPath && IsNearEndOfStretch)
        {
            CalcFinalPositionForward();
            _checkPath = true;
        }
        else if (agentPathEmpty)
        {
            _due = Due.SideStep;
        }
        else
        {
            agentPathEmpty = path.PathEmpty;
        }
    }

    /// <summary>Asks for the next stretch towards the command's point. It stays due until a path is found.</summary>
    public void CalcFinalPositionForward()
    {
        if (Command is not { FinalPosition: var goal })
            return;

        var from = Agent.Position;
        var isFar = Vector3.DistanceSquared(from, goal) > AGENT_PATHFIND_MAX_DIST * AGENT_PATHFIND_MAX_DIST;
        AskForPath(isFar ? Mathfx.NodicalPos(from, goal, AGENT_PATHFIND_MAX_DIST) : goal);
        agentFowardMoving = true;
    }

    /// <summary>Asks for a step across the board to a side that is free, or else backwards.</summary>
    public void CalcFinalPositionLR()
    {
        var width = Chance.Range(1.5f, 3);
        var side = Chance.Range(-1, 1) >= 0 ? Vector3.UnitX : -Vector3.UnitX;
        Vector3 step;
        if (IsFree(side, width))
            step = side * width;
        else if (IsFree(-side, width))
            step = -side * width;
        else
            step = -Agent.Forward * RoomBehind(Chance.Range(1.5f, 2));

        AskForPath(Agent.Position + step);
        agentFowardMoving = false;
        if (_due == Due.SideStep)
            _due = Due.Nothing;
    }

    private bool IsFree(Vector3 side, float width) =>
        !Space.CastRay(new Ray(Agent.Position, side), out _, MathF.Ceiling(width), Agent.LayerMaskObstacle);

    /// <summary>Up to the next obstacle: the way to a point beyond it would be a long one round it.</summary>
    private float RoomBehind(float most) =>
        Space.CastRay(new Ray(Agent.Position, -Agent.Forward), out var hit, most, Agent.LayerMaskObstacle) ? hit.Distance : most;

    private void AskForPath(Vector3 end)
    {
        _vEndPos = end;
        if (Agent.NavGridAgent is not { } path)
            return;

        // Only who cannot walk is surrounded for long.
        if (end == Command?.FinalPosition && Agent.AttackManager.Target is { MoveableObject: false })
            path.SetDestinationToStrike(end);
        else
            path.SetDestination(end);
    }

    /// <summary>A hireling that follows goes by its master's speed.</summary>
    public float MaxSpeed()
    {
        var pace = Command?.FollowType ?? Pace.None;
        if (pace == Pace.None || Agent.Master.OrNull() is not { } master)
            return Agent.AttributeBasic.MaxRunSpeed;

        return master.AttributeBasic.MaxRunSpeed * pace switch
        {
            Pace.Speeddown => 0.6f,
            Pace.Speedup => 1.2f,
            _ => 1,
        };
    }

    public void UpdateAnim() => PlayMoveAnim();

    public void PlayMoveAnim() => PlayMoveClip();

    public void PlayIdleAnim()
    {
        if (Board.MotionType == MotionType.None)
            return;

        Restart(Clips.GetIdleAnim(), SoftFade);
        Board.MotionType = MotionType.None;
    }

    public override void OnDeactivate()
    {
        base.OnDeactivate();
        Agent.NavMeshCarve();
    }

    /// <summary>How long the unit has been about one place.</summary>
    private struct Stay
    {
        private Vector3 _place;

        public float Seconds { get; private set; }

        public void Begin(Vector3 place)
        {
            _place = place;
            Seconds = 0;
        }

        /// <summary>One step longer, or a new place when it is more than so many metres off.</summary>
        public void GoOn(Vector3 position, float within)
        {
            Seconds += TsTime.deltaTime;
            if (Mathfx.SqrDistance(position, _place) > within * within)
                Begin(position);
        }
    }
}
