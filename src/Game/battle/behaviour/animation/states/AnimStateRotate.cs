namespace Meridel;

/// <summary>Turns the unit on the spot, easing in and out.</summary>
public sealed class AnimStateRotate(Agent agent) : CommandState(agent, AgentActionFactory.ActionType.Rotate)
{
    private Quaternion _startRotation = Quaternion.Identity, _finalRotation = Quaternion.Identity;
    private float _currentRotationTime, _rotationTime;

    public override void OnActivate(AgentAction? action)
    {
        base.OnActivate(action);
        Halt();
    }

    /// <summary>
    /// The new turn starts from the heading reached so far.
    /// </summary>
    private protected override void TakeOver(AgentAction command) => Initialize(command);

    private protected override void Start(AgentAction command)
    {
        var forward = Agent.Forward;
        var way = ((AgentActionRotate)command).FinalPosition - Agent.Position;
        // A point straight above, below or at the unit gives no heading to turn to.
        if (way.X == 0 && way.Z == 0)
        {
            Release();
            return;
        }

        _startRotation = Heading(forward);
        _finalRotation = Heading(way);
        _currentRotationTime = 0;
        _rotationTime = Agent.GetRotationTime(Mathfx.Angle(forward, way));
        PlayAnim(Clips.GetIdleAnim());
        Board.MotionType = MotionType.Rotate;
    }

    public void PlayAnim(string animName)
    {
        if (!Anim.IsPlaying(animName))
            Restart(animName, SoftFade);
    }

    public override void Update()
    {
        // Tested before the time advances, so the full turn is shown for one step before the
        // release, and a rotation time of 0 never reaches the division below.
        var isTurning = _currentRotationTime < _rotationTime;
        if (!isTurning)
        {
            Release();
            return;
        }

        // Capped so that the share ends at exactly 1: in a 0.5 s turn, 0.48 s plus a step of 0.05
        // s gives 0.5 s, not 0.53 s.
        _currentRotationTime = Math.Min(_currentRotationTime + TsTime.deltaTime, _rotationTime);
        var share = Mathfx.Hermite(0, 1, _currentRotationTime / _rotationTime);
        Agent.Rotation = SameMath.Lerp(_startRotation, _finalRotation, share);
    }

    /// <summary>A turn that is cut short is finished at once.</summary>
    public override void OnDeactivate()
    {
        // Must come before the base call, which clears _action and with it the point to face.
        if (_action.IsActive && _action.Command is AgentActionRotate command)
            Face(command.FinalPosition);

        base.OnDeactivate();
    }
}
