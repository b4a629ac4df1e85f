/*
 * Switches the projectile's meshes as one group and asks ParticleManager for its effects.
 * RequestEffect fills in what all requests share, and ShowFlight, ShowHit and ShowEnd add the
 * rest. Flight effects report back through KeepEffect, which records their keys, and ClearEffects
 * uses these at the end of a life to detach them from the node. Hit and end effects leave no key
 * here.
 */
namespace Meridel;

// What is seen of it: its mesh, and the effects of its flight, its hits and its end.
public partial class AirBullet
{
    private readonly List<Drawable> _meshes = [];
    private readonly List<uint> _MoveEffectIndex = []; // keys of the effects that are fixed to it
    /// <summary>
    /// Created on first use and then shared by the flight effect requests of this object.
    /// </summary>
    private EffectCreateAfterHandle? _keepEffect;

    protected override void OnCreated() => Node.GetAllBelow(_meshes, inactive: true);

    private void ShowMeshes(bool isShown)
    {
        foreach (var mesh in _meshes)
            mesh.Enabled = isShown;
    }

    private void ShowFlight(BulletLib lib)
    {
        if (!string.IsNullOrEmpty(lib.MovingEffectName))
            Carry(lib.MovingEffectName, endsWithIt: lib.MovingEffectDis, fadesOut: false);

        if (!string.IsNullOrEmpty(lib.TrailEffectName))
            Carry(lib.TrailEffectName, endsWithIt: true, fadesOut: true);
    }

    private void Carry(string effectName, bool endsWithIt, bool fadesOut)
    {
        var request = RequestEffect(effectName);
        request.Ower = Node;
        request.BIsAssType = ENUM_ASS_OBJ_TYPE.ASS_OBJ_TYPE_ALLWAY;
        request.IsDisWithParent = endsWithIt;
        request.IsRecycleZeroParticle = fadesOut;
        request.HCreateAfterFun = _keepEffect ??= KeepEffect;
        ParticleManager.BuildParticle(request);
    }

    /// <summary>One that was still loading when the projectile ended is not shown.</summary>
    private bool KeepEffect(object? param, uint key)
    {
        if (bIsRelease)
            return false;

        _MoveEffectIndex.Add(key);
        return true;
    }

    private void ShowHit(UnitBeHitEffect effects, Agent unit)
    {
        var effectName = effects.NameFor(unit.GetObjectType());
        // AddHitEffect stands last, so it is asked only once there is a name and a unit to show it
        // on; when it returns false, no effect is requested.
        if (string.IsNullOrEmpty(effectName) || unit.Unit is null || !ParticleManager.AddHitEffect(effectName, unit.UnitId))
            return;

        var request = RequestEffect(effectName);
        request.Quaterniondir = Node.Rotation;
        request.ESingPlace = effects.eSingPlace;
        request.BIsAssType = effects.bIsAssType;
        request.IsUseSoleCenterEdge = IsUseSoleCenterEdge;
        if (IsUseSoleCenterEdge)
            request.SoleCenterEdge = m_vSoleCenterEdge;

        request.Ower = unit.Node;
        request.OwerAgent = unit;
        request.OwerUnitId = unit.UnitId;
        request.IsHitEffect = true;
        ParticleManager.BuildParticle(request);
    }

    private void ShowEnd(BulletLib lib)
    {
        // Sets no Ower: the request carries only the position the node has now, as the node is
        // about to serve another projectile.
        if (!string.IsNullOrEmpty(lib.AutoDieEffectName))
            ParticleManager.BuildParticle(RequestEffect(lib.AutoDieEffectName));
    }

    private SParticleInfo RequestEffect(string effectName)
    {
        var request = SParticleInfo.Create();
        request.ParticleObjName = effectName;
        request.Inipos = Node.Position;
        // Without an attacker the relation is RelationType.Count.
        request.RelationType = aAttackerAgent?.GetRelationType() ?? RelationType.Count;
        request.OwnerAirBullet = this;
        request.AirBulletCount = m_Count;
        return request;
    }

    /// <summary>The effects stay where they are, and end by their own rules.</summary>
    private void ClearEffects()
    {
        foreach (var key in _MoveEffectIndex)
            ParticleManager.RemoveParentObj(key);

        _MoveEffectIndex.Clear();
    }
}
