namespace Meridel;

/// <summary>States that exclude each other: a unit holds one of a group, the one of the highest level.</summary>
public sealed class SBuffMutexData
{
    public int BuffId { get; set; }
    public int MutexId { get; set; }
    public int Level { get; set; }
}
