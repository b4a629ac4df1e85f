namespace Engine;

/// <summary>What is fixed in a grid. Flexible: as many cells in a line as there is room for.</summary>
public enum GridConstraint { Flexible, Columns, Rows }

public enum GridAxis { Horizontal, Vertical }

public enum GridCorner { UpperLeft, UpperRight, LowerLeft, LowerRight }

/// <summary>Cells of one size, line after line.</summary>
public sealed class GridLayout : Layout
{
    private (Vector2, GridCorner, GridAxis, GridConstraint, int) _seen;

    public Vector2 CellSize = new(100);

    /// <summary>Where the first cell lies.</summary>
    public GridCorner Corner;

    /// <summary>Which way the cells follow each other in a line.</summary>
    public GridAxis Axis;

    public GridConstraint Constraint;

    /// <summary>How many columns or rows, where the constraint fixes them.</summary>
    public int Count = 1;

    private bool StartsRight => Corner is GridCorner.UpperRight or GridCorner.LowerRight;

    private bool StartsBelow => Corner is GridCorner.LowerLeft or GridCorner.LowerRight;

    internal override LayoutSize Measure(int axis)
    {
        // Without a fixed number the width decides: one column is enough, a square is best.
        if (axis == 0 && Constraint is not (GridConstraint.Columns or GridConstraint.Rows))
            return new LayoutSize(Length(0, 1), Length(0, (int)MathF.Ceiling(MathF.Sqrt(Cells.Count))), 0);

        var length = Length(axis, axis == 0 ? Columns() : Rows());
        return new LayoutSize(length, length, 0);
    }

    internal override void Arrange(int axis)
    {
        var cells = Cells;
        var inLine = Axis == GridAxis.Horizontal ? Columns() : Rows();
        var isAlongLine = axis == (int)Axis;
        var used = isAlongLine ? Math.Min(inLine, cells.Count) : Lines(inLine);
        var start = StartWith(axis, Rect.Size[axis] - Length(axis, used));
        var backwards = axis == 0 ? StartsRight : StartsBelow;
        for (var i = 0; i < cells.Count; i++)
        {
            var place = isAlongLine ? i % inLine : i / inLine;
            if (backwards)
                place = used - 1 - place;

            cells[i].SetFromLayout(axis, start + place * (CellSize[axis] + Spacing[axis]), CellSize[axis]);
        }
    }

    private protected override bool HaveSettingsChanged()
    {
        var now = (CellSize, Corner, Axis, Constraint, Count);
        var changed = now != _seen;
        _seen = now;
        return base.HaveSettingsChanged() | changed;
    }

    private int Columns()
    {
        if (Constraint == GridConstraint.Columns)
            return Math.Max(1, Count);

        if (Constraint == GridConstraint.Rows)
            return Lines(Count);

        var step = CellSize.X + Spacing.X;
        var room = Rect.Size.X - PaddingOf(0) + Spacing.X + 0.01f;
        return step > 0 ? Math.Clamp((int)(room / step), 1, Math.Max(1, Cells.Count)) : 1;
    }

    private int Rows() => Constraint == GridConstraint.Rows ? Math.Max(1, Count) : Lines(Columns());

    /// <summary>How many lines the cells fill.</summary>
    private int Lines(int inLine) => Math.Max(1, (Cells.Count + Math.Max(1, inLine) - 1) / Math.Max(1, inLine));

    private float Length(int axis, int cells) =>
        PaddingOf(axis) + cells * CellSize[axis] + Math.Max(0, cells - 1) * Spacing[axis];
}
