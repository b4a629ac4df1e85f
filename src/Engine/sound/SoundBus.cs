namespace Engine;

public sealed class SoundBus : EngineObject
{
    public float Volume = 1;
    public SoundBus? Parent;
    /// <summary>"Master", "Music", "Sounds", groups.</summary>
    public static SoundBus Named(string name) => throw null!;
}
