using System.Collections;
using System.Runtime.InteropServices;

namespace Meridel;

// Frame events lie in the clips, which all units of a model share, and come from the clip player.
// Enter and exit events are found here, by looking which clips play in each step after a change.
public sealed partial class AnimManager : IClipEvents
{
    private const string EventName = "OnAnimationEvent";

    /// <summary>The clips that have been given their frame events.</summary>
    private static readonly HashSet<Clip> _animClip = [];

    /// <summary>The entries of the extension whose clips this model has.</summary>
    private readonly List<(AnimExtensionData Entry, bool WasPlaying)> _watched = [];
    private readonly List<IClipEvents> _otherListeners = [];
    private AnimExtension? _animExtension;
    private int? _seenChanges; // of the player

    public static void ClearAnimClip() => _animClip.Clear();

    /// <summary>Gives the clips their events and speeds, and has the unit load what the events need. Once for each life.</summary>
    public void InitAnimExtension()
    {
        _watched.Clear();
        _seenChanges = null;
        if (_agent is not { } agent)
            return;

        // Scripts may have changed some in the life before.
        foreach (var player in _animEngineList)
            player.ResetSpeeds();

        foreach (var entry in _animExtension?.ExtensionDataList ?? [])
        {
            if (GetAnimationState(entry.AnimName) is not { } state)
                continue;

            _watched.Add((entry, false));
            InstallFrameEvents(state.Clip, entry);
            state.Speed = entry.Speed * BattleSpeed;

            var isBirth = entry.AnimName == agent.AnimSet.GetBornAnim();
            agent.StartPreLoadAnimEffect(entry, isBirth);
            agent.StartPreLoadAnimAudio(entry, isBirth);
        }
    }

    private static void InstallFrameEvents(Clip clip, AnimExtensionData entry)
    {
        clip.ClearEvents();
        _animClip.Add(clip);
        foreach (var e in entry.EventList ?? [])
        {
            if (e.FireType == AnimEventFireType.FireOnFrame)
                clip.AddEvent(e.FireTime / clip.FrameRate, EventName, e.RuntimeObject);
        }
    }

    // Clips come from downloads and bring events of their own. The unit takes only ours.
    void IClipEvents.ClipEvent(string name, object? argument)
    {
        if (name != EventName)
            TellOtherListeners(name, argument);
        else if (argument is AnimEventRuntime)
            _agent?.OnAnimationEvent(argument);
    }

    // Such as a weapon's trail, which would hear the player if we did not.
    private void TellOtherListeners(string name, object? argument)
    {
        _otherListeners.Clear();
        _animEngine?.Node.GetAll(_otherListeners);
        for (var i = 0; i < _otherListeners.Count; i++)
            _otherListeners[i].ClipEvent(name, argument);
    }

    /// <summary>Fires the enter and exit events of the clips that have begun or stopped since the last step.</summary>
    public void Update()
    {
        if (_agent is not { } agent || _animEngine is not { } player || player.Changes == _seenChanges)
            return;

        _seenChanges = player.Changes;
        for (var i = 0; i < _watched.Count; i++)
        {
            ref var clip = ref CollectionsMarshal.AsSpan(_watched)[i];
            if (player.IsPlaying(clip.Entry.AnimName) == clip.WasPlaying)
                continue;

            clip.WasPlaying = !clip.WasPlaying;
            if (clip.WasPlaying)
                Enter(agent, clip.Entry);
            else
                Exit(agent, clip.Entry);
        }
    }

    private static void Enter(Agent agent, AnimExtensionData entry)
    {
        foreach (var e in entry.EventList ?? [])
        {
            if (e.FireType == AnimEventFireType.FireOnEnter)
                agent.OnAnimationEvent(e.RuntimeObject);
        }

        agent.OnAnimationEnter(entry.AnimName);
    }

    private void Exit(Agent agent, AnimExtensionData entry)
    {
        // A birth that is cut short must still show the shadow and fire its shots.
        var isBirth = entry.AnimName == AnimSet.BirthClip;
        foreach (var e in entry.EventList ?? [])
        {
            if (e.FireType == AnimEventFireType.FireOnExit)
                agent.OnAnimationEvent(e.RuntimeObject);
            else if (isBirth && e is { FireType: AnimEventFireType.FireOnFrame, FireTime: > 0 } && !agent.IsAnimEventPlayed(e))
                agent.Run(DelayOnAnimationEvent(e));
        }

        agent.OnAnimationExit(entry.AnimName);
    }

    /// <summary>Fires the event in the next step, unless the clip has done so by then.</summary>
    public IEnumerator DelayOnAnimationEvent(AnimEvent animEvent)
    {
        yield return Wait.FixedStep;
        if (_agent is { } agent && !agent.IsAnimEventPlayed(animEvent))
            agent.OnAnimationEvent(animEvent.RuntimeObject);
    }
}
