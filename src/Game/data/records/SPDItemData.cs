/*
 * Carries one row of "itemdata" as plain values, with the name and introduction kept as ids but
 * the prefab and icon as strings.
 */
namespace Meridel;

/// <summary>An item.</summary>
public sealed class SPDItemData
{
    public int IDItem { get; private set; }
    public string PrefabName { get; private set; }
    public byte ItemKind { get; private set; }
    public int IDName { get; private set; }
    public int IDIntro { get; private set; }
    public string Icon { get; private set; }
    public int Price { get; private set; }
    /// <summary>
    /// Five flat columns without a lookup by number, so a reader has to name each of them.
    /// </summary>
    public int BirthSceneId1 { get; private set; }
    public int BirthSceneId2 { get; private set; }
    public int BirthSceneId3 { get; private set; }
    public int BirthSceneId4 { get; private set; }
    public int BirthSceneId5 { get; private set; }
    public int PileNumMax { get; private set; } // most items of this kind in one slot of the bag
}
