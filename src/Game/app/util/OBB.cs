/*
 * Tests two turned rectangles for overlap with the separating axis theorem: they are apart as soon
 * as their projections are apart on one of the four edge directions. The projections rely on axisX
 * and axisY being perpendicular and of length 1, as setRotation leaves them.
 */
namespace Meridel;

/// <summary>A turned rectangle on the ground plane.</summary>
public sealed class OBB
{
    public Vector2 centerPoint;
    public float halfWidth;
    public float halfHeight;
    public Vector2 axisX;
    public Vector2 axisY;

    public OBB(Vector2 centerPos, float width, float height, float rotation) => Set(centerPos, width, height, rotation);

    /// <summary>Width and height are half the box's size.</summary>
    public void Set(Vector2 centerPos, float width, float height, float rotation)
    {
        setRotation(rotation);
        halfWidth = width;
        halfHeight = height;
        centerPoint = centerPos;
    }

    /// <summary>In degrees.</summary>
    public void setRotation(float rotation)
    {
        // The factor is pi / 180. At 90 degrees axisX becomes about (0, 1) and axisY about (-1,
        // 0).
        var (sin, cos) = MathF.SinCos(rotation * 0.017453292f);
        axisX = new(cos, sin);
        axisY = new(-sin, cos);
    }

    /// <summary>
    /// Half the length of the box's shadow on a unit axis. Half sizes 2 and 1, turned by 90
    /// degrees, give 0 * 2 + 1 * 1 = 1 on the x axis.
    /// </summary>
    public float getProjectionRadius(Vector2 axis) => dot(axis, axisX) * halfWidth + dot(axis, axisY) * halfHeight;

    /// <summary>Boxes that only touch are apart.</summary>
    public bool isCollision(OBB obb)
    {
        var between = centerPoint - obb.centerPoint;
        return Overlaps(axisX) && Overlaps(axisY) && Overlaps(obb.axisX) && Overlaps(obb.axisY);

        // With centres 3 apart and radii 2 and 1, 3 < 3 fails, so touching is no overlap.
        bool Overlaps(Vector2 axis) => dot(between, axis) < getProjectionRadius(axis) + obb.getProjectionRadius(axis);
    }

    private static float dot(Vector2 axisA, Vector2 axisB) => MathF.Abs(Vector2.Dot(axisA, axisB));
}
