/*
 * Carries one row of "callgroup", whose eight places are flat columns told apart by the digit that
 * ends their names. Place and Delay turn those columns into a lookup by number, so a caller can
 * loop from 1 to 8 and ask both for the same number. Place also tells whether a place is filled,
 * which Delay does not.
 */
namespace Meridel;

/// <summary>The units that one card summons, each with its offset from the drop point as its player faces it.</summary>
public sealed class SCardCallGroupData
{
    public int IDGroup { get; set; }
    /// <summary>
    /// The four columns that end in the same digit describe one unit, so Place and Delay must keep
    /// picking them by the same number.
    /// </summary>
    public int NPCID1 { get; set; }
    public float PositionX1 { get; set; }
    public float PositionZ1 { get; set; }
    public float DelayTime1 { get; set; }
    public int NPCID2 { get; set; }
    public float PositionX2 { get; set; }
    public float PositionZ2 { get; set; }
    public float DelayTime2 { get; set; }
    public int NPCID3 { get; set; }
    public float PositionX3 { get; set; }
    public float PositionZ3 { get; set; }
    public float DelayTime3 { get; set; }
    public int NPCID4 { get; set; }
    public float PositionX4 { get; set; }
    public float PositionZ4 { get; set; }
    public float DelayTime4 { get; set; }
    public int NPCID5 { get; set; }
    public float PositionX5 { get; set; }
    public float PositionZ5 { get; set; }
    public float DelayTime5 { get; set; }
    public int NPCID6 { get; set; }
    public float PositionX6 { get; set; }
    public float PositionZ6 { get; set; }
    public float DelayTime6 { get; set; }
    public int NPCID7 { get; set; }
    public float PositionX7 { get; set; }
    public float PositionZ7 { get; set; }
    public float DelayTime7 { get; set; }
    public int NPCID8 { get; set; }
    public float PositionX8 { get; set; }
    public float PositionZ8 { get; set; }
    public float DelayTime8 { get; set; }

    /// <summary>Places 1 to 8. One with a unit id below 1 stays empty.</summary>
    internal (int Unit, float X, float Z) Place(int number) => number switch
    {
        1 => (NPCID1, PositionX1, PositionZ1),
        2 => (NPCID2, PositionX2, PositionZ2),
        3 => (NPCID3, PositionX3, PositionZ3),
        4 => (NPCID4, PositionX4, PositionZ4),
        5 => (NPCID5, PositionX5, PositionZ5),
        6 => (NPCID6, PositionX6, PositionZ6),
        7 => (NPCID7, PositionX7, PositionZ7),
        8 => (NPCID8, PositionX8, PositionZ8),
        _ => (-1, 0, 0),
    };

    /// <summary>Milliseconds that the unit of a place comes late.</summary>
    internal float Delay(int number)
    {
        // The order matters here: the delay of place n has to stand at index n - 1.
        ReadOnlySpan<float> delays = [DelayTime1, DelayTime2, DelayTime3, DelayTime4, DelayTime5, DelayTime6, DelayTime7, DelayTime8];
        // Place 1 reads index 0 and place 8 index 7. A number such as 0 or 9 throws
        // IndexOutOfRangeException, whereas Place answers it with an empty place.
        return delays[number - 1];
    }
}
