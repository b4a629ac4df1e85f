namespace Meridel;

/// <summary>Pushes the unit along the direction of its blackboard, without a path, until an idle command comes.</summary>
public sealed class AnimStateMove(Agent agent) : CommandState(agent, AgentActionFactory.ActionType.Move)
{
    public override bool HandleNewAction(AgentAction action)
    {
        if (action is not AgentActionIdle)
            return base.HandleNewAction(action);

        // The idle command is settled here, and false is returned although it has succeeded, while
        // the state is marked as finished.
        action.SetSuccess();
        SetFinished(true);
        return false;
    }

    public override void OnActivate(AgentAction? action)
    {
        // PlayMoveClip does nothing while the motion is already Run, so the motion is reset before
        // the base goes on.
        EndMotion();
        base.OnActivate(action);
    }

    private protected override void Start(AgentAction command)
    {
        if (NeedPathAgent() is null)
            return;

        Face(Agent.Position + Board.DesiredDirection);
        SetSpeed(Agent.AttributeBasic.MaxRunSpeed);
        PlayAnim();
    }

    public void PlayAnim() => PlayMoveClip();

    public void UpdateAnim() => Restart(Clips.GetMoveAnim(), SoftFade);

    public override void Update()
    {
        SetSpeed(Agent.AttributeBasic.MaxRunSpeed);
        Board.MoveDir = Board.DesiredDirection;
        // Speed is read afresh for each step: at 5 m/s, a direction of length 1 and 0.02 s, the
        // step is 0.1 m.
        Agent.NavGridAgent?.MoveDistance(Board.MoveDir * Board.Speed * TsTime.deltaTime);
    }

    public override void OnDeactivate()
    {
        EndMotion();
        base.OnDeactivate();
    }

    private void EndMotion()
    {
        SetSpeed(0);
        Board.Velocity = Vector3.Zero;
        Board.MotionType = MotionType.None;
    }

    private void SetSpeed(float speed)
    {
        Board.Speed = speed;
        // Only the path agent's speed is scaled by the time scale; the blackboard keeps the plain
        // value.
        Agent.NavGridAgent?.speed = speed * TsTime.timeScale;
    }
}
