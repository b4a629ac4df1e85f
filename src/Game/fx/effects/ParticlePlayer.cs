/*
 * Runs one effect: it takes over a request's settings, drives the emitters below the effect's
 * object, counts down its life and gives object and player back. ParticleManager calls
 * CreateParticlePlayer, then Play, then Step after each frame. Step deals with pauses, fading out
 * and lost owners before it asks whether the effect is over, and otherwise lets it follow. IsDone,
 * Stop and Step all finish through End, which reports to OnOver; ForceRemove only gives back the
 * object. The key ties the player to the manager's registry and changes when the player is used
 * again.
 */
using System.Collections;

namespace Meridel;

/// <summary>One effect from its start to its end, at which object and player go back to their pools.</summary>
public partial class ParticlePlayer : NewObject
{
    public const string AFFIX_NAME_CLONE = "(Clone)";

    private const float Endless = -1, ShortestLife = 0.0001f;

    public delegate void ParticleOnOver();

    /// <summary>Called once, when the effect ends.</summary>
    public ParticleOnOver? OnOver;

    /// <summary>
    /// 0 while no effect is registered. The manager compares it with the key in its list, so an old
    /// entry is seen as a gap even when the pool has handed this player out again.
    /// </summary>
    internal uint _keyIndex;

    /// <summary>The unit or projectile itself, where the effect may sit on one of its bones.</summary>
    internal Node? _wholeOwner;
    internal AirBullet? _OwnerAirBullet;

    private readonly List<Emitter> _ChildParticleArray = new(8);
    /// <summary>
    /// _ower is what the effect sits on and may become a bone; _wholeOwner starts out the same and
    /// stays the unit or projectile.
    /// </summary>
    private Node? _particleObject, _ower;
    private string _particleObjectName = ""; // as it was asked for, and counted
    private Agent? _OwerAgent;
    private int _OwerUnitId = -1;
    private BeamExList? _BeamEffectList;
    private string? _AnimName;
    private float _lifeTime = Endless;
    private bool _IsDisWithParent, _IsAnimEffect, _IsHitEffect, _IsRecycleZeroParticle;
    private bool _isDone, _bIsDeActive, _bIsPaused;

    /// <summary>Seconds left; -1 = endless.</summary>
    public float LifeTime { get => _lifeTime; set => _lifeTime = value; }

    /// <summary>What <see cref="ParticleManager.StopParticle"/> was given.</summary>
    public float DeadTime { get; set; } = -1;

    public Node? ThisTransform => _particleObject;

    /// <summary>Setting it ends the effect; the player then belongs to its pool.</summary>
    public bool IsDone
    {
        get => _isDone;
        // Only the change from false to true runs End, so ending an ended effect does nothing
        // more.
        set
        {
            if (value && !_isDone)
                End();
            else
                _isDone = value;
        }
    }

    public static ParticlePlayer Create() => NewObjectPoolManager.Instance.ParticlePlayerPool.GetObject();

    public static void Delete(ParticlePlayer? player) => NewObjectPoolManager.Instance.ParticlePlayerPool.ReturnObject(player);

    public override void Init() => Clear();

    /// <summary>
    /// _headBlone and _objHeight are assigned only for some places, so they depend on this reset.
    /// Fields left out here, such as _DirOffset and _follows, are assigned anew by every set-up.
    /// </summary>
    public override void Clear()
    {
        _BeamEffectList?.ClearAgentTarget();
        _BeamEffectList = null;
        _ChildParticleArray.Clear();
        OnOver = null;
        _keyIndex = 0;
        _particleObject = _ower = _wholeOwner = _headBlone = null;
        _OwerAgent = null;
        _OwerUnitId = -1;
        _OwnerAirBullet = null;
        _AnimName = null;
        _lifeTime = Endless;
        DeadTime = -1;
        _IsDisWithParent = _IsAnimEffect = _IsHitEffect = _IsRecycleZeroParticle = false;
        _isDone = _bIsDeActive = _bIsPaused = false;
        _bIsAssType = ENUM_ASS_OBJ_TYPE.ASS_OBJ_TYPE_NONE;
        _eSingPlace = ENUM_SING_PLACE.SING_PLACE_ANY_BONE_INDEX_BEGIN;
        _PosOffset = Vector3.Zero;
        _objHeight = 0;
    }

    /// <summary>False without an object, and when the projectile that asked has asked for something else since.</summary>
    public bool CreateParticlePlayer(Node? particleObject, SParticleInfo info, uint pid)
    {
        // Both refusals come before any field is set; OnCreateParticle then gives back object,
        // player and request.
        if (!particleObject.Exists())
            return false;

        // The projectile may have been reused while the pool was building: a request stamped 12 is
        // refused if the projectile now carries 15.
        if (info._OwnerAirBullet.OrNull() is { } bullet && bullet.m_Count != info._AirBulletCount)
        {
            Repo.LogErrorFormat("子弹对象已被销毁，对应特效\"{0}\"不释放。[{1}/{2}/{3}]",
                particleObject.Name, bullet.m_Count, info._AirBulletCount, pid);
            return false;
        }

        _keyIndex = pid;
        _particleObject = particleObject;
        // Must come before beams and placing, which read the agent, the owner and the offsets from
        // the fields.
        Copy(info);
        _ChildParticleArray.Clear();
        // OnCreateParticle switches the object on only after this, so inactive emitters have to be
        // gathered too.
        particleObject.GetAllBelow(_ChildParticleArray, inactive: true);
        particleObject.Position = info.Inipos;
        // Any relation but Allied, the unset default included, gives the monsters' layer.
        particleObject.Layer = Layers.Number(info.RelationType == RelationType.Allied ? "Player" : "Monster");
        if (particleObject.Tag == CGameObjectTag.TagEffectBeam)
            AimBeams(particleObject.Get<BeamExList>());

        // Assigns position and rotation, on which the next two calls add their offsets; in the
        // other order the offsets could be overwritten.
        CalcInitEffectPos();
        ModifyRotation();
        ModifyPostion();
        return true;
    }

    /// <summary>Emits no more.</summary>
    public virtual void DeActive()
    {
        // Particles already in the air live on. With _IsRecycleZeroParticle, Step ends the effect
        // when their count reaches 0.
        _bIsDeActive = true;
        foreach (var emitter in _ChildParticleArray)
            emitter.Emitting = false;
    }

    /// <summary>Makes the object fit for its next use.</summary>
    public virtual void UnDeActive()
    {
        if (!_bIsDeActive)
            return;

        _bIsDeActive = false;
        foreach (var emitter in _ChildParticleArray)
        {
            emitter.Stop();
            // The object is pooled: without this its next user would get emitters that are
            // switched off.
            emitter.Emitting = true;
        }
    }

    /// <summary>Gives the object back.</summary>
    public virtual void DestoryPlayer()
    {
        var effect = _particleObject;
        // Emptied first, so that a later call cannot hand over the same object twice.
        _particleObject = null;
        if (NewPool.Particle is { } pool)
            pool.Release(effect);
        else
            effect?.SetParent(null);
    }

    public virtual void Pause()
    {
        foreach (var emitter in _ChildParticleArray)
            emitter.Pause();

        _bIsPaused = true;
    }

    public virtual void Play()
    {
        Resume();
        _bIsPaused = false;
    }

    public virtual void RePlay()
    {
        foreach (var emitter in _ChildParticleArray)
        {
            emitter.Time = 0;
            emitter.Play();
        }
    }

    public virtual void Resume()
    {
        foreach (var emitter in _ChildParticleArray)
            emitter.Play();
    }

    /// <summary>Ends the effect, at once or with its last particle.</summary>
    public virtual void Stop()
    {
        // OnOver is not called yet in this case; that waits for the Step which finds no particles
        // left.
        if (_IsRecycleZeroParticle)
        {
            DeActive();
            return;
        }

        foreach (var emitter in _ChildParticleArray)
            emitter.Stop();

        // Runs End, after which the player belongs to its pool: callers must not go on using it.
        IsDone = true;
    }

    public void RemoveParentObj()
    {
        // An effect bound to its owner is stopped by its next step, as HasLostItsCause finds no
        // owner.
        _ower = _wholeOwner = null;
        _particleObject?.SetParent(null);
    }

    /// <summary>Gives the object back, and tells nobody.</summary>
    public void ForceRemove()
    {
        // The registry is left alone, because RemoveAllElem is walking it and clears it
        // afterwards.
        OnOver = null;
        _ower = _wholeOwner = null;
        UnDeActive();
        DestoryPlayer();
    }

    /// <summary>An effect without emitters is never over.</summary>
    public bool IsOver()
    {
        foreach (var emitter in _ChildParticleArray)
        {
            if (emitter.IsAlive)
                return false;
        }

        return _ChildParticleArray.Count > 0;
    }

    public int GetParticleCount()
    {
        var count = 0;
        foreach (var emitter in _ChildParticleArray)
            count += emitter.Count;

        return count;
    }

    /// <summary>Forgets the projectile.</summary>
    public void ParticlesRunOver() => _OwnerAirBullet = null;

    public void OnParentBulletRelease(AirBullet cBullet)
    {
        if (cBullet == _OwnerAirBullet)
            _OwnerAirBullet = null;
    }

    /// <summary>Gives the object back after so many seconds, unless the effect has ended by then.</summary>
    public IEnumerator DestroyParticleObject(float time)
    {
        // Keys tell one use of the player from the next: if it was 7 and is 0 or 12 after the
        // wait, that effect has ended and the object is no longer this routine's to return.
        var key = _keyIndex;
        yield return Wait.Seconds(time);
        if (_keyIndex == key)
            DestoryPlayer();
    }

    /// <summary>What has no end of its own ends with its unit.</summary>
    internal void LoseOwner()
    {
        // Asked before RemoveParentObj, which forgets the owner. An effect with seconds left plays
        // them out where it is.
        var endsHere = _lifeTime <= 0 && IsUnit(_wholeOwner!);
        RemoveParentObj();
        if (endsHere)
            Stop();
    }

    /// <summary>After every frame.</summary>
    internal void Step(float seconds, bool isPaused)
    {
        // Acts only when the state changes, so emitters are not paused or started anew in every
        // frame.
        if (isPaused && !_bIsPaused)
            Pause();
        else if (!isPaused && _bIsPaused)
            Play();

        // During a pause no life is used up and nothing follows.
        if (isPaused)
            return;

        var isFadedOut = _bIsDeActive && _IsRecycleZeroParticle && GetParticleCount() <= 0;
        // An object that was destroyed or already given back also ends the effect, so its handler
        // is still told.
        if (isFadedOut || !_particleObject.Exists())
        {
            End();
            return;
        }

        // While it fades out, the effect neither follows its owner nor counts down.
        if (_bIsDeActive)
            return;

        // Lets go of an owner that is destroyed or switched off, before the check below that may
        // stop the effect for it.
        if (_ower is not null && !(_ower.Exists() && _ower.ActiveInTree))
            RemoveParentObj();

        if (HasLostItsCause() || HasRunOut(seconds))
            Stop();
        else if (_ower is not null && _follows && PlaceAgain())
            ModifyPostion();
    }

    private bool HasLostItsCause()
    {
        if (!_IsDisWithParent && !_IsAnimEffect)
            return false;

        // An animation's effect also ends when its agent no longer plays the clip. Once the agent
        // is gone, only the owner decides.
        return _ower is null || (_IsAnimEffect && _OwerAgent.Exists() && !_OwerAgent.AnimManager.IsPlaying(_AnimName ?? ""));
    }

    /// <summary>
    /// Counts down as it is asked, so it may run only once a step: 0.05 s in frames of 0.02 s
    /// leaves 0.03, 0.01, then -0.01, and the third step stops it. An endless effect lasts until no
    /// emitter is alive.
    /// </summary>
    private bool HasRunOut(float seconds) => _lifeTime > 0 ? (_lifeTime -= seconds) <= 0 : IsOver();

    private void Copy(SParticleInfo info)
    {
        _particleObjectName = info.ParticleObjName;
        // 0.0001 s or less, 0 included, counts as endless, so the emitters decide when it is over.
        _lifeTime = info.FlifeTime > ShortestLife ? info.FlifeTime : Endless;
        _ower = _wholeOwner = info.Ower.OrNull();
        _OwerAgent = info._OwerAgent;
        _OwerUnitId = info._OwerUnitId;
        _OwnerAirBullet = info._OwnerAirBullet;
        OnOver = info.OnOverFun;
        _IsDisWithParent = info.IsDisWithParent;
        _IsAnimEffect = info.IsAnimEffect;
        _AnimName = info.IsAnimEffect ? info.CreateFunParam as string : null;
        _IsHitEffect = info.IsHitEffect;
        _IsRecycleZeroParticle = info.IsRecycleZeroParticle;
        _isDone = _bIsPaused = false;
        _bIsAssType = info.BIsAssType;
        _eSingPlace = info.ESingPlace;
        _PosOffset = info.PosOffset;
        _DirOffset = info.DirOffset;
        IsUseSoleCenterEdge = info.IsUseSoleCenterEdge;
        SoleCenterEdge = info.SoleCenterEdge;
    }

    private void AimBeams(BeamExList? beams)
    {
        var attack = _OwerAgent.OrNull()?.AttackManager;
        // The last target serves when there is no current one; with neither, the beams are
        // switched off.
        var target = attack?.Target.OrNull() ?? attack?.LastTarget.OrNull();
        _BeamEffectList = beams;
        beams?.SetAgentTarget(target);
        beams?.Enable(target is not null);
    }

    private void End()
    {
        // Set before anything else, so a handler that sets IsDone again does not start a second
        // End.
        _isDone = true;
        // The key goes before the handler runs, so a lookup by it finds nothing. The list keeps a
        // gap until LateUpdate removes it.
        ParticleManager.SetInvalidKeIndex(_keyIndex);
        UnDeActive();
        if (_OwerUnitId != -1)
            ParticleManager.RemoveHitEffect(_particleObjectName, _OwerUnitId);

        ParticlesRunOver();
        _ower = _wholeOwner = null;
        var onOver = OnOver;
        OnOver = null;
        // If the handler throws, object and player still go back to their pools, and the exception
        // goes on to the caller.
        try
        {
            onOver?.Invoke();
        }
        finally
        {
            DestoryPlayer();
            _BeamEffectList?.ClearAgentTarget(); // a full pool does not clear
            Delete(this);
            _isDone = true; // until it is taken again: who still holds it must not end it twice
        }
    }
}
