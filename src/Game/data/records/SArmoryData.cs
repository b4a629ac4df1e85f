namespace Meridel;

/// <summary>A building that produces units.</summary>
public sealed class SArmoryData
{
    public int ArmoryExID { get; private set; }
    public int ProduceID { get; private set; }
    public byte ProduceMax { get; private set; }
    public float ProduceInterval { get; private set; }
    public string BuildAnim { get; private set; } // played when a unit it made appears
    public float BirthTime { get; private set; }
}
