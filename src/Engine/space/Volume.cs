namespace Engine;

/// <summary>A space that rays and contacts meet. It turns and scales with its node.</summary>
public abstract class Volume : Component
{
    private int _stamp = -1;
    private Vector3 _center;
    private Bounds _bounds;

    public Vector3 Center;
    public bool IsTrigger;

    /// <summary>The box along the world's axes around it, also after a move in the same step.</summary>
    public Bounds Bounds
    {
        get
        {
            Follow();
            return _bounds;
        }
    }

    /// <summary>Place in the list of <see cref="Space"/>.</summary>
    internal int Index { get; set; }

    /// <summary>A ray from outside meets the surface. The direction has length 1.</summary>
    internal abstract bool Meets(in Ray ray, out float distance, out Vector3 normal);

    /// <summary>To the nearest point of it, 0 inside.</summary>
    internal abstract float DistanceTo(Vector3 point);

    internal override void Entered() => Space.Add(this);

    internal override void Left() => Space.Remove(this);

    /// <summary>Brings the shape in the world up to date with the node and the volume's own settings.</summary>
    internal void Follow()
    {
        var stamp = Node.PoseStamp;
        if (stamp == _stamp && Center == _center && !HasNewSize())
            return;

        _stamp = stamp;
        _center = Center;
        _bounds = Shape(Node.Matrix);
    }

    private protected abstract bool HasNewSize();

    /// <summary>Computes the shape in the world and returns its bounds.</summary>
    private protected abstract Bounds Shape(in Matrix4x4 matrix);
}
