/*
 * Halts the unit in its frozen clip and polls the InFrz fact in Update, releasing the state once
 * it no longer holds.
 */
namespace Meridel;

/// <summary>The frozen pose, for as long as the unit's facts say so.</summary>
public sealed class AnimStateFrz(Agent agent) : CommandState(agent, AgentActionFactory.ActionType.Frz)
{
    /// <summary>
    /// A second freeze is refused, so the running clip and its command go on untouched.
    /// </summary>
    private protected override void TakeOver(AgentAction command) => command.SetFailed();

    private protected override void Start(AgentAction command)
    {
        Halt();
        PlayAnim(Clips.GetFrzAnim());
    }

    public void PlayAnim(string animName) => Anim.CrossFade(animName, SoftFade, enterQueue: false, bIsPlayNow: true);

    public override void Update()
    {
        if (!Agent.WorldState.Is(PropKey.InFrz))
            Release();
    }

    public override void OnDeactivate()
    {
        base.OnDeactivate();
        Anim.Stop(Clips.GetFrzAnim());
    }
}
