/*
 * Builds a smooth curve from n control points, cut into n pieces that PieceAt picks from pm. The
 * first and last pieces are straight, between an end point and its nearest midpoint; those between
 * are quadratic Bezier arcs from midpoint to midpoint, with the point itself as control. Both
 * public methods need at least two points.
 */
namespace Meridel;

public static partial class Mathfx
{
    /// <summary>A point on the smooth curve through the midpoints; pm runs from 0 to 1 along the whole curve.</summary>
    public static Vector3 BezierSpline(Vector3[] pts, float pm)
    {
        var (i, t) = PieceAt(pts, pm);
        if (i == 0)
            return Vector3.Lerp(pts[0], Middle(pts, 0), Math.Clamp(t, 0, 1));
        if (i == pts.Length - 1)
            return Vector3.Lerp(Middle(pts, i - 1), pts[i], Math.Clamp(t, 0, 1));
        return BezInterp(Middle(pts, i - 1), Middle(pts, i), pts[i], t);
    }

    /// <summary>Not normalized.</summary>
    public static Vector3 SmoothCurveDirection(Vector3[] pts, float pm)
    {
        var (i, t) = PieceAt(pts, pm);
        // Where a straight piece meets an arc, both directions agree, but the arc's is twice as
        // long.
        if (i == 0)
            return Middle(pts, 0) - pts[0];
        if (i == pts.Length - 1)
            return pts[i] - Middle(pts, i - 1);
        return BezDirection(Middle(pts, i - 1), Middle(pts, i), pts[i], t);
    }

    /// <summary>
    /// With 4 points, pm 0.5 gives place 2, so piece 2 and share 0; pm 1 is held at piece 3, with
    /// share 1.
    /// </summary>
    private static (int Piece, float Share) PieceAt(Vector3[] pts, float pm)
    {
        var place = pts.Length * pm;
        var piece = Math.Clamp((int)MathF.Floor(place), 0, pts.Length - 1);
        return (piece, place - piece);
    }

    // Between a point and the next.
    private static Vector3 Middle(Vector3[] pts, int i) => (pts[i] + pts[i + 1]) * 0.5f;

    private static Vector3 BezInterp(Vector3 start, Vector3 end, Vector3 control, float t) =>
        (1 - t) * (1 - t) * start + 2 * (1 - t) * t * control + t * t * end;

    private static Vector3 BezDirection(Vector3 start, Vector3 end, Vector3 control, float t) =>
        (2 * start - 4 * control + 2 * end) * t + 2 * control - 2 * start;
}
