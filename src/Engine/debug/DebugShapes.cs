namespace Engine;

/// <summary>
/// Shows lines and balls in the world, for tools. Whoever has something to show adds it in every frame; while none of
/// these runs, all of it is dropped.
/// </summary>
public sealed class DebugShapes : Drawable
{
    private const float LineWidth = 0.06f; // metres
    private const int BallCorners = 16;

    private static DebugShapes? _shown;

    private readonly List<(Vector3 From, Vector3 To, uint Color)> _lines = [];
    private readonly List<(Vector3 Center, float Radius, uint Color)> _balls = [];
    private bool _isOld; // a frame has shown them

    /// <summary>Worth asking before a long list of shapes.</summary>
    public static bool AreShown => _shown is not null;

    public static void Line(Vector3 from, Vector3 to, Color color) => _shown?.Renew()._lines.Add((from, to, Vertex.Pack(color)));

    public static void Ball(Vector3 center, float radius, Color color) =>
        _shown?.Renew()._balls.Add((center, radius, Vertex.Pack(color)));

    /// <summary>A box lying flat.</summary>
    public static void Rectangle(Vector3 low, Vector3 high, Color color)
    {
        var (right, left) = (low with { X = high.X }, high with { X = low.X });
        Line(low, right, color);
        Line(right, high, color);
        Line(high, left, color);
        Line(left, low, color);
    }

    /// <summary>The twelve edges.</summary>
    public static void Box(Bounds box, Color color)
    {
        var (low, high) = (box.Center - box.Extents, box.Center + box.Extents);
        Rectangle(low, high with { Y = low.Y }, color);
        Rectangle(low with { Y = high.Y }, high, color);
        for (var corner = 0; corner < 4; corner++)
        {
            var foot = new Vector3(corner % 2 == 0 ? low.X : high.X, low.Y, corner / 2 == 0 ? low.Z : high.Z);
            Line(foot, foot with { Y = high.Y }, color);
        }
    }

    internal override void Entered()
    {
        base.Entered();
        _shown = this;
    }

    internal override void Left()
    {
        base.Left();
        if (_shown == this)
            _shown = null;
    }

    private protected override bool Measure()
    {
        Renew();
        _isOld = true;

        var box = Engine.Box.Empty;
        foreach (var (from, to, _) in _lines)
        {
            box.Add(from);
            box.Add(to);
        }

        foreach (var (center, radius, _) in _balls)
            box.Add(new Bounds(center, new Vector3(radius)));

        Bounds = box.Bounds;
        return !box.IsEmpty;
    }

    internal override void Write(RenderListBuilder list, in Viewpoint view, ref DrawItem item)
    {
        item.First = list.TriangleCount;
        foreach (var (from, to, color) in _lines)
        {
            var side = Vector3.Cross(view.WayTo(from), to - from);
            side *= LineWidth / 2 / MathF.Max(side.Length(), 1e-9f);
            Quad.Write(
                list.AddTriangles(6), Corner(from - side, color), Corner(from + side, color), Corner(to + side, color), Corner(to - side, color));
        }

        foreach (var (center, radius, color) in _balls)
            WriteBall(list.AddTriangles(3 * BallCorners), center, radius * view.Right, radius * view.Up, color);

        item.Count = list.TriangleCount - item.First;
    }

    // Without light on it, a ball looks like a disc.
    private static void WriteBall(Span<Vertex> into, Vector3 center, Vector3 right, Vector3 up, uint color)
    {
        var last = center + right;
        for (var i = 0; i < BallCorners; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 1) * MathF.Tau / BallCorners);
            var next = center + cos * right + sin * up;
            into[3 * i] = Corner(center, color);
            into[3 * i + 1] = Corner(last, color);
            into[3 * i + 2] = Corner(next, color);
            last = next;
        }
    }

    private static Vertex Corner(Vector3 position, uint color) => new() { Position = position, Normal = Vector3.UnitY, Color = color };

    /// <summary>The first shape of a frame takes the place of all that the last one has shown.</summary>
    private DebugShapes Renew()
    {
        if (_isOld)
        {
            _lines.Clear();
            _balls.Clear();
            _isOld = false;
        }

        return this;
    }
}
