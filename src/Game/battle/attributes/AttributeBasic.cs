namespace Meridel;

public enum MonsterBossType { MonsterNormal, MonsterBoss1, MonsterBoss2 }

/// <summary>The plain values of a unit. What effects can change is in <see cref="AttributeEffect"/>.</summary>
public sealed class AttributeBasic
{
    // Below this share of its hit points the tutorial speaks of the computer's base.
    private const float CrackedShare = 0.9f;

    // Searches and steps read these two directly.
    internal bool _invulnerable;
    internal float _healthHp;

    private float _maxRunSpeed;
    private Agent? _agent;

    public AttributeBasic(Agent? agent)
    {
        _agent = agent;
        Clear();
    }

    public Agent? Agent => _agent;

    /// <summary>Degrees per second.</summary>
    public float MaxRotationSpeed { get; set; }
    public float SearchRange { get; set; }
    public MonsterBossType NpcKind { get; set; }

    // Ids of texts.
    public int IdName { get; set; }
    public int IdIntro { get; set; }

    public bool Invulnerable
    {
        get => _invulnerable;
        set => _invulnerable = value;
    }

    /// <summary>Set: the base speed. Get: with all effects; no effect moves a unit that has none.</summary>
    public float MaxRunSpeed
    {
        get
        {
            if (_maxRunSpeed <= float.Epsilon || _agent is null)
                return 0;

            return MathF.Max(0, _maxRunSpeed + _agent.AttributeEffect.CalcPropValue(AttributeType.AttSpeed, _maxRunSpeed));
        }
        set => _maxRunSpeed = value;
    }

    /// <summary>The hit points as changes of the maximum leave them, without the floor of 1.</summary>
    public float HealthHpEffect { get; set; }

    public float HealthHp
    {
        get => _healthHp;
        set
        {
            if (IsComputersBase && value < CrackedShare * _agent!.AttributeEffect.MaxHealth)
                GameGuideData.Instance.BaseBuildHalfHpCallBack();

            if (value < 0)
                _agent?.beIsDeductingHP = true;

            _healthHp = HealthHpEffect = value;
            if (_agent?.Player is not null)
                _agent.SyncFlag(SyncNpcInfoFlag.CurHp);
        }
    }

    private bool IsComputersBase => _agent is { Player: null or { IsComputer: true } } && _agent.IsStockade();

    public void Clear()
    {
        _maxRunSpeed = 0;
        MaxRotationSpeed = 720;
        SearchRange = 4;
        NpcKind = MonsterBossType.MonsterNormal;
        IdName = IdIntro = -1;
        _invulnerable = false;
        _healthHp = HealthHpEffect = 0;
    }

    public void Release() => _agent = null;

    /// <summary>Takes the server's value, which is not reported back.</summary>
    internal void ResetHp(int CurHp) => _healthHp = HealthHpEffect = CurHp;
}
