namespace Engine;

/// <summary>A node's own directions in the world, of length 1, and the scale along each.</summary>
internal readonly struct Axes(Node node)
{
    public readonly Vector3 X = node.Right, Y = node.Up, Z = node.Forward, Scale = Vector3.Abs(node.WorldScale);

    /// <summary>Coordinates along the three axes.</summary>
    public Vector3 Along(Vector3 v) => new(Vector3.Dot(v, X), Vector3.Dot(v, Y), Vector3.Dot(v, Z));
}
