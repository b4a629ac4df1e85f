namespace Engine;

public enum RollOff { Logarithmic, Linear, Custom }

public sealed class SoundSource : Component
{
    [Stored] public Sound? Sound { get => throw null!; set => throw null!; }
    public float Volume = 1, Pitch = 1, MinDistance = 1, MaxDistance = 50;
    public bool Loop, Mute, PlayOnStart, InSpace;
    public RollOff RollOff;
    public Curve? RollOffCurve;
    public SoundBus? Bus;
    public float Time { get => throw null!; set => throw null!; }
    public bool IsPlaying => throw null!;
    public void Play() => throw null!;
    public void Pause() => throw null!;
    public void Stop() => throw null!;
}
