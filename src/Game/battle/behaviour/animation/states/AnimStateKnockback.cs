/*
 * Starts the hit clip and then the glide, both from the command's ActionData; GlidingState's
 * Update carries the unit and releases the state.
 */
using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

public sealed class AnimStateKnockback(Agent agent) : GlidingState(agent, ActionType.Knockback, MotionType.Knockback)
{
    private protected override void StartGlide(AgentAction command)
    {
        PlayAnim();
        Glide(((AgentActionKnockback)command).ActionData);
    }

    public void PlayAnim() => PlayHitClip((_action.Command as AgentActionKnockback)?.ActionData.AnimName);
}
