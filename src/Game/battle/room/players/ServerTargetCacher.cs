namespace Meridel;

/// <summary>A target that the server has given to a unit, until that unit asks for it.</summary>
public sealed class ServerTargetCacher
{
    public int UnitId { get; set; }
    /// <summary>The target's player.</summary>
    public int PlayerID { get; set; }
    public int TargetUnitID { get; set; }
}
