namespace Engine;

/// <summary>Cells of one size, line after line.</summary>
public sealed class GridLayout : Layout
{
    private (Vector2, int, int, int, int) _seen;

    public Vector2 CellSize = new(100);

    /// <summary>Where the first cell lies: 0 upper left, 1 upper right, 2 lower left, 3 lower right.</summary>
    public int Corner;

    /// <summary>0 fills rows, 1 fills columns.</summary>
    public int Axis;

    /// <summary>0: as many in a line as there is room for; 1: <see cref="Count"/> columns; 2: <see cref="Count"/> rows.</summary>
    public int Constraint;
    public int Count = 1;

    internal override LayoutSize Measure(int axis)
    {
        // Without a fixed number the width decides: one column is enough, a square is best.
        if (axis == 0 && Constraint is not (1 or 2))
            return new LayoutSize(Length(0, 1), Length(0, (int)MathF.Ceiling(MathF.Sqrt(Cells.Count))), 0);

        var length = Length(axis, axis == 0 ? Columns() : Rows());
        return new LayoutSize(length, length, 0);
    }

    internal override void Arrange(int axis)
    {
        var cells = Cells;
        var inLine = Axis == 0 ? Columns() : Rows();
        var used = axis == Axis ? Math.Min(inLine, cells.Count) : Lines(inLine);
        var start = StartWith(axis, Rect.Size[axis] - Length(axis, used));
        var backwards = (Corner & (axis + 1)) != 0;
        for (var i = 0; i < cells.Count; i++)
        {
            var place = axis == Axis ? i % inLine : i / inLine;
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
        if (Constraint == 1)
            return Math.Max(1, Count);

        if (Constraint == 2)
            return Lines(Count);

        var step = CellSize.X + Spacing.X;
        var room = Rect.Size.X - PaddingOf(0) + Spacing.X + 0.01f;
        return step > 0 ? Math.Clamp((int)(room / step), 1, Math.Max(1, Cells.Count)) : 1;
    }

    private int Rows() => Constraint == 2 ? Math.Max(1, Count) : Lines(Columns());

    /// <summary>How many lines the cells fill.</summary>
    private int Lines(int inLine) => Math.Max(1, (Cells.Count + Math.Max(1, inLine) - 1) / Math.Max(1, inLine));

    private float Length(int axis, int cells) =>
        PaddingOf(axis) + cells * CellSize[axis] + Math.Max(0, cells - 1) * Spacing[axis];
}
