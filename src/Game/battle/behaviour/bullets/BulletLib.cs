/*
 * Holds the data that describes a kind of projectile, the effects on the units it hits, and the
 * enums for its choices. The pool picks a template by HitType and BIsRenderMesh, and the
 * projectile reads the rest during its life. As a definition is shared, changing a field changes
 * it for all its users; CloneTo fills a separate copy for one that needs its own values. A new
 * field has to be added to CloneTo as well, or copies keep its default.
 */
namespace Meridel;

/// <summary>What a kind of projectile is like. All projectiles of its name share it.</summary>
public sealed class BulletLib : DataAsset
{
    /// <summary>
    /// A BULLET_ATTACK_TYPE_FAKE projectile is dropped before it is set up if its target has become
    /// another unit.
    /// </summary>
    [UseAliasName] public ENUM_BULLET_ATTACK_TYPE AttackType = ENUM_BULLET_ATTACK_TYPE.BULLET_ATTACK_TYPE_GENUINE;

    // Where it starts, and how it is turned.
    [UseAliasName] public ENUM_BULLET_FLIGHT_MODE FlightMode;
    /// <summary>
    /// Without an initializer this starts as the first enum value, the attacker.
    /// </summary>
    [UseAliasName] public ENUM_BULLET_BLAST_OFF_POINT BlastOffPoint;
    [UseAliasName] public ENUM_SING_PLACE BlastOffPointPlace;
    public Vector3 BlastOffPointOffset;
    [UseAliasName] public ENUM_POS_BY_SELF OffsetBySelf;
    public bool Missile;
    public Vector3 Angle;
    /// <summary>Flies level.</summary>
    public bool bIsParallelFly = true;
    [UseAliasName] public ENUM_POS_BY_SELF SelfDirBySelf;
    public Vector3 SelfDir;

    public float Range = 1;
    /// <summary>Height of the arc, as a share of the range.</summary>
    public float ParabolaParam;
    /// <summary>Metres per second.</summary>
    public float Speed = 1;

    // What it touches.
    [UseAliasName] public ENUM_BULLET_HIT_TYPE HitType;
    public float Radius = 0.5f;
    public float Height = 1;
    public Vector3 ColliderSize = Vector3.One;
    public Vector3 CenterPos;

    /// <summary>Seconds that one which does not fly lasts.</summary>
    public float Duration = 1;
    /// <summary>Seconds before it may hit the same unit again.</summary>
    public float AttackFrameGap = 1;
    public int HitNum = 1;
    public bool RepetitiousHit = true;

    // Whom it hits.
    public bool IsEnemy = true;
    /// <summary>
    /// At their defaults these flags name enemies only, of all four kinds below.
    /// </summary>
    public bool IsNeutral;
    public bool IsFriend;
    public bool IsSelf;
    public bool IsAtkHuman = true;
    public bool IsAtkMachine = true;
    public bool IsAtkMonster = true;
    public bool IsAtkBuilding = true;
    public bool KillAfterDoAttack;

    // Effects, by name.
    public UnitBeHitEffect UnitBeHitEffectObj = new();
    /// <summary>
    /// An empty effect name means that no such effect is requested.
    /// </summary>
    public string MovingEffectName = "";
    /// <summary>
    /// Whether the moving effect ends with the projectile; the trail does so whatever is set here.
    /// </summary>
    public bool MovingEffectDis = true;
    public string AutoDieEffectName = "";
    public string TrailEffectName = "";

    // Projectiles that it lets loose where it hits and where it dies.
    public int MoveCreateBulletId;
    /// <summary>
    /// Null or empty lets nothing loose, as the pool refuses a request without a name.
    /// </summary>
    public string? AttackCreateBulletName;
    public int AttackCreateDamageId;
    public string? DieCreateBulletName;
    /// <summary>
    /// The switch for the projectile at the end: Release asks for one only if this is above 0 and
    /// the projectile had been fired. At the default 0 the name is not looked at.
    /// </summary>
    public int DieCreateDamageId;
    /// <summary>It may hit whom the projectiles have hit that let it loose.</summary>
    public bool IsAttackParentObj;

    /// <summary>Module below "Game.Bullet.".</summary>
    public string ScriptFile = "";
    /// <summary>
    /// Selects the template with a mesh, so a sphere uses "Bullet_Sphere_Mesh" instead of
    /// "Bullet_Sphere".
    /// </summary>
    public bool BIsRenderMesh;
    [UseAliasName] public DeathType DeathType;

    /// <summary>
    /// Overwrites each field of an existing object and returns false only when there is none.
    /// </summary>
    public bool CloneTo(BulletLib? to)
    {
        if (to is null)
            return false;

        // Enums, numbers, vectors and strings can be assigned directly; changing one in the copy
        // later leaves the source as it is.
        to.AttackType = AttackType;
        to.FlightMode = FlightMode;
        to.BlastOffPoint = BlastOffPoint;
        to.BlastOffPointPlace = BlastOffPointPlace;
        to.BlastOffPointOffset = BlastOffPointOffset;
        to.OffsetBySelf = OffsetBySelf;
        to.Missile = Missile;
        to.Angle = Angle;
        to.bIsParallelFly = bIsParallelFly;
        to.SelfDirBySelf = SelfDirBySelf;
        to.SelfDir = SelfDir;
        to.Range = Range;
        to.ParabolaParam = ParabolaParam;
        to.Speed = Speed;
        to.HitType = HitType;
        to.Radius = Radius;
        to.Height = Height;
        to.ColliderSize = ColliderSize;
        to.CenterPos = CenterPos;
        to.Duration = Duration;
        to.AttackFrameGap = AttackFrameGap;
        to.HitNum = HitNum;
        to.RepetitiousHit = RepetitiousHit;
        to.IsEnemy = IsEnemy;
        to.IsNeutral = IsNeutral;
        to.IsFriend = IsFriend;
        to.IsSelf = IsSelf;
        to.IsAtkHuman = IsAtkHuman;
        to.IsAtkMachine = IsAtkMachine;
        to.IsAtkMonster = IsAtkMonster;
        to.IsAtkBuilding = IsAtkBuilding;
        to.KillAfterDoAttack = KillAfterDoAttack;
        to.MovingEffectName = MovingEffectName;
        to.MovingEffectDis = MovingEffectDis;
        to.AutoDieEffectName = AutoDieEffectName;
        to.TrailEffectName = TrailEffectName;
        to.MoveCreateBulletId = MoveCreateBulletId;
        to.AttackCreateBulletName = AttackCreateBulletName;
        to.AttackCreateDamageId = AttackCreateDamageId;
        to.DieCreateBulletName = DieCreateBulletName;
        to.DieCreateDamageId = DieCreateDamageId;
        to.IsAttackParentObj = IsAttackParentObj;
        to.ScriptFile = ScriptFile;
        to.BIsRenderMesh = BIsRenderMesh;
        to.DeathType = DeathType;
        // This one is an object, so its contents are copied into the target's own. Assigning the
        // reference would let a change in the copy reach the shared definition.
        UnitBeHitEffectObj.CopyTo(to.UnitBeHitEffectObj ??= new UnitBeHitEffect());
        return true;
    }
}

/// <summary>The effect on a unit that was hit.</summary>
public sealed class UnitBeHitEffect
{
    public string EffctObjName = "";
    public string MachineEffctObjName = "";
    public string BuildingEffctObjName = "";
    [UseAliasName] public ENUM_SING_PLACE eSingPlace = ENUM_SING_PLACE.SING_PLACE_HIT_POS_1;
    [UseAliasName] public ENUM_ASS_OBJ_TYPE bIsAssType;

    /// <summary>
    /// There is no fallback: a machine with an empty MachineEffctObjName shows no hit effect, even
    /// if EffctObjName is set.
    /// </summary>
    internal string NameFor(TsObjType kind) => kind switch
    {
        TsObjType.CtMachine => MachineEffctObjName,
        TsObjType.CtBuilding => BuildingEffctObjName,
        _ => EffctObjName,
    };

    /// <summary>
    /// A field added to this class must be copied here too, since CloneTo relies on it.
    /// </summary>
    internal void CopyTo(UnitBeHitEffect to)
    {
        to.EffctObjName = EffctObjName;
        to.MachineEffctObjName = MachineEffctObjName;
        to.BuildingEffctObjName = BuildingEffctObjName;
        to.eSingPlace = eSingPlace;
        to.bIsAssType = bIsAssType;
    }
}

/// <summary>
/// Numbered by position from 0, so a value inserted in between shifts those after it, and any
/// number stored for them would then mean another type.
/// </summary>
public enum ENUM_BULLET_ATTACK_TYPE
{
    [AliasName("Direct attack")] BULLET_ATTACK_TYPE_DIRECTTISSIMA,
    [AliasName("Fake bullet")] BULLET_ATTACK_TYPE_FAKE,
    [AliasName("Real bullet")] BULLET_ATTACK_TYPE_GENUINE,
    [AliasName("Trap")] BULLET_ATTACK_TYPE_TRAP,
    [AliasName("Following")] BULLET_ATTACK_TYPE_FOLLOW,
    [AliasName("Self-guided")] BULLET_ATTACK_TYPE_SELF,
    [AliasName("Script-controlled real bullet")] BULLET_ATTACK_TYPE_SELF_BOMB,
    [AliasName("Script-controlled fake bullet")] BULLET_ATTACK_TYPE_SELF_FAKE,
}

public enum ENUM_BULLET_FLIGHT_MODE
{
    [AliasName("Straight line")] BULLET_FLIGHT_MODE_BEELINE,
    [AliasName("Parabola")] BULLET_FLIGHT_MODE_PARABOLA,
    [AliasName("Sliding along the ground")] BULLET_FLIGHT_MODE_SLIDE,
}

public enum ENUM_BULLET_BLAST_OFF_POINT
{
    [AliasName("Attacker")] BULLET_BLAST_OFF_POINT_ATTACKER,
    [AliasName("Target point")] BULLET_BLAST_OFF_POINT_DEST,
}

/// <summary>
/// TemplateOf knows the first three shapes. For BULLET_HIT_TYPE_BOWED it returns null, so the
/// request is dropped and its slot, if any, gives up the shot.
/// </summary>
public enum ENUM_BULLET_HIT_TYPE
{
    [AliasName("Box")] BULLET_HIT_TYPE_OBLONG,
    [AliasName("Sphere")] BULLET_HIT_TYPE_SPHERE,
    [AliasName("Cylinder")] BULLET_HIT_TYPE_COLUMN,
    [AliasName("Sector")] BULLET_HIT_TYPE_BOWED,
}

/// <summary>
/// Relative comes first, and is therefore what OffsetBySelf and SelfDirBySelf start with.
/// </summary>
public enum ENUM_POS_BY_SELF
{
    [AliasName("Relative")] POS_BY_SELF_IS,
    [AliasName("World")] POS_BY_WORLD_IS,
}
