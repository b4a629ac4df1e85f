namespace Meridel;

/// <summary>One shot of an attack: its projectile waits here from the beginning until its moment in the clip.</summary>
public sealed class AttackBullet
{
    private const float NoShot = -1;

    /// <summary>The frame of the clip that fires it; -1 = there is no shot.</summary>
    public float FireTime = NoShot;
    public bool HaveFire;
    /// <summary>Built and not yet fired.</summary>
    public AirBullet? BulletObj;

    /// <summary>Tells one attack from the next, for a projectile that comes late.</summary>
    internal int Serial;
    internal AttackManager? Owner;

    public bool IsValid => BulletObj is not null;

    public void Clear()
    {
        Serial++;
        HaveFire = false;
        FireTime = NoShot;
        TakeBullet()?.Release();
    }

    public void Fire()
    {
        // Firing may reach a script that ends the attack, so the slot is done with first.
        HaveFire = true;
        TakeBullet()?.BulletEnable();
    }

    internal void Receive(AirBullet bullet)
    {
        BulletObj = bullet;
        bullet.WaitIn(this);
        Owner?.FireOverdueShots();
    }

    /// <summary>There will be no projectile: the other shots must not wait for it.</summary>
    /// <param name="reason">What is wrong with the data; none when the battle itself has overtaken the shot.</param>
    internal void GiveUp(string? bulletName, string? reason = null)
    {
        FireTime = NoShot;
        if (reason is not null)
            Owner?.ReportLostShot(bulletName, reason);

        Owner?.FireOverdueShots();
    }

    /// <summary>The projectile went back to its pool without being fired, and may soon be somebody else's.</summary>
    internal void Lose(AirBullet bullet)
    {
        if (BulletObj != bullet)
            return;

        BulletObj = null;
        FireTime = NoShot;
    }

    private AirBullet? TakeBullet()
    {
        var bullet = BulletObj;
        BulletObj = null;
        return bullet;
    }
}
