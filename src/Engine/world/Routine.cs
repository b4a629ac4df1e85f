namespace Engine;

public interface IWaitable { bool IsDone { get; } }

/// <summary>Work over several frames, hosted by a component.</summary>
public sealed class Routine : IWaitable
{
    public Exception? Error => throw null!;
    public bool IsDone => throw null!;
    public void Stop() => throw null!;
}
