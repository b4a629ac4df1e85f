namespace Meridel;

/// <summary>The component of every projectile template. Its three hooks are there for scripts to replace.</summary>
public class LGC_Bullet : AirBullet
{
    public override void OnUpdateAfter() { }

    public override void OnTriggerAfter(Agent unit) { }

    public override void OnDiePre() { }
}
