namespace Engine;

/// <summary>Plays clips on the nodes below, and fades between them.</summary>
public sealed class ClipPlayer : Component
{
    public Clip[] Clips = [];
    public Clip? PlayOnStart;
    /// <summary>Null: the components of this node.</summary>
    public IClipEvents? Listener;
    public bool Has(string clip) => throw null!;
    public ClipState? State(string clip) => throw null!;
    public bool IsPlaying(string clip) => throw null!;
    public bool IsPlayingAny => throw null!;
    public void FadeTo(string clip, float seconds) => throw null!;
    public ClipState? FadeAgain(string clip, float seconds, bool now) => throw null!;
    public void Play(string clip) => throw null!;
    public void Stop(string clip) => throw null!;
    public void Stop() => throw null!;
    public void Rewind(string clip) => throw null!;
    public void Rewind() => throw null!;
}
