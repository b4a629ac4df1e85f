namespace Meridel;

// The shots of the attack. None is fired before all are built; a shoot event that comes earlier, while a template
// is still loading, is made up for as soon as the last one is there.
public sealed partial class AttackManager
{
    public const int MaxBullet = 8;

    /// <summary>A fire time beyond every clip.</summary>
    internal const float AllShots = 999;

    private readonly AttackBullet[] _bulletList = new AttackBullet[MaxBullet];
    private readonly List<string?> _lostShots = []; // bullet names that this life has complained of
    private float? _overdueTime; // the latest shoot event that found the shots not ready

    public bool IsAllBulletFired
    {
        get
        {
            foreach (var shot in _bulletList)
            {
                if (shot.FireTime >= 0 && !shot.HaveFire)
                    return false;
            }

            return true;
        }
    }

    /// <summary>There is a shot, and each is built or fired.</summary>
    public bool IsAllBulletReady()
    {
        var hasShot = false;
        foreach (var shot in _bulletList)
        {
            if (shot.FireTime < 0)
                continue;

            if (!shot.HaveFire && shot.BulletObj is null)
                return false;

            hasShot = true;
        }

        return hasShot;
    }

    public void FillBullet()
    {
        ClearBullet();
        if (_skill?.SubSkillData is not { } row)
            return;

        for (var i = 0; i < MaxBullet; i++)
        {
            var (damageId, bulletName, time) = row.Shot(i + 1);
            if (damageId <= 0 || string.IsNullOrEmpty(bulletName))
                continue;

            _bulletList[i].FireTime = time;
            BuildBulletbySkillData(_bulletList[i], bulletName, damageId, row);
        }
    }

    public void BuildBulletbySkillData(AttackBullet bullet, string? BulletName, int DamageId, SSkillDataSub SubSkillData)
    {
        if (string.IsNullOrEmpty(BulletName) || bullet.HaveFire)
            return;

        if (SubSkillData.NeedTarget && _target is null)
        {
            bullet.GiveUp(BulletName, "the skill needs a target");
            return;
        }

        AirBulletPool.CreateBullet(
            _agent, _target, _targetUnitId, BulletName, DamageId, SubSkillData.IDSkillSub, _bIsDeathSKill, bullet);
    }

    /// <summary>Fires the shots that are due up to this frame of the clip.</summary>
    public void FireBullet(float fireTime)
    {
        _skill?.StartCooldown();
        if (IsAllBulletReady())
            FireDueShots(fireTime);
        else if (!IsAllBulletFired)
            _overdueTime = MathF.Max(fireTime, _overdueTime ?? fireTime);
    }

    public void ClearBullet()
    {
        _overdueTime = null;
        foreach (var shot in _bulletList)
            shot.Clear();
    }

    internal void FireOverdueShots()
    {
        if (_overdueTime is not { } fireTime || !IsAllBulletReady())
            return;

        _overdueTime = null;
        if (Room.Current is { IsEnd: false })
            FireDueShots(fireTime);
    }

    /// <summary>Every attack would meet the same fault again; once is enough.</summary>
    internal void ReportLostShot(string? bulletName, string reason)
    {
        if (_lostShots.Contains(bulletName))
            return;

        _lostShots.Add(bulletName);
        Repo.LogError($"Shot \"{bulletName}\" of {_agent.Name} not built: {reason}");
    }

    private void FireDueShots(float fireTime)
    {
        var serial = _bulletList[0].Serial;
        foreach (var shot in _bulletList)
        {
            // The script of a projectile may have ended this attack and begun the next.
            if (_bulletList[0].Serial != serial)
                return;

            var isDue = shot.FireTime >= 0 && shot.FireTime - fireTime <= 1e-6f * shot.FireTime;
            if (isDue && !shot.HaveFire)
                shot.Fire();
        }
    }
}
