using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

public sealed class AnimStatePull(Agent agent) : GlidingState(agent, ActionType.Pull, MotionType.Pull)
{
    private protected override void StartGlide(AgentAction command)
    {
        var data = ((AgentActionPull)command).ActionData;
        PlayAnim();
        GlideTo(data.Target, data.Time);
    }

    public void PlayAnim() => PlayHitClip((Running.Command as AgentActionPull)?.ActionData.AnimName);
}
