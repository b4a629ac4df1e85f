/*
 * Gathers points and bounds into one axis-aligned box, kept as its lowest and highest corner;
 * start from Empty, since a default Box already holds the origin.
 */
namespace Engine;

/// <summary>Grows around what is added to it.</summary>
internal struct Box
{
    /// <summary>
    /// Inside out, so that the first point added becomes both corners.
    /// </summary>
    public static readonly Box Empty = new() { _low = new(float.MaxValue), _high = new(float.MinValue) };

    private Vector3 _low, _high;

    public readonly bool IsEmpty => _low.X > _high.X;

    public readonly Bounds Bounds => IsEmpty ? default : new((_low + _high) / 2, (_high - _low) / 2);

    public void Add(Vector3 point)
    {
        _low = Vector3.Min(_low, point);
        _high = Vector3.Max(_high, point);
    }

    public void Add(in Bounds bounds)
    {
        _low = Vector3.Min(_low, bounds.Center - bounds.Extents);
        _high = Vector3.Max(_high, bounds.Center + bounds.Extents);
    }
}
