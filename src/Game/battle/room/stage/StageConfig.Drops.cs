namespace Meridel;

/// <summary>The cells that one unit of a call group needs, the last ones included.</summary>
public record struct GroupRowColClass(int startRow, int endRow, int startCol, int endCol);

// Where a card may be dropped. Each unit of its call group needs a rectangle of free cells. When they do not all fit,
// the whole group is shifted, over square rings that grow around the drop point, to the nearest place where they do.
// To keep that cheap, the search tries every second offset and tests every second cell.
public sealed partial class StageConfig
{
    internal const int GroupSlots = 8;

    public bool IsInPlayCardBounds(Vector3 position) => stageAreaConfig is { HasGrid: true } area && area.IsInDropArea(position);

    public bool IsInPlayCardBounds(int row, int col) => stageAreaConfig is { } area && area.HasCell(row, col);

    public void WorldSpaceToPlayCardGridSpace(Vector3 position, out int row, out int col)
    {
        row = stageAreaConfig?.RowAt(position.Z) ?? -1;
        col = stageAreaConfig?.ColumnAt(position.X) ?? -1;
    }

    /// <summary>All that lies outside the grid is occupied.</summary>
    public bool IsPositionOccupied(int row, int col) => stageAreaConfig is not { } area || !area.IsFree(row, col);

    public bool IsPositionOccupied(Vector3 position)
    {
        WorldSpaceToPlayCardGridSpace(position, out var row, out var col);
        return IsPositionOccupied(row, col);
    }

    /// <summary>The offset of the unit in slot 1 to 8 from the drop point.</summary>
    public Vector3 GetCallGroupPosition(RoomPlayer player, SCardCallGroupData? group, int slot, out bool available)
    {
        var place = group?.Place(slot) ?? default;
        available = place.Unit > 0;
        return available ? Vector3.Transform(new Vector3(place.X, 0, place.Z), player.PlayerRotation) : Vector3.Zero;
    }

    /// <summary>The point, or one of the group's units, has no free ground.</summary>
    public bool NeedReCalculatePos(RoomPlayer player, Vector3 position, int groupId)
    {
        if (!CanTakeUnit(position))
            return true;

        var group = TableTool.GetCardCallGroupData(groupId);
        for (var slot = 1; slot <= GroupSlots; slot++)
        {
            var offset = GetCallGroupPosition(player, group, slot, out var available);
            if (available && !CanTakeUnit(position + offset))
                return true;
        }

        return false;
    }

    /// <summary>Moves the point to where all units of the group fit. False, and not moved, when they fit nowhere.</summary>
    /// <param name="sizeX">Metres that each unit needs, like the next.</param>
    public bool ReCalculatePos(ref Vector3 position, RoomPlayer player, float sizeX, float sizeZ, int groupId)
    {
        if (stageAreaConfig is not { HasGrid: true } area)
            return false;

        Span<GroupRowColClass> needs = stackalloc GroupRowColClass[GroupSlots];
        var count = 0;
        var group = groupId > 0 ? TableTool.GetCardCallGroupData(groupId) : null;
        for (var slot = 1; slot <= GroupSlots; slot++)
        {
            var offset = GetCallGroupPosition(player, group, slot, out var available);
            if (available)
                needs[count++] = area.CellsAround(position + offset, sizeX, sizeZ);
        }

        var lastRing = LastRing(area, position, sizeX, sizeZ);
        if (FindShift(area, needs[..count], lastRing) is not var (rows, columns))
            return false;

        position += new Vector3(columns, 0, rows) * area.AreaGridSize;
        return true;
    }

    /// <summary>A card with a footprint is always fitted, a skill without one never, any other when it must be.</summary>
    internal void FitCard(ref Vector3 position, RoomPlayer player, SBaseCardData card)
    {
        var cell = stageAreaConfig?.AreaGridSize ?? 0;
        if (card is { AreaSizeX: > 0, AreaSizeZ: > 0 })
            ReCalculatePos(ref position, player, card.AreaSizeX, card.AreaSizeZ, card.GroupId);
        else if (card.CardType != CardType.Skill && NeedReCalculatePos(player, position, card.GroupId))
            ReCalculatePos(ref position, player, cell, cell, card.GroupId);
    }

    private bool CanTakeUnit(Vector3 position) => IsInPlayCardBounds(position) && !IsPositionOccupied(position);

    /// <summary>Beyond this ring the footprint would reach past the grid on all four sides.</summary>
    private static int LastRing(StageAreaConfig area, Vector3 position, float sizeX, float sizeZ)
    {
        var lastRow = area.AreaGridMaxRow - 1;
        var lastColumn = area.AreaGridMaxCol - 1;
        var rows = ToFartherEdge(area.RowAt(position.Z), lastRow, sizeZ);
        var columns = ToFartherEdge(area.ColumnAt(position.X), lastColumn, sizeX);
        return (int)Math.Min(Math.Max(Math.Max(rows, columns), 0), Math.Max(lastRow, lastColumn));

        long ToFartherEdge(long cell, int last, float size) =>
            Math.Max(cell, last - cell) - (int)(size * 0.5f / area.AreaGridSize);
    }

    private static (int Rows, int Columns)? FindShift(StageAreaConfig area, ReadOnlySpan<GroupRowColClass> needs, int lastRing)
    {
        (int, int)? best = null;
        var leastDistance = int.MaxValue; // squared, in cells
        for (var ring = 0; ring <= lastRing; ring++)
        {
            var before = leastDistance;
            for (var rows = -ring; rows <= ring; rows += 2)
            {
                // Between its first and last row a ring has two cells only.
                var step = Math.Abs(rows) == ring ? 2 : 2 * ring;
                for (var columns = -ring; columns <= ring; columns += step)
                {
                    var distance = rows * rows + columns * columns;
                    if (distance >= leastDistance || !area.Fits(needs, rows, columns))
                        continue;

                    best = (rows, columns);
                    leastDistance = distance;
                }
            }

            // A find in a corner of the ring may yet be beaten from the middle of the next.
            if (leastDistance < before && leastDistance <= (ring + 1) * (ring + 1))
                break;
        }

        return best;
    }
}
