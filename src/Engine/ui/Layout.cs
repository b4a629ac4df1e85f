namespace Engine;

public abstract class Layout : Component
{
    public Vector4 Padding;
    public Vector2 Spacing;
    public TextAlign Align;
}

public sealed class RowLayout : Layout;

public sealed class ColumnLayout : Layout;

public sealed class GridLayout : Layout
{
    public Vector2 CellSize;
    /// <summary>Constraint 0 none, 1 columns, 2 rows.</summary>
    public int Corner, Axis, Constraint, Count;
}

public sealed class LayoutItem : Component
{
    public Vector2 Min, Preferred, Flexible;
    public bool Ignore;
}

public enum Fit { Off, Min, Preferred }

public sealed class FitSize : Component { public Fit Width, Height; }
