/*
 * Brings a unit into play: its birth clip starts, then it turns visible and those within are
 * freed, and only leaving the state marks it as born.
 */
using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

public sealed class AnimStateBorn(Agent agent) : OneClipState(agent, ActionType.Born)
{
    /// <summary>
    /// The skill's clip goes first; the model's own birth clip serves when there is none.
    /// </summary>
    internal static string ClipOf(Agent unit) => SkillClipOf(unit) ?? unit.AnimSet.GetBornAnim();

    public override void OnActivate(AgentAction? action)
    {
        Board.MotionType = MotionType.Attack;
        base.OnActivate(action);
    }

    private protected override void TakeOver(AgentAction command) => Initialize(command);

    private protected override void Start(AgentAction command)
    {
        PlayAnim();
        Agent.FreeThoseWithin();
    }

    public void PlayAnim()
    {
        PlayThrough(ClipOf(Agent));
        Agent.IsVisible = true;
    }

    public override void OnDeactivate()
    {
        base.OnDeactivate();
        Agent.BreakChildObj();
        Agent.IsBorned = true;
    }
}
