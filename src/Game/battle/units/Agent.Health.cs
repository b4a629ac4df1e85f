namespace Meridel;

// Hit points and death. A unit that runs out of them asks its player, who tells the server and then calls OnDeath.
public abstract partial class Agent
{
    /// <summary>Seconds that a body lies at least.</summary>
    internal const float LeastDeathDelay = 2;

    private const float SpawnProtection = 0.1f; // seconds
    private const float NearlyNoHp = 0.001f;

    // Where deaths come from a recording alone, a base that is about to fall holds out until then.
    private const float LeastHpInReplay = 6;
    private const float LowBaseHpInReplay = 100;
    internal const float MostDamageToLowBase = 2;

    /// <summary>Its bullets that still fly.</summary>
    public int beBulletUsedConut;

    /// <summary>Hit points below zero have been stored in this life.</summary>
    public bool beIsDeductingHP;
    public DeathType eDeathFormSur;

    // Battle time of the death, and seconds that the body stays.
    public float _deathTime;
    public float _delayDeathTime;

    private bool _isReleased;
    private bool _isSettingBaseMaxHp;

    /// <summary>It has died.</summary>
    public bool IsReleased => _isReleased;

    public bool IsAlive => !_isReleased && (_attributeBasic._healthHp > 0 || (DebugOption.baseZeroLife && IsStockade()));

    public float HP
    {
        get => _attributeBasic.HealthHp;
        set
        {
            if (value != _attributeBasic.HealthHp)
                _attributeBasic.HealthHp = value;
        }
    }

    public float MaxHP => _attributeEffect.GetFloat(AttributeType.AttHpMax) + _attributeEffect.GetFloat(AttributeType.AttHpMax0);

    /// <summary>Hits don't make it flinch or move: also while it is being born.</summary>
    public bool Invulnerable
    {
        get => _attributeBasic.Invulnerable || _worldState.Is(PropKey.InBorn);
        set => _attributeBasic.Invulnerable = value;
    }

    /// <summary>Enemies don't find it: also in its first moments.</summary>
    public bool InTruevulnerable => m_fSinceTimeLogic <= SpawnProtection || _attributeBasic._invulnerable;

    internal static float LeastHp => Room.HasRecordedDeaths ? LeastHpInReplay : 0;

    internal bool IsLowBaseInReplay => Room.HasRecordedDeaths && HP < LowBaseHpInReplay && IsStockade();

    /// <summary>Heals by a value above 0, hurts by any other.</summary>
    public void SetCurHP(byte releaserPlayerId, short releaserUnitId, int skillDamageId, float value, bool isRecordAll)
    {
        if (!float.IsFinite(value))
        {
            Repo.LogError($"Hit points of {Name} not changed: state {skillDamageId} gives {value}");
            return;
        }

        if (value <= 0 && IsHaveStatus(StatusType.GoodImmunityDamage))
            return;

        HP = MathF.Max(HpAfter(value), LeastHp);
        ShowHpChange(value);
        SetBeAttackInfo(skillDamageId, releaserPlayerId, releaserUnitId, MathF.Truncate(value), false, GameParam.SyncUnitDamageData);
        if (HP > 0 || Unit is null || Player is null)
            return;

        if (releaserPlayerId == Player.PlayerId)
            Player.RequestDestroyUnit(Unit, releaserPlayerId, releaserUnitId, false, DeathType.Suicide, skillDamageId, 0);
        else
            Player.RequestDestroyUnit(Unit, releaserPlayerId, releaserUnitId, false, DeathType.Default, skillDamageId, value);
    }

    /// <summary>Carries out the effects that change no attribute and set no status.</summary>
    public virtual void DealOtherEffect(Effect effect, float effectValue, float passTime)
    {
        switch (effect.EffectType)
        {
            case EffectType.HpAdd400:
                ChangeHpBy(effect, effectValue);
                break;

            case EffectType.HpMulti401:
                ChangeHpBy(effect, _attributeEffect.MaxHealth * effectValue + effectValue);
                break;

            case EffectType.RemoveCounteractStatus402:
                _attributeEffect.StatusManager.SpendStatusValue(StatusType.GoodStatusDamageCounteractCount, effect.DesValue);
                break;
        }
    }

    /// <summary>Hit points rise and fall with their maximum, but that never kills.</summary>
    public void OnAfterModifyMaxHp(float oldValue)
    {
        // States also run out on a body.
        if (_isReleased)
            return;

        var before = HP;
        var oldMaximum = MathF.Max(1, oldValue); // as MaxHealth counts
        var carried = _attributeBasic.HealthHpEffect + _attributeEffect.MaxHealth - oldMaximum;
        HP = MathF.Max(carried, 1);
        _attributeBasic.HealthHpEffect = carried;
        if (!_isSettingBaseMaxHp)
            ShowHpChange(HP - before);

        SyncFlag(SyncNpcInfoFlag.MaxHp);
    }

    /// <summary>Takes the server's numbers. The maximum includes what effects add.</summary>
    public void ResetHp(int maxHp, int curHp)
    {
        if (MathF.Abs(HP - curHp) < 1)
            return;

        SetBaseMaxHp(MathF.Max(maxHp - _attributeEffect.GetFloat(AttributeType.AttHpMax0), 0));
        _attributeBasic.ResetHp(curHp);
        ShowHp();
    }

    /// <summary>With the type Count it only leaves the battle: nothing is played, and no body stays.</summary>
    public void OnDeath(DeathType type, int attackerPlayerId, int attackerUnitId)
    {
        Player?.OnAgentDeath(this, type, attackerPlayerId, attackerUnitId);
        EnsurePlannerInitialized(); // it plays its death, however young it is
        EndWaiting();
        if (type == DeathType.Count)
        {
            ClearAreaGridData();
            return;
        }

        if (_isReleased)
            return;

        NavMeshResetPath();
        _isReleased = true;
        HP = 0;
        StockadeSwtichMeshInDie(true);
        _blackBoard.DeathType = type;

        var killer = attackerPlayerId >= 0 && attackerUnitId >= 0
            ? Room.Current?.GetUnit(attackerPlayerId, attackerUnitId)?.Agent
            : null;
        killer?.OnKill(this);
        OnBeKill(killer, type);

        CompChildObj();
        _shadowObj?.IsStatic = true;
        _worldState.SetWsProperty(PropKey.EventType, GoapEventType.Died);
        Hireling.RestHirelingPos(this, Del: true);
        RemoveAttachedLooks();
        ReturnHud();
        _delayDeathTime = LeastDeathDelay;
        DeathAgentMng.AddDeath(this);
        ClearAreaGridData();
        _goapManager.Release();
        ResetEffectInPrefab(false);
    }

    /// <summary>A dead archer stays while his arrows fly: their hits count as his.</summary>
    public bool IsCanDestory() => beBulletUsedConut <= 0;

    /// <summary>A base shows its mesh "main" while it stands, and all the others once it has fallen.</summary>
    public void StockadeSwtichMeshInDie(bool die)
    {
        if (!IsStockade())
            return;

        foreach (var renderer in childRenderers)
        {
            if (renderer.Node != Node)
                renderer.Node.Active = (renderer.Name == "main") != die;
        }
    }

    private float HpAfter(float change)
    {
        if (change < 0 && IsLowBaseInReplay)
            return HP + MathF.Max(change, -MostDamageToLowBase);

        var hp = MathF.Min(HP + change, _attributeEffect.MaxHealth);
        return hp < NearlyNoHp ? 0 : hp;
    }

    private void ChangeHpBy(Effect effect, float value)
    {
        if (IsAlive)
            SetCurHP(effect.releaserPlayerId, effect.releaserUnitId, effect.BuffId, value, false);
    }

    /// <summary>Shows no number above the unit: this is neither a hit nor a heal.</summary>
    private void SetBaseMaxHp(float value)
    {
        _isSettingBaseMaxHp = true;
        _attributeEffect.SetFloat(AttributeType.AttHpMax, value);
        _isSettingBaseMaxHp = false;
    }
}
