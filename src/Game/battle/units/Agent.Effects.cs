/*
 * Plays the sounds and particles of clips and states on the unit, and takes down those particles
 * that must go with them. Clip events come in through OnAnimationEvent, states through
 * SetStatusEffect; both fill a request for ParticleManager, which answers through a callback with
 * the key of the new particle. The callback files that key in _animEffectList under its clip or
 * its state, and the end of either looks it up there. Since answers can come late, the callbacks
 * first check that the unit, or its state, is still there; sounds compare Life instead.
 */
using System.Globalization;

namespace Meridel;

/// <summary>A running particle effect that the unit has to end.</summary>
/// <param name="AnimName">The clip that started it; none for that of a state.</param>
/// <param name="BuffId">The state that it shows; -1 for that of a clip.</param>
public record struct AnimEffectNode(string? AnimName, int BuffId, uint KeyIndex);

// Sounds and particles that clips and states start on the unit.
public abstract partial class Agent
{
    private const int ShortestEffectName = 3; // tables say "-1" for none

    // Requests carry their number as an object; each is boxed once.
    private static readonly Dictionary<int, object> BoxedNumbers = [];

    /// <summary>The events that have fired in this life.</summary>
    public readonly Dictionary<AnimEvent, bool> AnimEventPlayed = [];

    /// <summary>
    /// An entry belongs either to a clip (name set, BuffId -1) or to a state (name null, BuffId
    /// above 0). Several entries may share a clip, but a state has one at most.
    /// </summary>
    private readonly List<AnimEffectNode> _animEffectList = [];
    /// <summary>
    /// States now on the unit, each held once. OnHudBuilt reads it too, to give a bar that is built
    /// late the icons it has missed.
    /// </summary>
    private readonly List<int> _heldStates = [];
    private EffectCreateAfterHandle? _onAddAnimEffect, _onAddStatusEffect;
    private ResCallBackHandle? _onCreateAudioPrefab;

    public void OnAnimationEvent(object? eventObject)
    {
        if (eventObject is not AnimEventRuntime fired)
        {
            Repo.LogError("Invalid AnimEventRuntime Object.");
            return;
        }

        if (fired.AnimEvent is not { } animEvent)
        {
            Repo.LogError("Invalid AnimEvent.");
            return;
        }

        // Noted before the switch, so that events of a type without a case count as played too.
        // ForgetLastLife empties the table for the next life.
        AnimEventPlayed[animEvent] = true;
        switch (animEvent.EventType)
        {
            case AnimEventType.PlayAudio: AddAudioByAnimation(animEvent, fired.AnimName); break;
            case AnimEventType.PlayEffect: AddEffectByAnimation(animEvent, fired.AnimName); break;
            case AnimEventType.EnterBreakPoint: _attackManager.Interruptible = false; break;
            case AnimEventType.LeaveBreakPoint: _attackManager.Interruptible = true; break;
            case AnimEventType.BulletShootPoint: _attackManager.FireBullet(animEvent.FireTime); break;
            case AnimEventType.EnableShadow: EnableShadow(); break;
        }
    }

    /// <summary>Empty here: scripts may put their own in its place.</summary>
    public void OnAnimationEnter(string? animName) { }

    public void OnAnimationExit(string? animName) => DelEffectByAnimation(animName);

    public bool IsAnimEventPlayed(AnimEvent animEvent) => AnimEventPlayed.ContainsKey(animEvent);

    public void AddEffectByAnimation(AnimEvent animEvent, string animName)
    {
        if (animEvent.EffectDataList is not { } effects)
            return;

        // Keeps a clip that is entered again from stacking its effects. One listed effect of the
        // clip is enough to skip the whole event; effects that are still loading, or that get no
        // callback below, are not listed and don't count.
        if (animEvent.FireType == AnimEventFireType.FireOnEnter && HasEffect(animName, buffId: -1))
            return;

        foreach (var effect in effects)
        {
            if (string.IsNullOrEmpty(effect.EffectPrefabName))
                continue;

            var request = RequestEffect(effect.EffectPrefabName, effect.EffectPlace, effect.BIsAssType, effect.EffectTime);
            request.PosOffset = effect.PosOffset;
            request.DirOffset = effect.DirOffset;

            var follows = effect.BIsAssType is ENUM_ASS_OBJ_TYPE.ASS_OBJ_TYPE_ALLWAY or ENUM_ASS_OBJ_TYPE.ASS_OBJ_TYPE_NO_ALLWAY;
            // These alone are filed, and so end with the clip in DelEffectByAnimation. The others
            // get no callback, and the exit of the clip leaves them alone.
            if (effect.IsDeathFollowAnmi && follows)
            {
                request.IsAnimEffect = true;
                request.HCreateAfterFun = _onAddAnimEffect ??= OnAddAnimEffect;
                request.CreateFunParam = animName;
            }

            ParticleManager.BuildParticle(request);
        }
    }

    public bool OnAddAnimEffect(object? param, uint keyIndex)
    {
        // The parameter is the clip name that the request carried. Duplicates are let in, since
        // one event can bring several effects for the same clip.
        if (param is not string animName || !this.Exists())
            return false;

        _animEffectList.Add(new AnimEffectNode(animName, -1, keyIndex));
        return true;
    }

    public void DelEffectByAnimation(string? animName)
    {
        if (!string.IsNullOrEmpty(animName))
            RemoveEffects(animName, buffId: -1);
    }

    /// <summary>A state has come or gone: so do its icon and its particles.</summary>
    public void SetStatusEffect(int buffId, bool isAdd)
    {
        // In the list -1 stands for a clip, so only ids above 0 pass as states.
        if (buffId <= 0)
            return;

        _hud?.SetStateEffect(buffId, isAdd);
        // Taken out on both paths. An add puts it back below, so a state that is added again is
        // still held once, and one removal is enough.
        _heldStates.Remove(buffId);
        if (!isAdd)
        {
            DelEffectByStatus(buffId);
            EffectModifier.Instance?.RecoveryMaterialForAgent(this, buffId, false);
        }
        else if (!_isReleased)
        {
            // Held before it is shown: OnAddStatusEffect refuses a particle whose state is not in
            // this list, however soon the callback comes.
            _heldStates.Add(buffId);
            ShowState(buffId);
        }
    }

    /// <summary>False stops the effect: it has no end of its own, and its state may have ended while it was loading.</summary>
    public bool OnAddStatusEffect(object? param, uint keyIndex)
    {
        if (param is not IConvertible number || _isReleased)
            return false;

        var buffId = number.ToInt32(CultureInfo.InvariantCulture);
        // Say state 7 is added twice before its particle has loaded: the first answer is filed,
        // the second finds it and returns false. If state 7 has been removed in the meantime, both
        // are refused.
        if (!_heldStates.Contains(buffId) || HasEffect(animName: null, buffId))
            return false;

        _animEffectList.Add(new AnimEffectNode(null, buffId, keyIndex));
        return true;
    }

    public void DelEffectByStatus(int buffId)
    {
        if (buffId > 0)
            RemoveEffects(animName: null, buffId);
    }

    public void DelAllEffect()
    {
        while (_animEffectList.Count > 0)
            RemoveEffectAt(_animEffectList.Count - 1);
    }

    public void AddAudioByAnimation(AnimEvent animEvent, string animName)
    {
        if (string.IsNullOrEmpty(animEvent.AudioPrefabName) || GameSetting.Instance.PauseSound)
            return;

        // While mIsPrepareObj is set, the birth clip stays silent; other clips are still heard.
        if (mIsPrepareObj && animName == _animSet.GetBornAnim())
            return;

        _onCreateAudioPrefab ??= OnCreateAudioPrefab;
        NewPool.AudioPrefab?.BuildObj(animEvent.AudioPrefabName, _onCreateAudioPrefab, Boxed(Life), Node.Position, Node.Rotation);
    }

    /// <summary>The sound follows the unit. One that was asked for in another life stays where that was.</summary>
    public void OnCreateAudioPrefab(EngineObject? prefabObj, object? paramObjs, LGObject? logic)
    {
        // A sound asked for in life 4 and built after Release has raised Life to 5 gets null for
        // its target. A parameter that is no int counts as in time.
        var isLate = paramObjs is int life && life != Life;
        (prefabObj as Node)?.Get<AudioBase>()?.SetTarget(isLate ? null : Node);
    }

    private void ShowState(int buffId)
    {
        if (TableTool.GetSkillDataDamage(buffId) is not { } state)
            return;

        // The scene may have an effect for this very kind of unit.
        var isShown = false;
        EffectModifier.Instance?.SetupEffectForAgent(this, state.IDDamage, out isShown);
        // An effect from the scene replaces the state's own particle. Otherwise the name needs
        // three characters: "-1" has two and is turned away, as are null and empty names.
        if (isShown || state.StatusEffectName is not { Length: >= ShortestEffectName } name)
            return;

        var request = RequestEffect(name, (ENUM_SING_PLACE)state.SingPlace, ENUM_ASS_OBJ_TYPE.ASS_OBJ_TYPE_ALLWAY, seconds: -1);
        request.HCreateAfterFun = _onAddStatusEffect ??= OnAddStatusEffect;
        request.CreateFunParam = Boxed(buffId);
        ParticleManager.BuildParticle(request);
    }

    /// <summary>
    /// Fills in what clips and states have in common. The caller adds the callback and its
    /// parameter when the particle has to be filed.
    /// </summary>
    private SParticleInfo RequestEffect(string name, ENUM_SING_PLACE place, ENUM_ASS_OBJ_TYPE attachment, float seconds)
    {
        var request = SParticleInfo.Create();
        request.ParticleObjName = name;
        request.ESingPlace = place;
        request.BIsAssType = attachment;
        request.FlifeTime = seconds;
        request.Ower = Node;
        request.OwerAgent = this;
        request.OwerUnitId = UnitId;
        request.RelationType = GetRelationType();
        return request;
    }

    /// <summary>All that clips, states and the scene have put on the unit.</summary>
    private void RemoveAttachedLooks()
    {
        DelAllEffect();
        EffectModifier.Instance?.RecoveryMaterialForAgent(this, -1, true);
        MaterialModifier.Instance?.ResetMaterialForAgent(this);
    }

    private bool HasEffect(string? animName, int buffId) => LastEffect(animName, buffId) >= 0;

    private void RemoveEffects(string? animName, int buffId)
    {
        // Searches anew after each removal, since the indices may have shifted, until LastEffect
        // gives -1.
        while (LastEffect(animName, buffId) is >= 0 and var index)
            RemoveEffectAt(index);
    }

    /// <summary>
    /// Both parts must match, and a null name is a value here, not a wildcard: (null, 7) finds the
    /// entry of state 7 but no clip's.
    /// </summary>
    private int LastEffect(string? animName, int buffId)
    {
        var index = _animEffectList.Count - 1;
        while (index >= 0 && (_animEffectList[index].BuffId != buffId || _animEffectList[index].AnimName != animName))
            index--;

        return index;
    }

    private void RemoveEffectAt(int index)
    {
        // Read before RemoveAt, which drops the entry that holds it.
        var key = _animEffectList[index].KeyIndex;
        _animEffectList.RemoveAt(index);
        ParticleManager.RemoveElem(key);
    }

    private static object Boxed(int number)
    {
        // One table serves all units, for life numbers and state ids alike. The callbacks only
        // read the value, so both uses can share the box of an equal number.
        if (!BoxedNumbers.TryGetValue(number, out var box))
            BoxedNumbers.Add(number, box = number);

        return box;
    }
}
