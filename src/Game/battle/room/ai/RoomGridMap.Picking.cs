namespace Meridel;

// Picks a free cell of the highest or lowest weight in a band of rows; among equals, by chance.
public sealed partial class RoomGridMap
{
    /// <summary>The band of the last pick. It may reach beyond the map.</summary>
    public int minRow, maxRow;

    /// <param name="fromMinToMax">Makes no difference, since equals are drawn by chance.</param>
    public RoomGrid? GetHighestGridBetweenRows(int row1, int row2, bool fromMinToMax) => Pick(row1, row2, isBig: true);

    public RoomGrid? GetLowestGridBetweenRows(int row1, int row2, bool fromMinToMax) => Pick(row1, row2, isBig: false);

    /// <summary>The band begins at the second row, held inside the valid ones, and keeps its width towards the first.</summary>
    public void decideMinMax(int row1, int row2)
    {
        var start = Math.Clamp(row2, mMinValidRow, mMaxValidRow);
        var end = start + (row1 - row2);
        minRow = Math.Min(start, end);
        maxRow = Math.Max(start, end);
    }

    /// <summary>Any free cell of the last band that is at least as good as the given one. The rows are not read.</summary>
    public RoomGrid? GetRandomGrid(int row1, int row2, RoomGrid? tempGrid, bool isBig) =>
        tempGrid is null ? null : Draw(tempGrid.Value, isBig) ?? tempGrid;

    // The band's cells that lie on the map, as indexes.
    private int BandStart => Math.Clamp(minRow, 0, mRowCount) * mColCount;
    private int BandEnd => (Math.Clamp(maxRow, -1, mRowCount - 1) + 1) * mColCount;

    private RoomGrid? Pick(int row1, int row2, bool isBig)
    {
        decideMinMax(row1, row2);
        var best = isBig ? byte.MinValue : byte.MaxValue;
        for (int i = BandStart, end = BandEnd; i < end; i++)
        {
            if (_weights[i] != best && Qualifies(i, best, isBig))
                best = _weights[i];
        }

        return Draw(best, isBig);
    }

    private RoomGrid? Draw(byte weight, bool isBig)
    {
        var (start, end) = (BandStart, BandEnd);
        var count = 0;
        for (var i = start; i < end; i++)
        {
            if (Qualifies(i, weight, isBig))
                count++;
        }

        var chosen = Chance.Index(count);
        for (var i = start; i < end; i++)
        {
            if (Qualifies(i, weight, isBig) && chosen-- == 0)
                return GetGrid(i / mColCount, i % mColCount);
        }

        return null;
    }

    private bool Qualifies(int index, byte weight, bool isBig) =>
        (isBig ? _weights[index] >= weight : _weights[index] <= weight) && !IsOccupiedAt(index / mColCount, index % mColCount);
}
