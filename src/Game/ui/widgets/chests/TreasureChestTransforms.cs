namespace Meridel;

/// <summary>Where the chest panel finds its effects.</summary>
public sealed class TreasureChestTransforms : Component
{
    public Node?[] m_objFxOpenFirstChest = [], m_objFxOpenSecondChest = [];
}
