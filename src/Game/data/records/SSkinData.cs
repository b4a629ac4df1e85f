namespace Meridel;

/// <summary>A skin of a player's base.</summary>
public sealed class SSkinData
{
    public int SkinId { get; set; }
    public string Icon { get; set; }
    public string PrefabName { get; set; } // "-1" for a flag that shows nothing
    public int SkinType { get; set; } // 0 replaces the base, 1 adds a flag
    public int NameId { get; set; }
}
