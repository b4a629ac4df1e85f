namespace Engine;

/// <summary>A point of game or real time.</summary>
internal sealed class TimedWait : IWaitable
{
    public bool IsReal { get; set; }

    public double Until { get; set; }

    public bool IsDone => Clock.HasCome(Until, IsReal);
}
