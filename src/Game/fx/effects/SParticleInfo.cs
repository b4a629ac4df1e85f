namespace Meridel;

/// <summary>Hears the key of a new effect. False ends the effect before it is seen.</summary>
public delegate bool EffectCreateAfterHandle(object? pParamObj, uint iKey);

/// <summary>A request for an effect. <see cref="ParticleManager.BuildParticle"/> takes it over and returns it to its pool.</summary>
public sealed class SParticleInfo : NewObject
{
    /// <summary>How many requests were ever made; projectiles stamp theirs with it.</summary>
    public static int MaxCount;

    public string ParticleObjName = "";
    public ENUM_ASS_OBJ_TYPE BIsAssType;
    /// <summary>Seconds; 0 or less: until its particles are gone.</summary>
    public float FlifeTime;
    public Vector3 Inipos;
    public Quaternion Quaterniondir;
    public Node? Ower;
    public ENUM_SING_PLACE ESingPlace;
    public ParticlePlayer.ParticleOnOver? OnOverFun;
    public EffectCreateAfterHandle? HCreateAfterFun;
    /// <summary>For the handler. An animation's effect has the clip's name here.</summary>
    public object? CreateFunParam;
    /// <summary>Along the owner's axes.</summary>
    public Vector3 PosOffset;
    /// <summary>Degrees about the effect's own axes.</summary>
    public Vector3 DirOffset;
    /// <summary>Ends when its owner goes away.</summary>
    public bool IsDisWithParent;
    /// <summary>Ends with its owner's clip.</summary>
    public bool IsAnimEffect;
    /// <summary>Was counted by <see cref="ParticleManager.AddHitEffect"/>.</summary>
    public bool IsHitEffect;
    /// <summary>Once stopped, it lets its particles live to their end.</summary>
    public bool IsRecycleZeroParticle;
    public RelationType RelationType;
    public Agent? _OwerAgent;
    public int _OwerUnitId;
    public AirBullet? _OwnerAirBullet;
    public int _AirBulletCount;
    /// <summary>Stands at <see cref="SoleCenterEdge"/>, whatever its owner does.</summary>
    public bool IsUseSoleCenterEdge;
    public Vector3 SoleCenterEdge;

    public SParticleInfo() => Clear();

    public Agent? OwerAgent { get => _OwerAgent; set => _OwerAgent = value; }
    public int OwerUnitId { get => _OwerUnitId; set => _OwerUnitId = value; }
    public AirBullet? OwnerAirBullet { get => _OwnerAirBullet; set => _OwnerAirBullet = value; }
    public int AirBulletCount { get => _AirBulletCount; set => _AirBulletCount = value; }

    public static SParticleInfo Create()
    {
        MaxCount++;
        return NewObjectPoolManager.Instance.SParticleInfoPool.GetObject();
    }

    public static void Delete(SParticleInfo? info) => NewObjectPoolManager.Instance.SParticleInfoPool.ReturnObject(info);

    public override void Init() => Clear();

    public override void Clear()
    {
        ParticleObjName = "";
        BIsAssType = ENUM_ASS_OBJ_TYPE.ASS_OBJ_TYPE_NONE;
        FlifeTime = -1;
        Inipos = PosOffset = DirOffset = SoleCenterEdge = Vector3.Zero;
        Quaterniondir = Quaternion.Identity;
        Ower = null;
        ESingPlace = ENUM_SING_PLACE.SING_PLACE_SOLE_CENTER;
        OnOverFun = null;
        HCreateAfterFun = null;
        CreateFunParam = null;
        IsDisWithParent = IsAnimEffect = IsHitEffect = IsRecycleZeroParticle = IsUseSoleCenterEdge = false;
        RelationType = RelationType.Count;
        _OwerAgent = null;
        _OwnerAirBullet = null;
        _OwerUnitId = _AirBulletCount = -1;
    }
}
