namespace Engine;

/// <summary>A space that rays and contacts meet. It turns and scales with its node.</summary>
public abstract class Volume : Component
{
    private Bounds _bounds;
    private int _stamp = -1;

    [Stored]
    public Vector3 Center
    {
        get;
        set
        {
            field = value;
            Resized();
        }
    }

    public bool IsTrigger;

    /// <summary>The box along the world's axes around it, also after a move in the same step.</summary>
    public Bounds Bounds
    {
        get
        {
            var stamp = Node.PoseStamp;
            if (stamp != _stamp)
            {
                _stamp = stamp;
                _bounds = Shape(Node.ToWorld(Center), new Axes(Node));
            }

            return _bounds;
        }
    }

    /// <summary>Place in the list of <see cref="Space"/>, -1 while not running.</summary>
    internal int Index { get; set; } = -1;

    /// <summary>A ray from outside meets the surface. The direction has length 1.</summary>
    internal abstract bool Meets(in Ray ray, out float distance, out Vector3 normal);

    /// <summary>To the nearest point of it, 0 inside.</summary>
    internal abstract float DistanceTo(Vector3 point);

    internal override void Entered() => Space.Add(this);

    internal override void Left() => Space.Remove(this);

    /// <summary>A setting has changed: the shape in the world is no longer right.</summary>
    private protected void Resized()
    {
        _stamp = -1;
        Space.Forget(this);
    }

    /// <summary>Computes the shape in the world and returns its bounds.</summary>
    private protected abstract Bounds Shape(Vector3 center, Axes axes);
}
