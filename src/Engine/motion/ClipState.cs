namespace Engine;

/// <summary>A clip as one player runs it.</summary>
public sealed class ClipState
{
    public Clip Clip => throw null!;
    public float Length => throw null!;
    /// <summary>Passes 1 in loops.</summary>
    public float Progress => throw null!;
    public float Speed = 1, Time, Weight;
}
