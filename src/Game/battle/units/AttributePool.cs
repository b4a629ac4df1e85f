namespace Meridel;

/// <summary>Spare buffs, statuses and effects.</summary>
public sealed partial class AttributePool
{
    public static AttributePool Instance { get; } = new();

    public void Startup() { }

    public void Shutdown() { }
}
