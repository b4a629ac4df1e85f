namespace Meridel;

/// <summary>
/// Sends the unit along a path to a point. Where a crowd lets it get nowhere, the unit does not run on the spot for long:
/// it stands for a moment, and then tries again.
/// </summary>
public abstract class WalkingAction(GoapActionType type, Agent agent) : TableAction(type, agent)
{
    /// <summary>Seconds. Each command starts a path search, during which the walk neither sets its speed nor ends.</summary>
    private const float ChaseInterval = 0.3f;

    /// <summary>Seconds that the unit stands before it tries again.</summary>
    private const float RestTime = 0.5f;

    private float _sentTime;

    /// <summary>The command waits until the unit has rested.</summary>
    private bool _isHeldBack;

    /// <summary>The point sent last.</summary>
    private protected Vector3 _finalPos;

    /// <summary>Metres from the point at which the unit has arrived.</summary>
    private protected virtual float Reach => 1;

    private protected virtual AgentActionGoTo.EFollwType Pace => AgentActionGoTo.EFollwType.None;

    private protected void WalkTo(Vector3 point)
    {
        _finalPos = point;
        _sentTime = TsTime.timeSinceLevelLoad;
        _isHeldBack = Board.RestTime > 0;
        if (!_isHeldBack)
            Send();
    }

    protected override void Update()
    {
        if (Agent.AnimFsm.CurrentState is AnimStateGoTo { HasGotNowhere: true })
            Rest();
        else if (_isHeldBack && Board.RestTime <= 0)
            WalkTo(_finalPos);
    }

    public override void Deactivate()
    {
        _isHeldBack = false;
        base.Deactivate();
    }

    /// <summary>Turns the unit to where it wants to go, which ends its run.</summary>
    private void Rest()
    {
        _action = default; // the walk is not over, though its command is
        _isHeldBack = true;
        Board.RestTime = RestTime;
        var turn = (AgentActionRotate)AgentActionFactory.Create(AgentActionFactory.ActionType.Rotate)!;
        turn.FinalPosition = _finalPos;
        Agent.AgentActionManager.ActionAdd(turn);
    }

    /// <summary>Keeps up with a point that moves.</summary>
    private protected void Chase(Vector3 point)
    {
        if (TsTime.timeSinceLevelLoad - _sentTime >= ChaseInterval && !Mathfx.PositionEqual(_finalPos, point))
            WalkTo(point);
    }

    private protected override void Fill(AgentAction command)
    {
        var goTo = (AgentActionGoTo)command;
        goTo.FinalPosition = _finalPos;
        goTo.SqrMinDistance = Reach * Reach;
        goTo.FollowType = Pace;
    }
}
