namespace Meridel;

/// <summary>One side's player in a battle.</summary>
public sealed partial class RoomPlayer;
