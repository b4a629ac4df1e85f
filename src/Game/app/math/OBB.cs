/*
 * Tests whether two turned rectangles overlap, by looking for an axis that separates them. Set
 * stores the centre and half sizes and has setRotation derive the two axes; isCollision then
 * compares the boxes along both axes of each. The axes must stay unit length and perpendicular, so
 * turn a box through setRotation and not by writing to them.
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

    /// <summary>
    /// Takes half sizes, as Set does.
    /// </summary>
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
        var (sin, cos) = SameMath.SinCos(rotation * 0.017453292f);
        // At 90 degrees axisX is (0, 1) and axisY is (-1, 0).
        axisX = new(cos, sin);
        axisY = new(-sin, cos);
    }

    /// <summary>
    /// Half the length of the box's shadow on axis, which must be a unit vector.
    /// </summary>
    public float getProjectionRadius(Vector2 axis) => dot(axis, axisX) * halfWidth + dot(axis, axisY) * halfHeight;

    /// <summary>Boxes that only touch are apart.</summary>
    public bool isCollision(OBB obb)
    {
        var between = centerPoint - obb.centerPoint;
        // Both boxes have perpendicular axes, so these two values also serve for axisY, with their
        // roles swapped.
        var cos = MathF.Abs(Vector2.Dot(axisX, obb.axisX));
        var sin = MathF.Abs(Vector2.Dot(axisX, obb.axisY));
        return MathF.Abs(Vector2.Dot(between, axisX)) < halfWidth + obb.halfWidth * cos + obb.halfHeight * sin
            && MathF.Abs(Vector2.Dot(between, axisY)) < halfHeight + obb.halfWidth * sin + obb.halfHeight * cos
            && MathF.Abs(Vector2.Dot(between, obb.axisX)) < obb.halfWidth + halfWidth * cos + halfHeight * sin
            && MathF.Abs(Vector2.Dot(between, obb.axisY)) < obb.halfHeight + halfWidth * sin + halfHeight * cos;
    }

    private static float dot(Vector2 axisA, Vector2 axisB) => MathF.Abs(Vector2.Dot(axisA, axisB));
}
