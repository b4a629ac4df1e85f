namespace Meridel;

/// <summary>Turns the unit to a target, and anew when that has moved.</summary>
public abstract class TurningAction(GoapActionType type, Agent agent) : TableAction(type, agent)
{
    private Vector3 _targetPos;

    /// <summary>Null without a target.</summary>
    private protected abstract Vector3? Aim { get; }

    private protected override void Begin()
    {
        if (Aim is { } aim)
            TurnTo(aim);
    }

    protected override void Update()
    {
        if (Aim is { } aim && !Mathfx.PositionEqual(_targetPos, aim))
            TurnTo(aim);
    }

    private void TurnTo(Vector3 aim)
    {
        _targetPos = aim;
        Send();
    }

    private protected override void Fill(AgentAction command) => ((AgentActionRotate)command).FinalPosition = _targetPos;
}
