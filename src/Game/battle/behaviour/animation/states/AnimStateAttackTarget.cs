/*
 * Runs one blow in phases that Update steps through. Start releases the state when the unit looks
 * away from its aim, and otherwise enters Preparing. The next Update starts the clip and the
 * skill's cooldown, and two deadlines taken from the clip's length then end first the blow and
 * later the state.
 */
namespace Meridel;

/// <summary>Plays the skill's clip, whose events fire the shots, and tells the planner when the blow is over.</summary>
public sealed class AnimStateAttackTarget(Agent agent) : CommandState(agent, AgentActionFactory.ActionType.AttackTarget)
{
    public enum EState { Preparing, Attacking, Finished }

    // Shares of the clip.
    private const float AttackPhase = 0.9f, WholeState = 0.99f;

    /// <summary>Within half a metre no angle is reliable.</summary>
    private const float PointBlankSqr = 0.25f;

    private float _attackPhaseTime, _endOfStateTime;
    private EState _state;

    private AgentActionAttackTarget? Command => _action.Command as AgentActionAttackTarget;

    public override void OnActivate(AgentAction? action)
    {
        Agent.NavMeshCarve();
        base.OnActivate(action);
    }

    private protected override void TakeOver(AgentAction command)
    {
        // Command is still the old one here, so its flag must be set before Initialize puts the
        // new command in its place.
        Command?.AttackPhaseDone = true;
        Initialize(command);
    }

    private protected override void Start(AgentAction command)
    {
        if (!FaceTarget())
        {
            Release();
            return;
        }

        Command?.AttackPhaseDone = false;
        _state = EState.Preparing;
        Board.MotionType = MotionType.Attack;
    }

    // False when the unit must turn first: its next plan does that.
    private bool FaceTarget()
    {
        var attack = Agent.AttackManager;
        if (attack.Skill is null || attack.Target.OrNull() is not { } target)
            return true;

        var aim = attack.TargetPos;
        // At 0.6 m the square is 0.36, so the angle decides; at 0.4 m it is 0.16, and the unit is
        // simply turned to the target.
        if (Mathfx.SqrDirection(aim, Agent.Position) > PointBlankSqr)
            return Mathfx.Angle(Agent.Forward, aim - Agent.Position) <= SensorEye.FacingAngle;

        Face(target.Position);
        return true;
    }

    public override void Update()
    {
        if (IsRoomOver)
        {
            Release();
            return;
        }

        switch (_state)
        {
            case EState.Preparing:
                _state = EState.Attacking;
                PlayAnim();
                break;
            case EState.Attacking when TsTime.timeSinceLevelLoad > _attackPhaseTime:
                _state = EState.Finished;
                Command?.AttackPhaseDone = true;
                break;
            case EState.Finished when HasCome(_endOfStateTime):
                if (SkillClipOf(Agent) is { } clip)
                    Agent.OnAnimationExit(clip);

                Release();
                break;
        }
    }

    public void PlayAnim()
    {
        // Without a clip neither the cooldown nor the deadlines are set.
        if (SkillClipOf(Agent) is not { } clip)
            return;

        Agent.AttackManager.Skill?.StartCooldown();
        Restart(clip, 0);

        var now = TsTime.timeSinceLevelLoad;
        var length = Anim.GetAnimationLength(clip);
        // A 2 s clip begun at 10 s ends the blow after 11.8 s and the state at about 11.98 s.
        _attackPhaseTime = now + length * AttackPhase;
        _endOfStateTime = now + length * WholeState;
    }
}
