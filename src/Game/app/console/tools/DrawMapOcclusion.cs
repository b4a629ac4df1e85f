namespace Meridel;

/// <summary>Puts a dot on each cell of the drop grid that takes no card.</summary>
public sealed class DrawMapOcclusion : Component
{
    private const float RefreshSeconds = 0.5f; // buildings come and go

    private readonly List<Node> _dots = [];

    /// <summary>Copied for each cell, at its own height. None: nothing is drawn.</summary>
    public Node? Dot;

    /// <summary>A copy; none outside a battle.</summary>
    public StageAreaConfig? GetStageAreaConfig() => Room.Current?.StageConfig?.stageAreaConfig?.Clone();

    protected override void OnEnabled()
    {
        if (Dot.Exists())
            Repeat(Refresh, 0, RefreshSeconds);
    }

    protected override void OnDisabled() => StopRoutines();

    private void Refresh()
    {
        var count = GetStageAreaConfig() is { HasGrid: true } area ? PlaceDots(area) : 0;
        for (var i = 0; i < _dots.Count; i++)
            _dots[i].Active = i < count;
    }

    private int PlaceDots(StageAreaConfig area)
    {
        var corner = (area.PlayCardBounds.Center - area.PlayCardBounds.Extents) with { Y = Dot!.Position.Y };
        var count = 0;
        for (var row = 0; row < area.AreaGridMaxRow; row++)
        {
            for (var column = 0; column < area.AreaGridMaxCol; column++)
            {
                if (area.IsFree(row, column))
                    continue;

                if (count == _dots.Count)
                    _dots.Add(Dot.Clone(Node));

                _dots[count++].Position = corner + new Vector3(column + 0.5f, 0, row + 0.5f) * area.AreaGridSize;
            }
        }

        return count;
    }
}
