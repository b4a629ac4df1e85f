namespace Meridel;

/// <summary>One side of a battle. Teams 0 and 1 face each other along z.</summary>
public sealed class RoomTeam(Room room, int teamId)
{
    private Room? mRoom = room;
    private Vector3 mPosition;

    public Room? Room => mRoom;
    public int TeamId => teamId;
    public bool IsLocalTeam => mRoom is not null && mRoom.IsLocalTeam(teamId);

    /// <summary>Where its base stands. Read in mirror mode, z has the other sign.</summary>
    public Vector3 Position
    {
        get => IsMirrored ? mPosition with { Z = -mPosition.Z } : mPosition;
        set => mPosition = value;
    }

    /// <summary>1 or 2 for the two sides, else 0.</summary>
    public int LogicPosition => HasOpponent ? teamId + 1 : 0;

    /// <summary>The side on which it is shown.</summary>
    public int DisplayPosition => HasOpponent && IsMirrored ? 2 - teamId : LogicPosition;

    private bool HasOpponent => teamId is 0 or 1;
    private bool IsMirrored => mRoom is { IsImageMode: true };

    /// <summary>The enemy's base; zero when there is none.</summary>
    public Vector3 GetDestination() => HasOpponent && mRoom?.GetTeam(1 - teamId) is { } enemy ? enemy.Position : Vector3.Zero;

    /// <summary>Does nothing: a team has nothing to set up.</summary>
    public void OnCreate() { }

    public void OnDestroy(DeathType eDeathType) => mRoom = null;
}
