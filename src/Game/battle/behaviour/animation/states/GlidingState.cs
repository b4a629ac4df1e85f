using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

/// <summary>A state that carries the unit to a point in a given time, on a straight line and past everybody.</summary>
public abstract class GlidingState(Agent agent, ActionType commandType, MotionType motion) : CommandState(agent, commandType)
{
    private Vector3 _velocity;

    /// <summary>Seconds left.</summary>
    private float _totalMoveTime;

    public override void OnActivate(AgentAction? action)
    {
        EndMotion();
        base.OnActivate(action);
    }

    private protected override void Start(AgentAction command)
    {
        if (NeedPathAgent() is null)
            return;

        Board.MotionType = motion;
        _totalMoveTime = 0;
        StartGlide(command);
    }

    private protected abstract void StartGlide(AgentAction command);

    /// <summary>It ends on the stage, and neither beside the ground nor in a tree.</summary>
    private protected void Glide(ForcedMove move)
    {
        var end = StageConfig.ClampToStage(move.Target);
        if (PathGrid.Active?.NearestThatBears(new Vector2(end.X, end.Z)) is { } ground)
            end = new Vector3(ground.X, end.Y, ground.Y);

        var way = end - Agent.Position;
        _totalMoveTime = move.Time > 0 ? move.Time : 0;
        _velocity = move.Time > 0 ? way / move.Time : Vector3.Zero;
    }

    /// <summary>Whether another glide has begun.</summary>
    private protected virtual bool GoOn() => false;

    public override void Update()
    {
        var seconds = Math.Min(TsTime.deltaTime, _totalMoveTime);
        _totalMoveTime -= seconds;
        if (seconds > 0)
            Agent.NavGridAgent?.MoveDistance(_velocity * seconds);

        if (_totalMoveTime == 0 && !GoOn())
            Release();
    }

    public override void OnDeactivate()
    {
        EndMotion();
        base.OnDeactivate();
    }

    /// <summary>A model without the clip flinches, or else just stands.</summary>
    private protected void PlayHitClip(string? clip)
    {
        if (!Anim.HasAnimationState(clip))
            clip = Clips.GetInjuryAnim();

        Restart(Anim.HasAnimationState(clip) ? clip : Clips.GetIdleAnim(), QuickFade);
    }

    private void EndMotion()
    {
        Board.MotionType = MotionType.None;
        Board.Speed = 0;
    }
}
