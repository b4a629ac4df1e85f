namespace Meridel;

/// <summary>Tells a unit's planner whether the unit faces its target, and whether it should march on.</summary>
public class SensorEye(Agent agent)
{
    /// <summary>Degrees. From this angle on a unit does not face a point.</summary>
    internal const float FacingAngle = 5;

    public Agent? Agent = agent;

    public void Initialize()
    {
        if (Room.HasCombat())
            OnCombatStart();
    }

    /// <summary>For scripts to replace.</summary>
    public void OnCombatStart() { }

    /// <summary>Leaves the planner nothing to turn or walk to.</summary>
    public void OnCombatEnd()
    {
        Agent?.WorldState.SetWsProperty(PropKey.LookAtDesiredTarget, true);
        Agent?.WorldState.SetWsProperty(PropKey.AtTargetPos, true);
    }

    public virtual void Update()
    {
        if (Agent is not { IsAlive: true } unit || !Room.HasCombat())
            return;

        var facts = unit.WorldState;
        var target = unit.TargetManager.DesiredTarget.OrNull();
        facts.SetWsProperty(PropKey.LookAtDesiredTarget, target is null || !unit.RotatableObject || Faces(unit, target));

        var board = unit.BlackBoard;
        var isFree = target is null && board.MotionType == MotionType.None;
        if (isFree && board.Destination != Vector3.Zero && unit.MoveableObject)
        {
            board.DesiredPosition = board.Destination;
            facts.SetWsProperty(PropKey.AtTargetPos, false);
        }
    }

    public virtual void Release() => Agent = null;

    private static bool Faces(Agent unit, Agent target) =>
        Mathfx.Angle(unit.Forward, target.Position - unit.Position) < FacingAngle;
}
