namespace Meridel;

/// <summary>Plays the death and then hides the body. It never ends by itself.</summary>
public sealed class AnimStateDeath(Agent agent) : CommandState(agent, AgentActionFactory.ActionType.Death)
{
    private bool _fadeOutBegin;
    private float _endOfStateTime;

    private protected override void TakeOver(AgentAction command) => command.SetFailed();

    public override void OnActivate(AgentAction? action)
    {
        Halt();
        Agent.NavGridAgent?.Enabled = false;
        base.OnActivate(action);
    }

    private protected override void Start(AgentAction command)
    {
        PlayAnim();
        Board.MotionType = MotionType.Death;
        Agent.WorldState.Initialize();
    }

    public void PlayAnim()
    {
        var clip = SkillClipOf(Agent) ?? (Agent.IsStockadeType() ? AnimSet.DeathClip : ClipForDeathType());
        var length = Anim.GetAnimationLength(clip);
        Agent._delayDeathTime = Math.Max(length, Agent.LeastDeathDelay);
        _endOfStateTime = TsTime.timeSinceLevelLoad + length;
        _fadeOutBegin = false;
        if (Anim.HasAnimationState(clip))
            Restart(clip, 0);
        else
            Agent.AttackManager.FireBullet(AttackManager.AllShots);
    }

    private string? ClipForDeathType()
    {
        // The clips of a blow throw the body backwards.
        if (Board.DeathType == DeathType.Blow && (Agent.IsHuman() || Agent.IsMonster()))
            Face(Board.DamageSourcePosition);

        var clip = Clips.GetDeathAnim(Board.DeathType);
        if (Anim.HasAnimationState(clip))
            return clip;

        var standIn = AnimSet.StandInFor(clip);
        if (Anim.HasAnimationState(standIn))
            return standIn;

        Board.DeathType = DeathType.Default;
        return Clips.GetDeathAnim(DeathType.Default);
    }

    public override void Update()
    {
        if (_fadeOutBegin || TsTime.timeSinceLevelLoad < _endOfStateTime)
            return;

        _fadeOutBegin = true;

        // A shot that no event has fired counts as in use, and would keep the body for ever.
        if (!Agent.AttackManager.IsAllBulletFired)
            Agent.AttackManager.FireBullet(AttackManager.AllShots);

        // The ruin of a base stays in sight.
        if (!Agent.IsStockadeType())
            Agent.Enabled = false;
    }

    public override void OnDeactivate()
    {
        Halt();
        base.OnDeactivate();
    }
}
