using System.Diagnostics.CodeAnalysis;

namespace Meridel;

/// <summary>Plays a unit's clips on all clip players of its model at once. Questions go to the main player alone.</summary>
public sealed partial class AnimManager
{
    private readonly List<ClipPlayer> _animEngineList = [];
    private Agent? _agent;
    private ClipPlayer? _animEngine; // the main player: the unit's own, else the first below it
    private string? _animationNamePlaying;
    private bool _isHeld;

    public AnimManager(Agent agent)
    {
        _agent = agent;
        agent.Node.GetAllBelow(_animEngineList, inactive: true);
        _animEngine = agent.Node.GetBelow<ClipPlayer>() ?? agent.Node.GetBelow<ClipPlayer>(inactive: true);
        _animEngine?.Listener = this;
        StopAll();

        _animExtension = ResourceLoadManager.Instance.GetAnimation(agent.AnimExtensionFile ?? "");
        InitAnimExtension();
    }

    /// <summary>The clip that was faded to last. Writing clears it, whatever is written.</summary>
    public string? AnimationNamePlaying
    {
        get => _animationNamePlaying;
        set => _animationNamePlaying = null;
    }

    /// <summary>A clip that gets its speed during a pause must run when the pause is over.</summary>
    internal static float BattleSpeed => Math.Max((int)TsTime.timeScale, 1);

    public bool HasAnimationState([NotNullWhen(true)] string? animationName) =>
        animationName is not null && _animEngine is not null && _animEngine.Has(animationName);

    public ClipState? GetAnimationState(string? animationName) => animationName is null ? null : _animEngine?.State(animationName);

    public bool IsPlaying(string? animationName) =>
        animationName is not null && _animEngine is not null && _animEngine.IsPlaying(animationName);

    /// <summary>Seconds at the clip's speed. 0 for a missing clip and for one that stands still: nobody waits for those.</summary>
    public float GetAnimationLength(string? animationName) =>
        GetAnimationState(animationName) is { Speed: not 0 } state ? state.Length / MathF.Abs(state.Speed) : 0;

    /// <param name="enterQueue">A clip that is playing begins anew; else it goes on.</param>
    /// <param name="bIsPlayNow">It begins anew at once; else when the playing clips have ended.</param>
    public void CrossFade(string? animationName, float fadeLength, bool enterQueue, bool bIsPlayNow)
    {
        if (!HasAnimationState(animationName))
        {
            _animationNamePlaying = null;
            return;
        }

        foreach (var player in _animEngineList)
        {
            if (enterQueue && player.IsPlaying(animationName))
                player.FadeAgain(animationName, fadeLength, bIsPlayNow)?.Speed *= BattleSpeed;
            else
                player.FadeTo(animationName, fadeLength);
        }

        _animationNamePlaying = animationName;
    }

    /// <summary>Starts the clip where it is not playing or has reached its end.</summary>
    public void Play(string? animationName)
    {
        if (!HasAnimationState(animationName))
            return;

        foreach (var player in _animEngineList)
        {
            if (!player.IsPlaying(animationName) || player.State(animationName) is { Progress: >= 1 })
                player.Play(animationName);
        }
    }

    /// <summary>Stops and rewinds the clip, unless it has run to its end by itself.</summary>
    public void Stop(string? animationName)
    {
        if (!HasAnimationState(animationName))
            return;

        foreach (var player in _animEngineList)
        {
            if (player.IsPlaying(animationName) || player.State(animationName) is { Progress: < 1 })
                player.Stop(animationName);
        }
    }

    /// <summary>The battle is paused: the clips stand where they are, so that no event is lost or comes twice.</summary>
    public void StopCurAnimation() => Hold(true);

    /// <summary>The battle runs: held clips go on.</summary>
    public void PlayCurAnimation()
    {
        if (_isHeld)
            Hold(false);
    }

    /// <summary>The unit goes back to its pool.</summary>
    public void AnimStop()
    {
        StopAll();
        ClearAnimClip();
    }

    public void Release()
    {
        StopAll();
        _animEngine?.Listener = null;
        _animEngineList.Clear();
        _watched.Clear();
        _agent = null;
        _animEngine = null;
        _animExtension = null;
    }

    private void Hold(bool isHeld)
    {
        _isHeld = isHeld;
        foreach (var player in _animEngineList)
            player.IsHeld = isHeld;
    }

    private void StopAll()
    {
        Hold(false);
        foreach (var player in _animEngineList)
            player.Stop();
    }
}
