namespace Meridel;

public enum RoomStatus { Invalid, Connecting, Loading, FightPrepare, Fighting, FightEnd }

/// <summary>A battle. No server offers one yet, so there is never a current room.</summary>
public sealed partial class Room
{
    public static Room? Current { get; private set; }
}
