namespace Meridel;

public enum MapType
{
    [AliasName("Own working map")] SELF_WORKING_MAP,
    [AliasName("Own position map")] SELF_LOCAL_MAP,
    [AliasName("Opponent's working map")] OTHER_WORKING_MAP,
    [AliasName("Opponent's position map")] OTHER_LOCAL_MAP,
}

/// <summary>Chooses one of the maps that computer players think with, for whoever wants to show it.</summary>
public sealed class DrawAIMapGrid : Component
{
    [UseAliasName]
    public MapType mapType = MapType.SELF_LOCAL_MAP;

    /// <summary>None outside a battle, and when there is no such player.</summary>
    public RoomGridMap? GetWorkMap()
    {
        if (Room.Current is not { } room)
            return null;

        var self = room.LocalPlayer;
        var other = room.GetPlayer(1 - room.LocalPlayerId);
        return mapType switch
        {
            MapType.SELF_WORKING_MAP => self?.WorkingMap,
            MapType.SELF_LOCAL_MAP => self?.LocationMap,
            MapType.OTHER_WORKING_MAP => other?.WorkingMap,
            MapType.OTHER_LOCAL_MAP => other?.LocationMap,
            _ => null,
        };
    }
}
