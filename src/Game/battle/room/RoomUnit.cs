namespace Meridel;

/// <summary>The room's handle of a unit. It holds nothing while no unit can be born.</summary>
public sealed partial class RoomUnit : NewObject
{
    public override void Init() => Clear();

    public override void Clear() { }
}
