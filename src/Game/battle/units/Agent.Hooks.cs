namespace Meridel;

// What the unit's script is told. A function that fails is logged and ends alone.
public abstract partial class Agent
{
    private LuaScript? Script => Unit?.Script;

    /// <summary>Set-up and script may come in either order. Both tell of themselves, and the later one is heard.</summary>
    internal void OnLifeStart()
    {
        if (!_startHasRun)
            return;

        EnsurePlannerInitialized(); // the script may switch goals off
        Script?.Action("OnLifeStart", this);
    }

    /// <summary>A toy from the pool was set up, and entered the fight, before its script was there.</summary>
    internal void OnScriptCreated()
    {
        if (_startHasRun && _targetManager.InFightState)
            OnEnterFight();

        OnLifeStart();
    }

    public void OnSkillStart(Agent? target, Skill? skill)
    {
        if (skill is not null)
            Script?.Action("OnSkillStart", this, target, skill.SubSkillData);
    }

    public void OnSkillFinish(Agent? target, Skill? skill)
    {
        if (skill is not null)
            Script?.Action("OnSkillFinish", this, target, skill.SubSkillData);
    }

    public void OnHit(Agent? target, SSkillDataDamage? damage)
    {
        if (target is not null && damage is not null)
            Script?.Action("OnHit", this, target, damage);
    }

    public void OnBeHit(Agent? attacker, SSkillDataDamage? damage)
    {
        if (attacker is not null && damage is not null)
            Script?.Action("OnBeHit", this, attacker, damage);
    }

    public void OnKill(Agent? victim)
    {
        if (victim.Exists())
            Script?.Action("OnKill", this, victim);
    }

    /// <summary>The script is not told who the killer is.</summary>
    public void OnBeKill(Agent? killer, DeathType type) => Script?.Action("OnBeKill", this, (int)type);

    public void OnTimer(int timerId) => Script?.Action("OnTimer", this, timerId);

    public void OnEnterFight() => Script?.Action("OnEnterFight", this);

    public void OnLeaveFight() => Script?.Action("OnLeaveFight", this);
}
