namespace Meridel;

public enum EffectSource { Unknown, Skill, Item, Buff, Jingu, GunDamageUp, SelfData }

/// <summary>A single effect acts once and is taken back at its end; a multi effect acts on every tick.</summary>
public enum EffectExecuteMode { Invalid = -1, Single, SingleTime, MultiTime, SingleForever, MultiForever }

[Flags]
public enum EffectFlag
{
    None = 0,
    Diff = 1,
    NotDiff = 2,
    OtherDiff = 4,
    /// <summary>Carried out at least once.</summary>
    Beused = 8,
    CalcedValue = 16,
    /// <summary>From a state that harms its holder.</summary>
    IsBad = 32,
    NeedSave = 64,
    /// <summary>Changes an attribute.</summary>
    AttEffect = 128,
    /// <summary>Its value is a share, not an amount.</summary>
    AttMulti = 256,
    /// <summary>Brought by a hit: without a time it lasts for that hit alone.</summary>
    AttIsInitSkill = 512,
    /// <summary>Of a state that has lost a layer and goes on with the others.</summary>
    IsRemainder = 1024,
}

/// <summary>One row of table "effectdata" at work on one unit.</summary>
public sealed class Effect : NewObject
{
    private const float LeastTime = 0.001f;

    public int EffectId;
    public byte releaserPlayerId;
    public short releaserUnitId;
    /// <summary>The state that it came from, or -1.</summary>
    public int FromObjectId;
    public int WeaponState;
    public EffectSource Source;
    /// <summary>Invalid once it has been taken back.</summary>
    public EffectExecuteMode ExecuteMode;
    public int InstantImbibeRate;
    public int BuffId;
    public EffectType EffectType;
    public int CalcLayer;
    public int FormulaId;
    public float Param0;
    public int EffectLevel;

    // Seconds: left, given, run.
    public float EffectTime;
    public float DataEffectTime;
    public float PassTime;

    public float DesValue;
    /// <summary>The value for one layer of its buff.</summary>
    public float InitDesValue;
    public EffectManager? Manager;

    private EffectFlag _flag;

    public Effect() => Clear();

    public static Effect Create() => EffectPool.Instance.GetEffect();

    public static void Delete(Effect? effect) => EffectPool.Instance.ReturnEffect(effect);

    public override void Init() => Clear();

    public override void Clear()
    {
        EffectId = FromObjectId = WeaponState = BuffId = -1;
        releaserPlayerId = byte.MaxValue;
        releaserUnitId = 0;
        Source = EffectSource.Unknown;
        ExecuteMode = EffectExecuteMode.Invalid;
        EffectType = EffectType.Invalid;
        InstantImbibeRate = CalcLayer = FormulaId = EffectLevel = 0;
        EffectTime = DataEffectTime = PassTime = 0;
        Param0 = DesValue = InitDesValue = 0;
        _flag = EffectFlag.None;
        Manager = null;
    }

    /// <summary>It is timed and has time left. A single effect with a negative time never ends.</summary>
    public bool IsValid() => ExecuteMode switch
    {
        EffectExecuteMode.SingleTime => EffectTime is >= LeastTime or < 0,
        EffectExecuteMode.MultiTime => EffectTime >= LeastTime,
        _ => false,
    };

    public bool IsUseMulti() => FormulaId is 0 or 1;

    public bool IsUseAdd() => !IsUseMulti();

    public bool HaveEffectFlag(EffectFlag eEffectFlag) => (_flag & eEffectFlag) != 0;

    public void SetEffectFlag(EffectFlag eEffectFlag) => _flag |= eEffectFlag;

    public void ClearEffectFlag(EffectFlag eEffectFlag) => _flag &= ~eEffectFlag;

    /// <summary>An item's effect keeps the value that it was given.</summary>
    public bool NeedDynamicCalcEffectValue() => Source != EffectSource.Item;

    public bool NeedSaveEffect() => HaveEffectFlag(EffectFlag.NeedSave) && EffectTime >= AttributeConfig.EffectMinSaveTime;
}
