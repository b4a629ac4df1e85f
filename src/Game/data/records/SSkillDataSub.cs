namespace Meridel;

/// <summary>A skill at one level: whom it may hit, from where, and what it shoots.</summary>
public sealed class SSkillDataSub
{
    public int IDSkillSub { get; set; }
    public byte SkillType { get; set; }
    public float CoolDownTime { get; set; } // seconds of battle time
    public int IDName { get; set; }
    public string PrefabName { get; set; }
    public int IDIntro { get; set; }
    public string SkillIcon { get; set; }
    public string SkillGrayIcon { get; set; }
    public string WholeIcon { get; set; }
    public int SkillType1 { get; set; }
    public string SkillModify1 { get; set; }
    public int SkillType2 { get; set; }
    public string SkillModify2 { get; set; }
    public bool CanUseToEnemy { get; set; }
    public bool CanUseToNeutral { get; set; }
    public bool CanUseToFriend { get; set; }
    public bool NeedTarget { get; set; } // without one the skill is always in range
    public bool LookAtTarget { get; set; }
    public float AttackDistance { get; set; } // metres
    public string ActionName { get; set; } // the clip, whose events fire the shots

    // Shots: the row of "stateeffect" for what they hit, the bullet, and the value of the clip event that fires.
    public int IDDamage1 { get; set; }
    public string BulletName1 { get; set; }
    public float ShootTime1 { get; set; }
    public int IDDamage2 { get; set; }
    public string BulletName2 { get; set; }
    public float ShootTime2 { get; set; }
    public int IDDamage3 { get; set; }
    public string BulletName3 { get; set; }
    public float ShootTime3 { get; set; }
    public int IDDamage4 { get; set; }
    public string BulletName4 { get; set; }
    public float ShootTime4 { get; set; }
    public int IDDamage5 { get; set; }
    public string BulletName5 { get; set; }
    public float ShootTime5 { get; set; }
    public int IDDamage6 { get; set; }
    public string BulletName6 { get; set; }
    public float ShootTime6 { get; set; }
    public int IDDamage7 { get; set; }
    public string BulletName7 { get; set; }
    public float ShootTime7 { get; set; }
    public int IDDamage8 { get; set; }
    public string BulletName8 { get; set; }
    public float ShootTime8 { get; set; }

    /// <summary>Shots 1 to 8. One without damage or bullet does not exist.</summary>
    internal (int Damage, string Bullet, float Time) Shot(int number) => number switch
    {
        1 => (IDDamage1, BulletName1, ShootTime1),
        2 => (IDDamage2, BulletName2, ShootTime2),
        3 => (IDDamage3, BulletName3, ShootTime3),
        4 => (IDDamage4, BulletName4, ShootTime4),
        5 => (IDDamage5, BulletName5, ShootTime5),
        6 => (IDDamage6, BulletName6, ShootTime6),
        7 => (IDDamage7, BulletName7, ShootTime7),
        8 => (IDDamage8, BulletName8, ShootTime8),
        _ => (0, "", 0),
    };
}
