namespace Engine;

public sealed class BoxVolume : Volume
{
    private BoxShape _shape;
    private Vector3 _size;

    public Vector3 Size;

    internal override bool Meets(in Ray ray, out float distance, out Vector3 normal) =>
        _shape.Meets(ray, out distance, out normal);

    internal override float DistanceTo(Vector3 point) => _shape.DistanceTo(point);

    private protected override bool HasNewSize() => Size != _size;

    private protected override Bounds Shape(in Matrix4x4 matrix)
    {
        _size = Size;
        var axes = new Axes(matrix);
        _shape = new BoxShape(Vector3.Transform(Center, matrix), axes, Vector3.Abs(Size) * axes.Scale / 2);
        return _shape.Bounds;
    }
}
