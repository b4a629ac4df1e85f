/*
 * Turns a request into a projectile in two stages. The Create methods check the request and fill a
 * SAirBulletInit record, which OnBuildBullet hands to the spawn pool along with the callback.
 * OnCreateBullet then gets the node, perhaps frames later, so it checks with IsOvertaken whether
 * the projectile is still wanted before setting it up. A shot of an attack goes to its
 * AttackBullet slot, and others are fired at once. Where a request fails, Drop returns the record
 * and tells the slot, because the attack's other shots may be waiting for it.
 */
using static Meridel.ENUM_BULLET_HIT_TYPE;

namespace Meridel;

/// <summary>
/// Builds projectiles: the shots of an attack, and those that another projectile lets loose where it hits or ends.
/// The object comes at once from the spawn pool, or frames later when its template must be loaded; by then the attack
/// may be over and the units may be others.
/// </summary>
public static class AirBulletPool
{
    /// <summary>
    /// Stored in BulletBuildPoint of the record.
    /// </summary>
    private const int FromAttack = 0, FromHit = 1, FromEnd = 2;

    /// <summary>
    /// One delegate serves all requests; what differs between them travels in the record.
    /// </summary>
    private static readonly ResCallBackHandle Built = OnCreateBullet;

    /// <summary>The projectile waits in the slot until that is fired.</summary>
    public static void CreateBullet(
        Agent? attacker, Agent? target, int targetUnitId, string? bulletName, int damageId, int subSkillId,
        bool isDeathSkill, AttackBullet? shot)
    {
        if (shot?.BulletObj is { } former)
        {
            // Emptied before the release: Release calls Lose on the slot, which would otherwise
            // still find its projectile there and set FireTime to -1, cancelling the shot that is
            // now being built.
            shot.BulletObj = null;
            former.Release();
        }

        // Null for an empty name, a missing attacker or an unknown definition.
        if (Request(FromAttack, attacker, target, targetUnitId, bulletName, damageId, subSkillId, null) is not { } record)
        {
            shot?.GiveUp(bulletName, "there is no such bullet");
            return;
        }

        record.bIsDeathSkill = isDeathSkill;
        record.AttackBulletObj = shot;
        // Needed before OnBuildBullet sets it again, because Drop compares it with the slot's
        // serial and would otherwise not tell the slot.
        record.ShotSerial = shot?.Serial ?? 0;
        if (HasLostTarget(record, "Disabled"))
            Drop(record);
        else
            OnBuildBullet(record.sBulletData, record);
    }

    public static void CreateBeHitBullet(
        Agent? attacker, Agent? target, int targetUnitId, string? bulletName, int damageId, int subSkillId,
        Dictionary<int, BulletHit>? alreadyHit)
    {
        if (Request(FromHit, attacker, target, targetUnitId, bulletName, damageId, subSkillId, alreadyHit) is { } record)
            OnBuildBullet(record.sBulletData, record);
    }

    /// <summary>
    /// Release calls this before Clear, while the ending projectile still has its hits and
    /// positions; the record takes copies of them.
    /// </summary>
    public static void CreateDieBullet(
        Agent? attacker, Agent? target, int targetUnitId, string? bulletName, int damageId, int subSkillId,
        Dictionary<int, BulletHit>? alreadyHit, Vector3 beginPos, Vector3 deathPos, Vector3 destPos)
    {
        if (Request(FromEnd, attacker, target, targetUnitId, bulletName, damageId, subSkillId, alreadyHit) is not { } record)
            return;

        record.m_vPos = beginPos;
        record.m_vLastDeathPos = deathPos;
        record.m_vDestPos = destPos;
        OnBuildBullet(record.sBulletData, record);
    }

    /// <summary>Takes the record over.</summary>
    public static void OnBuildBullet(BulletLib? definition, SAirBulletInit? record)
    {
        if (definition is null || record is null)
            return;

        record.sBulletData = definition;
        // The state at the time of asking, for IsOvertaken to compare. If the slot has serial 3
        // now and the attack is cleared while the template loads, the slot stands at 4 and the
        // late projectile is dropped.
        record.AttackerLife = record.aAttackerAgent?.Life ?? 0;
        record.ShotSerial = record.AttackBulletObj?.Serial ?? 0;
        if (TemplateOf(definition) is not { } template)
            Drop(record, "no template has its shape");
        else if (NewPool.Bullet is { } pool)
            pool.BuildObj(template, Built, record);
        else
            Drop(record);
    }

    public static void OnCreateBullet(EngineObject? prefabObj, object? paramObjs, LGObject? _In_LgObject)
    {
        if (paramObjs is not SAirBulletInit record)
            return;

        // The spawn pool has said why there is none.
        if (prefabObj is not Node node)
        {
            Drop(record);
            return;
        }

        var bullet = _In_LgObject as AirBullet ?? node.Get<LGC_Bullet>();
        if (bullet is null || record.sBulletData is not { } definition || IsOvertaken(record))
        {
            // Being overtaken is no mistake in the data, so only the missing component is given as
            // a reason to report.
            NewPool.Bullet?.Release(node);
            Drop(record, bullet is null ? "its template has no LGC_Bullet" : null);
            return;
        }

        Equip(node, definition.HitType);
        // Release leaves bIsRelease set, and Clear resets it; without this the check of Released
        // below would reject a reused projectile. It also raises _life, so code still running for
        // the former life notices.
        bullet.Clear();
        bullet.InitLib(definition, record.targetUnitId);
        node.Tag = CGameObjectTag.TagBullet;
        bullet.Init(record);
        // Init can end the projectile. Release has then returned the node already, so only the
        // record is left to give back.
        if (bullet.Released)
        {
            Drop(record, "it cannot be placed");
            return;
        }

        // Read before the record goes back, since it may then serve another request. It goes back
        // before firing, which can run a script that asks for more projectiles.
        var shot = record.AttackBulletObj;
        SAirBulletInit.Delete(record);
        if (shot is null)
            bullet.BulletEnable();
        else
            shot.Receive(bullet);
    }

    /// <summary>The name below "AllPrefabs/Other/Bullet/".</summary>
    internal static string? TemplateOf(BulletLib definition) => definition.HitType switch
    {
        BULLET_HIT_TYPE_OBLONG => definition.BIsRenderMesh ? "Bullet_Oblong_Mesh" : "Bullet_Oblong",
        BULLET_HIT_TYPE_SPHERE => definition.BIsRenderMesh ? "Bullet_Sphere_Mesh" : "Bullet_Sphere",
        BULLET_HIT_TYPE_COLUMN => definition.BIsRenderMesh ? "Bullet_Column_Mesh" : "Bullet_Column",
        _ => null,
    };

    /// <summary>
    /// The caller owns the record it gets, and must pass it on to OnBuildBullet or Drop.
    /// </summary>
    private static SAirBulletInit? Request(
        int origin, Agent? attacker, Agent? target, int targetUnitId, string? bulletName, int damageId, int subSkillId,
        Dictionary<int, BulletHit>? alreadyHit)
    {
        if (string.IsNullOrEmpty(bulletName) || attacker is null)
            return null;

        if (ResourceLoadManager.Instance.GetBullet(bulletName) is not { } definition)
            return null;

        var record = SAirBulletInit.Create();
        record.BulletBuildPoint = origin;
        record.m_BulletName = bulletName;
        record.sBulletData = definition;
        record.aAttackerAgent = attacker;
        record.aBeAttackerAgent = target;
        record.targetUnitId = targetUnitId;
        record.m_dwSkillUnitID = subSkillId;
        record.m_dwSkillDamageID = damageId;
        if (alreadyHit is not null)
            CopyHits(alreadyHit, record.m_listAlreadyHitInFather);

        return record;
    }

    /// <summary>
    /// Adds to what the target holds; an id found in both takes the incoming hit.
    /// </summary>
    internal static void CopyHits(Dictionary<int, BulletHit> from, Dictionary<int, BulletHit> to)
    {
        foreach (var (id, hit) in from)
            to[id] = hit;
    }

    /// <summary>While the template was loading, the battle went on without this projectile.</summary>
    private static bool IsOvertaken(SAirBulletInit record)
    {
        // A living attacker is not enough: the object may have been reused, which shows in a
        // changed Life.
        if (record.aAttackerAgent is { } attacker && (!attacker.Exists() || attacker.Life != record.AttackerLife))
            return true;

        if (record.AttackBulletObj is { } shot)
        {
            // A shot of a death skill is still wanted after its attacker has died. This test
            // concerns shots of an attack only; what a hit or an end lets loose outlasts the
            // attacker's death, as long as its object remains in the same life.
            var diedFirst = record.aAttackerAgent is { IsAlive: false } && !record.bIsDeathSkill;
            if (diedFirst || shot.Serial != record.ShotSerial)
                return true;
        }

        return HasLostTarget(record, "Release");
    }

    /// <summary>A projectile that can hit nobody but its target is of no use once that has become another unit.</summary>
    private static bool HasLostTarget(SAirBulletInit record, string consequence)
    {
        if (record.sBulletData?.AttackType != ENUM_BULLET_ATTACK_TYPE.BULLET_ATTACK_TYPE_FAKE)
            return false;

        // The object is the same but may now stand for another unit: asked for unit 12 and now
        // holding 15, the target is lost. A request without a target has none to lose.
        if (record.aBeAttackerAgent is not { } target || target.UnitId == record.targetUnitId)
            return false;

        if (Repo.IsFight)
            Repo.LogWarning($"Target {target.UnitId} Changed Bullet {consequence}, (new is {record.targetUnitId})");

        return true;
    }

    /// <summary>No projectile comes of this request; an attack that still waits for it goes on without.</summary>
    private static void Drop(SAirBulletInit record, string? reason = null)
    {
        var name = record.m_BulletName;
        // If the serial has moved on, the slot belongs to a later attack, and GiveUp would cancel
        // the shot of that one. A request without a slot also yields null here.
        var shot = record.AttackBulletObj?.Serial == record.ShotSerial ? record.AttackBulletObj : null;
        SAirBulletInit.Delete(record);
        shot?.GiveUp(name, reason);
    }

    /// <summary>The volumes are of size 1; the projectile scales its node.</summary>
    private static void Equip(Node node, ENUM_BULLET_HIT_TYPE shape)
    {
        if (node.Get<Body>() is null)
            node.Add<Body>();

        // Volumes stay on the node when it is reused. That fits, because no template name is
        // shared by two hit types.
        if (node.Get<Volume>() is not null)
            return;

        switch (shape)
        {
            case BULLET_HIT_TYPE_OBLONG:
                node.Add<BoxVolume>().Size = Vector3.One;
                break;
            case BULLET_HIT_TYPE_SPHERE:
                node.Add<SphereVolume>().Radius = 0.5f;
                break;
            case BULLET_HIT_TYPE_COLUMN:
                // Height is 2 here while the diameter is 1, so scaling to a wanted height has to
                // start from 2.
                var capsule = node.Add<CapsuleVolume>();
                capsule.Radius = 0.5f;
                capsule.Height = 2;
                break;
        }
    }
}
