/*
 * Measure moves the points into world space, keeps them in _world and puts the bounds around them;
 * Write builds the quads from that cache, so it relies on a Measure that returned true. Each point
 * gives one pair of edge corners, which the quads on both sides of it share, so the ribbon has no
 * gaps at its bends.
 */
namespace Engine;

/// <summary>A ribbon through points. It faces the camera; u runs from 0 to 1 along it.</summary>
public sealed class LineDrawable : Drawable
{
    private Vector3[] _points = [default, Vector3.UnitZ];
    private Vector3[] _world = [];

    public float Width = 0.1f;

    /// <summary>New points lie where the last one was.</summary>
    [Stored]
    public int PointCount
    {
        get;
        set
        {
            field = Math.Max(value, 0);
            if (field <= _points.Length)
                return;

            var known = _points.Length;
            // At least doubles, so that adding points one by one seldom copies. Going from 2 to 3
            // makes four slots, and the two new ones get the value of the last old slot.
            Array.Resize(ref _points, Math.Max(field, known * 2));
            _points.AsSpan(known).Fill(_points[known - 1]);
        }
    } = 2;

    public void SetPoint(int index, Vector3 local)
    {
        if ((uint)index < (uint)PointCount)
            _points[index] = local;
    }

    private protected override bool Measure()
    {
        if (PointCount < 2 || Width <= 0)
            return false;

        if (_world.Length < PointCount)
            _world = new Vector3[_points.Length];

        var box = Box.Empty;
        ref readonly var matrix = ref Node.Matrix;
        for (var i = 0; i < PointCount; i++)
            box.Add(_world[i] = Vector3.Transform(_points[i], matrix));

        // The ribbon turns with the camera, so half its width may stick out along any axis.
        Bounds = box.Bounds with { Extents = box.Bounds.Extents + new Vector3(Width / 2) };
        return true;
    }

    internal override void Write(RenderListBuilder list, in Viewpoint view, ref DrawItem item)
    {
        item.First = list.TriangleCount;
        item.Count = (PointCount - 1) * 6;
        var corners = list.AddTriangles(item.Count);
        var length = 0f;
        for (var i = 1; i < PointCount; i++)
            length += Vector3.Distance(_world[i - 1], _world[i]);

        var done = 0f;
        var (left, right) = Edge(0, 0, in view);
        for (var i = 1; i < PointCount; i++)
        {
            done += Vector3.Distance(_world[i - 1], _world[i]);
            // When all points coincide the length is 0, and u is 1 in place of 0 / 0.
            var (nextLeft, nextRight) = Edge(i, length > 0 ? done / length : 1, in view);
            Quad.Write(corners.Slice((i - 1) * 6, 6), right, left, nextLeft, nextRight);
            (left, right) = (nextLeft, nextRight);
        }
    }

    // The ribbon's two edges at a point, across the way on and the way to the eye.
    private (Vertex Left, Vertex Right) Edge(int at, float u, in Viewpoint view)
    {
        // From the point before to the point after, held at the ends: of three points, the middle
        // one takes 2 minus 0 and the first 1 minus 0.
        var way = _world[Math.Min(at + 1, PointCount - 1)] - _world[Math.Max(at - 1, 0)];
        var side = Vector3.Cross(view.WayTo(_world[at]), way);
        var length = side.Length();
        // A way of no length, or one straight towards the eye, has no side; the ribbon then
        // narrows to nothing there instead of dividing by zero.
        side = length > 1e-9f ? side * (Width / 2 / length) : default;
        var vertex = new Vertex { Normal = -view.Forward, Color = uint.MaxValue };
        return (vertex with { Position = _world[at] - side, Uv = new(u, 1), Uv2 = new(0.5f, 1) },
            vertex with { Position = _world[at] + side, Uv = new(u, 0), Uv2 = new(0.5f, 0) });
    }
}
