namespace Meridel;

/// <summary>Sends the unit along a path to a point.</summary>
public abstract class WalkingAction(GoapActionType type, Agent agent) : TableAction(type, agent)
{
    /// <summary>Seconds. Each command starts a path search, during which the walk neither sets its speed nor ends.</summary>
    private const float ChaseInterval = 0.3f;

    private float _sentTime;

    /// <summary>The point sent last.</summary>
    private protected Vector3 FinalPosition;

    /// <summary>Metres from the point at which the unit has arrived.</summary>
    private protected virtual float Reach => 1;

    private protected virtual AgentActionGoTo.EFollwType Pace => AgentActionGoTo.EFollwType.None;

    private protected void WalkTo(Vector3 point)
    {
        FinalPosition = point;
        _sentTime = TsTime.timeSinceLevelLoad;
        Send();
    }

    /// <summary>Keeps up with a point that moves.</summary>
    private protected void Chase(Vector3 point)
    {
        if (TsTime.timeSinceLevelLoad - _sentTime >= ChaseInterval && !Mathfx.PositionEqual(FinalPosition, point))
            WalkTo(point);
    }

    private protected override void Fill(AgentAction command)
    {
        var goTo = (AgentActionGoTo)command;
        goTo.FinalPosition = FinalPosition;
        goTo.SqrMinDistance = Reach * Reach;
        goTo.FollowType = Pace;
    }
}
