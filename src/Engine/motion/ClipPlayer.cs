namespace Engine;

/// <summary>Plays clips on the nodes below, and fades between them. A missing clip is harmless everywhere.</summary>
public sealed class ClipPlayer : Component, IMotion
{
    private ClipMixer? _mixer;

    public Clip[] Clips = [];

    /// <summary>Plays whenever the player begins to run.</summary>
    public Clip? PlayOnStart;

    /// <summary>Null: the components of this node.</summary>
    public IClipEvents? Listener;

    /// <summary>A held player stands still where it is, and its clips count as playing.</summary>
    public bool IsHeld { get; set; }

    private ClipMixer Mixer => _mixer ??= new ClipMixer(Node);

    public bool Has(string clip) => Find(clip) is not null;

    /// <summary>Its speed holds while the clip rests.</summary>
    public ClipState? State(string clip) => Find(clip) is { } found ? Mixer.StateOf(found) : null;

    /// <summary>True while any run of the clip plays or fades out.</summary>
    public bool IsPlaying(string clip) => _mixer?.Playing(clip) is not null;

    public bool IsPlayingAny => _mixer is { IsPlayingAny: true };

    /// <summary>While this number stays the same, so do the clips that play.</summary>
    public int Changes => _mixer?.Changes ?? 0;

    /// <summary>Fades the clip in and all others out. A playing clip goes on.</summary>
    public void FadeTo(string clip, float seconds)
    {
        if (IsRunning && (Mixer.Playing(clip) ?? State(clip)) is { } run)
            Mixer.FadeTo(run, seconds);
    }

    /// <summary>
    /// Fades to a second run of the clip, from its start, now or after the others. The run is yours until it ends:
    /// later ones use it again.
    /// </summary>
    public ClipState? FadeAgain(string clip, float seconds, bool now) =>
        IsRunning && Find(clip) is { } found ? Mixer.FadeAgain(found, seconds, now) : null;

    /// <summary>Stops the others at once, and begins the clip anew if it has ended.</summary>
    public void Play(string clip) => FadeTo(clip, 0);

    /// <summary>Stops and rewinds.</summary>
    public void Stop(string clip) => _mixer?.Stop(clip ?? ""); // a script's nil is no clip, not all of them

    public void Stop() => _mixer?.Stop();

    public void Rewind(string clip) => _mixer?.Rewind(clip ?? "");

    public void Rewind() => _mixer?.Rewind();

    /// <summary>All clips run at their own speed again.</summary>
    public void ResetSpeeds() => _mixer?.ResetSpeeds();

    void IMotion.Advance(float seconds) => _mixer?.Advance(IsHeld ? 0 : seconds);

    void IMotion.Finish() => _mixer?.Finish(Listener);

    internal override void Entered()
    {
        MotionLoop.Add(this);
        if (PlayOnStart.Exists() && !IsPlayingAny)
            Mixer.FadeTo(Mixer.StateOf(PlayOnStart), 0);
    }

    internal override void Left() => Stop();

    private Clip? Find(string name)
    {
        foreach (var clip in Clips)
        {
            if (clip.Exists() && clip.Name == name)
                return clip;
        }

        return PlayOnStart.Exists() && PlayOnStart.Name == name ? PlayOnStart : null;
    }
}
