namespace Meridel;

/// <summary>One player of a room's create record.</summary>
public sealed class PlayerCreateData
{
    public int PlayerId { get; set; }
    public int TeamId { get; set; }
    public int CampId { get; set; }
    /// <summary>His account; -1 for the computer.</summary>
    public int GlobalId { get; set; }
    public int DeckCardCount { get; set; }
    public string? CountryIsoCode { get; set; }

    internal bool IsComputer => GlobalId == -1;
}
