/*
 * Plays the clip named in the pull's data, then hands the same data to GlidingState, which moves
 * the unit and ends the state.
 */
using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

public sealed class AnimStatePull(Agent agent) : GlidingState(agent, ActionType.Pull, MotionType.Pull)
{
    private protected override void StartGlide(AgentAction command)
    {
        PlayAnim();
        Glide(((AgentActionPull)command).ActionData);
    }

    public void PlayAnim() => PlayHitClip((_action.Command as AgentActionPull)?.ActionData.AnimName);
}
