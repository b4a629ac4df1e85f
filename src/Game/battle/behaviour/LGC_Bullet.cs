namespace Meridel;

/// <summary>A projectile.</summary>
public partial class LGC_Bullet : LGObject;
