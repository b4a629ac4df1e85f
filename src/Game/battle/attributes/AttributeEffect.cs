using static Meridel.AttributeType;

namespace Meridel;

public delegate void Func_OnAfterChangeEffectValue(EffectType effectType, float oldValue, bool isBaseProp, bool isUndo);
public delegate void Func_OnEffectChange(int effectId, int effectLevel, bool isAdd);
public delegate void Func_OnStatusChange(StatusType statusType, EffectType yEffectType, bool isAdd);
public delegate void Func_DealOtherEffect(Effect effect, float effectValue, float passTime);
public delegate void Func_OnAfterStatusEffectSwtich(int nBuffId, bool IsAdd);

/// <summary>
/// All that effects do to one unit. A state (a row of "stateeffect") is held as a buff and brings up to eight effects.
/// An effect changes an attribute, sets a status, or is handed to the unit (healing). The buff ends with its time,
/// with its last effect or with one of its statuses, and takes the remaining effects back.
/// The unit hears of all changes through five callbacks.
/// </summary>
public partial class AttributeEffect
{
    internal readonly EffectValueManager _effectValueManager = new();
    internal readonly StatusManager _statusManager;
    internal readonly BuffManager _buffManager;

    private readonly EffectManager _onceEffectManager;   // for the hit that is being worked out
    private readonly EffectManager _singleEffectManager; // without an end
    private readonly EffectManager _checkEffectManager;  // timed

    private Func_OnAfterChangeEffectValue? _funOnAfterChangeEffectValue;
    private Func_OnEffectChange? _funOnEffectChange;
    private Func_OnStatusChange? _funcOnStatusChange;
    private Func_DealOtherEffect? _funcDealOtherEffect;
    private Func_OnAfterStatusEffectSwtich? _funcOnAfterStatusEffectSwtich;

    public AttributeEffect(Agent? agent)
    {
        OwnerAgent = agent;
        _statusManager = new StatusManager(this);
        _buffManager = new BuffManager(this);
        _onceEffectManager = new EffectManager(this);
        _singleEffectManager = new EffectManager(this);
        _checkEffectManager = new EffectManager(this);
    }

    public Agent? OwnerAgent { get; private set; }
    public EffectValueManager EffectValueManager => _effectValueManager;
    public StatusManager StatusManager => _statusManager;
    public BuffManager BuffManager => _buffManager;

    // Each is base and bonus together.
    public float MaxHealth => MathF.Max(1, Total(AttHpMax));
    public float Patk => MathF.Max(0, Total(AttPAtk));
    public float Pdef => Total(AttPDef);
    public float Dodge => Total(AttRateDodge);
    public float HItRate => Total(AttRateHit);
    public float LuckHitValue => Total(AttLuck);
    public float LuckHitAnt => Total(AttLuckAnt);
    public float LuckHitLevel => Total(AttLuckHurt);

    public float GetFloat(AttributeType attributeType) =>
        TryGetRow(attributeType, out var row) ? _effectValueManager.GetValue(row.EffectType, row.IsBase) : 0;

    /// <summary>A bonus that is set here lasts until the next effect of its kind comes or goes.</summary>
    public void SetFloat(AttributeType attributeType, float floatValue)
    {
        if (!TryGetRow(attributeType, out var row))
            return;

        var oldValue = _effectValueManager.GetTotalValue(row.EffectType);
        _effectValueManager.ChangeValue(row.EffectType, row.IsBase, floatValue);
        OnAfterChangeEffectValue(row.EffectType, oldValue, row.IsBase, isUndo: true);
    }

    /// <summary>The sum of the shares that effects add.</summary>
    public float EffectMultiDataValue(AttributeType attributeType) =>
        _effectValueManager.GetCalcDataByMaxLayer(AttributeDefine.GetEffectType(attributeType), isAdd: false, maxLayer: 1);

    /// <summary>The sum of the amounts that effects add.</summary>
    public float EffectAddDataValue(AttributeType attributeType) =>
        _effectValueManager.GetCalcDataByMaxLayer(AttributeDefine.GetEffectType(attributeType), isAdd: true, maxLayer: 1);

    public virtual void OnBeforeChangeEffectValue(EffectType effectType, bool isBaseProp, bool isUndo) { }

    public virtual void OnAfterChangeEffectValue(EffectType effectType, float oldValue, bool isBaseProp, bool isUndo) =>
        _funOnAfterChangeEffectValue?.Invoke(effectType, oldValue, isBaseProp, isUndo);

    public virtual void OnEffectChange(int effectId, int effectLevel, bool isAdd) =>
        _funOnEffectChange?.Invoke(effectId, effectLevel, isAdd);

    public virtual void OnStatusChange(StatusType statusType, EffectType yEffectType, bool isAdd) =>
        _funcOnStatusChange?.Invoke(statusType, yEffectType, isAdd);

    public virtual void OnAfterStatusEffectSwtich(int nBuffId, bool IsAdd) =>
        _funcOnAfterStatusEffectSwtich?.Invoke(nBuffId, IsAdd);

    public virtual void DealOtherEffect(Effect effect, float effectValue, float passTime)
    {
        if (AttributeUtility.GetAvoidFloat(effectValue) != 0)
            _funcDealOtherEffect?.Invoke(effect, effectValue, passTime);
    }

    /// <summary>The parts stay, empty: a projectile may still ask about a unit that is gone.</summary>
    public void Release()
    {
        Clear();
        _effectValueManager.Release();
        SetFuncOnEffect(null, null, null, null, null);
        OwnerAgent = null;
    }

    /// <summary>The bonus that the effects on the attribute would give to this base.</summary>
    internal float CalcPropValue(AttributeType attributeType, float fBaseValue) =>
        _effectValueManager.CalcAddValue(AttributeDefine.DefineList[(int)attributeType].EffectType, fBaseValue);

    internal void SetFuncOnEffect(
        Func_OnAfterChangeEffectValue? funOnAfterChangeEffectValue,
        Func_OnEffectChange? funOnEffectChange,
        Func_OnStatusChange? funcOnStatusChange,
        Func_DealOtherEffect? funcDealOtherEffect,
        Func_OnAfterStatusEffectSwtich? funcOnAfterStatusEffectSwtich)
    {
        _funOnAfterChangeEffectValue = funOnAfterChangeEffectValue;
        _funOnEffectChange = funOnEffectChange;
        _funcOnStatusChange = funcOnStatusChange;
        _funcDealOtherEffect = funcDealOtherEffect;
        _funcOnAfterStatusEffectSwtich = funcOnAfterStatusEffectSwtich;
    }

    /// <summary>One tick, about twice a second.</summary>
    internal void Logic(float frameIntervalTime)
    {
        _singleEffectManager.ClearInvalidEffect(); // else a state that is renewed often would fill this list
        _checkEffectManager.Logic(frameIntervalTime);
        _statusManager.Logic(frameIntervalTime);
        _buffManager.Logic(frameIntervalTime);
    }

    /// <summary>For a new life: takes nothing back and tells nobody.</summary>
    internal void Clear()
    {
        _effectValueManager.Clear();
        _statusManager.Clear();
        _buffManager.Clear();
        _onceEffectManager.Clear();
        _singleEffectManager.Clear();
        _checkEffectManager.Clear();
    }

    private float Total(AttributeType attributeType) =>
        _effectValueManager.GetTotalValue(AttributeDefine.DefineList[(int)attributeType].EffectType);

    private static bool TryGetRow(AttributeType attributeType, out AttributeDefine.Define row)
    {
        var exists = attributeType is >= AttEffectBegin and < AttEffectEnd;
        row = exists ? AttributeDefine.DefineList[(int)attributeType] : default;
        if (!exists)
            Repo.LogError($"Invalid float attribute: T[{attributeType}]");

        return exists;
    }
}
