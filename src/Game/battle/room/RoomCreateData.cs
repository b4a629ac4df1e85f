namespace Meridel;

/// <summary>What the server says of a new battle. The scripts fill it; the room owns it from its creation on.</summary>
public sealed class RoomCreateData
{
    public long RoomId { get; set; }
    public int StageId { get; set; }
    public int LocalPlayerId { get; set; }
    /// <summary>Seconds.</summary>
    public ushort FightingTime { get; set; }
    /// <summary>Frames from one key frame to the next, when the games keep together; 0 when they don't.</summary>
    public int TurnLength { get; set; }
    /// <summary>The map is shown mirrored along z.</summary>
    public bool IsImageMode { get; set; }

    /// <summary>By player id.</summary>
    public List<PlayerCreateData> Players { get; } = [];

    /// <summary>Pairs of card and call group.</summary>
    public Dictionary<int, KeyValuePair<int, int>> PreloadCards { get; } = [];

    public void AddPlayer(PlayerCreateData playerData)
    {
        ArgumentNullException.ThrowIfNull(playerData);
        Players.Add(playerData);
    }

    /// <summary>The same pair twice is an error.</summary>
    public void AddCardId(int cardId, int callGroupId) =>
        PreloadCards.Add(cardId + callGroupId * 10000, new(cardId, callGroupId));

    public void Release()
    {
        Players.Clear();
        PreloadCards.Clear();
    }
}
