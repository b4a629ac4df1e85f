using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

/// <summary>One glide for each leg of the charge. Afterwards the unit looks where it looked before.</summary>
public sealed class AnimStateCharge(Agent agent) : GlidingState(agent, ActionType.Charge, MotionType.Charge)
{
    private Quaternion _savedRotation = Quaternion.Identity;
    private string? _chargeAnim;
    private int _nodeIndex;

    private ActionDataCharge? Legs => (_action.Command as AgentActionCharge)?.ActionData;

    public override void OnActivate(AgentAction? action)
    {
        _savedRotation = Agent.Rotation;
        _chargeAnim = null;
        Agent.NavGridAgent?.StandStill(true);
        base.OnActivate(action);
    }

    // The new legs come after those that are left.
    private protected override void TakeOver(AgentAction command)
    {
        if (Legs is not { } legs || _action.Command == command)
        {
            base.TakeOver(command);
            return;
        }

        var more = ((AgentActionCharge)command).ActionData;
        for (var i = 0; more.GetNode(i) is { } leg; i++)
            legs.AddNode(leg);

        command.SetSuccess();
        SetFinished(false);
    }

    private protected override void StartGlide(AgentAction command)
    {
        _nodeIndex = 0;
        Charge();
    }

    private protected override bool GoOn() => Charge();

    /// <summary>Begins the next leg; false when there is none.</summary>
    public bool Charge()
    {
        if (Legs?.GetNode(_nodeIndex) is not { } leg)
            return false;

        _nodeIndex++;
        Face(leg.Target);
        PlayAnim(leg.AnimName);
        Glide(leg);
        return true;
    }

    /// <summary>Legs with the same clip share one run of it.</summary>
    public void PlayAnim(string? animName)
    {
        var clip = Anim.HasAnimationState(animName) ? animName : Clips.GetIdleAnim();
        if (clip == _chargeAnim)
            return;

        _chargeAnim = clip;
        Restart(clip, QuickFade);
    }

    public override void OnDeactivate()
    {
        Agent.Rotation = _savedRotation;
        _chargeAnim = null;
        Agent.NavGridAgent?.StandStill(false);
        base.OnDeactivate();
    }
}
