namespace Meridel;

/// <summary>The room's handle of a unit.</summary>
public sealed partial class RoomUnit;
