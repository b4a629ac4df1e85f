namespace Engine;

public enum LoopKind { Restart, Yoyo, Incremental }

/// <summary>Calls back with a growing fraction. Born paused; lives until Kill or its target's end.</summary>
public sealed class Tween
{
    public static Tween Create(EngineObject target, float seconds, Action<float> apply) => throw null!;
    public static Tween Chain(EngineObject target, List<Tween> steps) => throw null!;
    public float Delay, Seconds;
    public Ease Ease = Ease.Linear;
    public int Loops = 1;
    public LoopKind LoopKind;
    public bool Unscaled;
    public Action? Started, StepDone, Completed;
    public bool IsPlaying => throw null!;
    public void Play() => throw null!;
    public void Pause() => throw null!;
    public void Restart() => throw null!;
    public void Kill() => throw null!;
}
