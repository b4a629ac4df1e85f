/*
 * Halts the unit and fades to its idle clip, whatever the action.
 */
namespace Meridel;

public sealed class AnimStateIdle(Agent agent) : AnimState(agent)
{
    public override void Initialize(AgentAction? action)
    {
        Halt();
        Restart(Clips.GetIdleAnim(), SoftFade);
    }
}
