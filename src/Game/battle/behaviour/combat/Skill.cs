namespace Meridel;

/// <summary>One skill of one unit at one level, with its cooldown. All times are battle time.</summary>
public sealed class Skill
{
    private float _nextTime; // when the cooldown ends

    /// <summary>A skill that is made during the fight cools down first.</summary>
    public Skill(Agent agent, int skillId, int skillLevel, SSkillDataSub subSkillData, int skillIndex)
    {
        Agent = agent;
        SkillId = skillId;
        SkillLevel = skillLevel;
        SubSkillData = subSkillData;
        SkillIndex = skillIndex;
        StartCooldown();
    }

    public Agent? Agent { get; private set; }
    public int SkillId { get; private set; }
    public int SkillLevel { get; private set; }

    /// <summary>Gone after Release, when the skill is no longer offered to anybody.</summary>
    public SSkillDataSub SubSkillData { get; private set; }

    /// <summary>The slot that holds it.</summary>
    public int SkillIndex { get; private set; }

    public bool IsActive { get; set; } = true;

    /// <summary>A running cooldown is not extended.</summary>
    public void StartCooldown()
    {
        if (_nextTime < TsTime.time)
            _nextTime = TsTime.time + GetCooldownTime();
    }

    public void ResetCooldownTime()
    {
        if (_nextTime <= TsTime.time && SubSkillData is not null)
            _nextTime = TsTime.time + GetCooldownTime();
    }

    public bool IsCooldown() => TsTime.time < _nextTime;

    public float GetCooldownEndTime() => _nextTime;

    public float GetCooldownTime() => SubSkillData?.CoolDownTime ?? 0;

    public void Release()
    {
        Agent = null;
        SubSkillData = null!;
        SkillId = SkillLevel = SkillIndex = 0;
        _nextTime = 0;
        IsActive = false;
    }

    internal bool IsReady() => IsActive && TsTime.time >= _nextTime;
}
