/*
 * Keeps a box as its centre and half its size, and works out Min, Max and Size from these on each
 * read. Setting a corner goes through SetMinMax and keeps the opposite corner, while setting Size
 * keeps the centre. Y is stored and computed along with the rest, but IsBelow, on which the tests
 * rest, leaves it out.
 */
namespace Meridel;

/// <summary>A box along the world's axes whose tests look at x and z only. Edges count as inside.</summary>
public struct QuadTreeBounds(Vector3 center, Vector3 size)
{
    public Vector3 Center = center;
    public Vector3 Extents = size / 2;

    public QuadTreeBounds(QuadTreeBounds other) : this(other.Center, other.Size) { }

    public Vector3 Size
    {
        readonly get => Extents * 2;
        set => Extents = value / 2;
    }

    public Vector3 Min
    {
        readonly get => Center - Extents;
        set => SetMinMax(value, Max);
    }

    public Vector3 Max
    {
        readonly get => Center + Extents;
        set => SetMinMax(Min, value);
    }

    public void SetMinMax(Vector3 min, Vector3 max)
    {
        // Corners (0, 0, 0) and (10, 0, 4) give the centre (5, 0, 2) and the half size (5, 0, 2).
        Center = (min + max) / 2;
        Extents = (max - min) / 2;
    }

    public void Encapsulate(Vector3 point) => SetMinMax(Vector3.Min(Min, point), Vector3.Max(Max, point));

    public void Encapsulate(QuadTreeBounds bounds) => SetMinMax(Vector3.Min(Min, bounds.Min), Vector3.Max(Max, bounds.Max));

    public readonly bool Contains(Vector3 point) => IsBelow(Min, point) && IsBelow(point, Max);

    public readonly bool Contains(QuadTreeBounds bounds) => IsBelow(Min, bounds.Min) && IsBelow(bounds.Max, Max);

    /// <summary>
    /// Two boxes meet unless one begins beyond the other's end on x or z, so boxes that only share
    /// an edge meet too.
    /// </summary>
    public readonly bool Intersects(QuadTreeBounds bounds) => IsBelow(Min, bounds.Max) && IsBelow(bounds.Min, Max);

    /// <summary>Its outline at that height, and balls at its lowest corner (red), centre (green) and highest corner (blue).</summary>
    public readonly void DebugDraw(float y, Color color)
    {
        const float Radius = 0.05f;
        DebugShapes.Rectangle(Min with { Y = y }, Max with { Y = y }, color);
        DebugShapes.Ball(Min with { Y = y }, Radius, new Color(1, 0, 0, 0.5f));
        DebugShapes.Ball(Center with { Y = y }, Radius, new Color(0, 1, 0, 0.5f));
        DebugShapes.Ball(Max with { Y = y }, Radius, new Color(0, 0, 1, 0.5f));
    }

    private static bool IsBelow(Vector3 low, Vector3 high) => low.X <= high.X && low.Z <= high.Z;
}
