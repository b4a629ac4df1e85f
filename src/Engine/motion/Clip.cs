namespace Engine;

/// <summary>A recorded movement. Many players may share it.</summary>
public sealed class Clip : EngineObject
{
    public float Length => throw null!;
    public float FrameRate => throw null!;
    public bool Loops => throw null!;
    public void AddEvent(float time, string name, object? argument) => throw null!;
    public void ClearEvents() => throw null!;
}
