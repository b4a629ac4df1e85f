/*
 * Runs a unit's birth as a skill, and completes only when the command is over and all shots are
 * fired.
 */
namespace Meridel;

public sealed class GoapActionBorn(Agent agent) : SkillAction(GoapActionType.Born, agent)
{
    private bool _hasFiredTheRest;

    private protected override void Begin()
    {
        _hasFiredTheRest = false;
        base.Begin();
    }

    // A shot that no event of the clip fires would keep the unit unborn.
    protected override void Update()
    {
        if (_hasFiredTheRest || !_action.IsOver || Attack.IsAllBulletFired)
            return;

        // While the clip plays, its events may still fire the shots.
        if (Agent.AnimManager.IsPlaying(AnimStateBorn.ClipOf(Agent)))
            return;

        _hasFiredTheRest = true;
        Attack.FireBullet(AttackManager.AllShots);
    }

    public override bool IsActionComplete() => _action.IsOver && Attack.IsAllBulletFired;

    /// <summary>
    /// Replaces the inherited check, so a failed command does not end the plan.
    /// </summary>
    public override bool ValidateAction() => true;
}
