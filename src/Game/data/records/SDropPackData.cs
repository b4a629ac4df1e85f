/*
 * Carries one row of "droppackdata" as sixteen flat pairs of an item id and a rate. The number
 * that ends both names holds a pair together, and the class has no lookup by number, so a reader
 * has to name each property. It only stores the values and does no drawing of its own.
 */
namespace Meridel;

/// <summary>A pack of things that may drop, each with its rate.</summary>
public sealed class SDropPackData
{
    public int IDDrop { get; private set; }
    /// <summary>
    /// Stored as its own column: it is not worked out from the pairs below.
    /// </summary>
    public int ItemNum { get; private set; }
    public int ItemID1 { get; private set; }
    /// <summary>
    /// Belongs to ItemID1, as DropRate16 does to ItemID16. Nothing here limits a rate or makes the
    /// sixteen add up to a fixed sum.
    /// </summary>
    public float DropRate1 { get; private set; }
    public int ItemID2 { get; private set; }
    public float DropRate2 { get; private set; }
    public int ItemID3 { get; private set; }
    public float DropRate3 { get; private set; }
    public int ItemID4 { get; private set; }
    public float DropRate4 { get; private set; }
    public int ItemID5 { get; private set; }
    public float DropRate5 { get; private set; }
    public int ItemID6 { get; private set; }
    public float DropRate6 { get; private set; }
    public int ItemID7 { get; private set; }
    public float DropRate7 { get; private set; }
    public int ItemID8 { get; private set; }
    public float DropRate8 { get; private set; }
    public int ItemID9 { get; private set; }
    public float DropRate9 { get; private set; }
    public int ItemID10 { get; private set; }
    public float DropRate10 { get; private set; }
    public int ItemID11 { get; private set; }
    public float DropRate11 { get; private set; }
    public int ItemID12 { get; private set; }
    public float DropRate12 { get; private set; }
    public int ItemID13 { get; private set; }
    public float DropRate13 { get; private set; }
    public int ItemID14 { get; private set; }
    public float DropRate14 { get; private set; }
    public int ItemID15 { get; private set; }
    public float DropRate15 { get; private set; }
    public int ItemID16 { get; private set; }
    public float DropRate16 { get; private set; }
}
