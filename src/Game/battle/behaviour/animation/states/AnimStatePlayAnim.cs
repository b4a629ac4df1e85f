/*
 * Clears motion and speed on the blackboard, then has OneClipState play the clip that the command
 * names; the speed is cleared again on leaving.
 */
using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

public sealed class AnimStatePlayAnim(Agent agent) : OneClipState(agent, ActionType.PlayAnim)
{
    private protected override void Start(AgentAction command)
    {
        Board.MotionType = MotionType.None;
        Board.Speed = 0;
        PlayAnim();
    }

    public void PlayAnim() => PlayThrough((_action.Command as AgentActionPlayAnim)?.AnimName);

    public override void OnDeactivate()
    {
        Board.Speed = 0;
        base.OnDeactivate();
    }
}
