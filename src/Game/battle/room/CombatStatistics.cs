namespace Meridel;

/// <summary>When a fight began and ended, in seconds of real time since the game's start.</summary>
public sealed class CombatStatistics
{
    public float StartTime { get; set; }
    public float EndTime { get; set; }
    public float CostTime { get; set; }

    public void Reset() => StartTime = EndTime = CostTime = 0;
}
