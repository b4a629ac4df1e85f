using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

/// <summary>A state that carries the unit to a point in a given time, on a straight line and past everybody.</summary>
public abstract class GlidingState(Agent agent, ActionType commandType, MotionType motion) : CommandState(agent, commandType)
{
    private Vector3 _end;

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

    /// <summary>It ends where the unit can walk on.</summary>
    private protected void Glide(ForcedMove move)
    {
        _end = PathfindingAgent.OnGround(StageConfig.ClampToStage(move.Target));
        _totalMoveTime = move.Time > 0 ? move.Time : 0;
    }

    /// <summary>Whether another glide has begun.</summary>
    private protected virtual bool GoOn() => false;

    public override void Update()
    {
        var seconds = Math.Min(TsTime.deltaTime, _totalMoveTime);
        if (seconds > 0)
            Agent.NavGridAgent?.MoveDistance((_end - Agent.Position) * (seconds / _totalMoveTime));

        _totalMoveTime -= seconds;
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
