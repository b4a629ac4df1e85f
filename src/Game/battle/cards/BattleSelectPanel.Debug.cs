/*
 * Redraws the grid's lines and its blocked cells each time EveryFrame calls it while
 * DebugShapes.AreShown is set, from the stage's area config alone, and keeps nothing between
 * calls.
 */
namespace Meridel;

// What the debug tools show of the drop grid: its cells, and a box on each that takes no card.
public sealed partial class BattleSelectPanel
{
    private static readonly Color GridColor = new(0.1f, 0.7f, 0.1f, 0.5f), BlockedColor = new(1, 0, 0);

    private void DrawDropGrid()
    {
        const float BoxSize = 1.1f; // cells
        if (Room.Current?.StageConfig?.stageAreaConfig is not { } area || CanWalkArea is not { } walkArea)
            return;

        var cell = area.AreaGridSize;
        // The corner of least X and Z, but at the height of the walk area, so that the grid lies
        // on the ground whatever the Y of the bounds.
        var low = (area.PlayCardBounds.Center - area.PlayCardBounds.Extents) with { Y = walkArea.Position.Y };
        var high = low + new Vector3(area.AreaGridMaxCol, 0, area.AreaGridMaxRow) * cell;
        for (var row = 0; row <= area.AreaGridMaxRow; row++)
        {
            var z = low.Z + row * cell;
            DebugShapes.Line(low with { Z = z }, high with { Z = z }, GridColor);
        }

        for (var column = 0; column <= area.AreaGridMaxCol; column++)
        {
            var x = low.X + column * cell;
            DebugShapes.Line(low with { X = x }, high with { X = x }, GridColor);
        }

        for (var row = 0; row < area.AreaGridMaxRow; row++)
        {
            for (var column = 0; column < area.AreaGridMaxCol; column++)
            {
                // Half a cell in from the corner: with cells of 2, column 3 has its middle 7 from
                // low.X.
                var middle = low + new Vector3(column + 0.5f, 0, row + 0.5f) * cell;
                if (!area.IsFree(row, column))
                    DebugShapes.Box(new Bounds(middle, new Vector3(cell * BoxSize / 2)), BlockedColor);
            }
        }
    }
}
