namespace Engine;

/// <summary>A space that rays and contacts meet. It turns and scales with its node.</summary>
public abstract class Volume : Component
{
    private Bounds _bounds;
    private int _stamp = -1;

    private protected Volume() => Footprint = new VolumeFootprint(this);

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

    /// <summary>A mask: it makes no contact with volumes on these layers. Rays and searches take no notice of it.</summary>
    public int IgnoredLayers;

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

    internal Footprint Footprint { get; }

    /// <summary>A <see cref="Body"/> runs on its node.</summary>
    internal bool IsMoving { get; private set; }

    internal bool Ignores(Volume other) => (IgnoredLayers & 1 << other.Node.Layer) != 0;

    internal abstract bool Overlaps(Volume other);

    internal abstract bool Overlaps(in RoundShape round);

    internal abstract bool Overlaps(in BoxShape box);

    /// <summary>A ray from outside meets the surface. The direction has length 1.</summary>
    internal abstract bool Meets(in Ray ray, out float distance, out Vector3 normal);

    /// <summary>To the nearest point of it, 0 inside.</summary>
    internal abstract float DistanceTo(Vector3 point);

    internal void LookForBody()
    {
        IsMoving = Node.Components.Exists(static component => component is Body { IsRunning: true });
        if (IsMoving)
            Contacts.Add(this);
    }

    internal override void Entered()
    {
        Space.Cells.Add(Footprint);
        LookForBody();
    }

    internal override void Left() => Space.Cells.Remove(Footprint);

    /// <summary>A setting has changed: the shape in the world is no longer right.</summary>
    private protected void Resized()
    {
        _stamp = -1;
        Footprint.Moved();
    }

    /// <summary>Computes the shape in the world and returns its bounds.</summary>
    private protected abstract Bounds Shape(Vector3 center, Axes axes);

    private sealed class VolumeFootprint(Volume volume) : Footprint(Space.Cells, volume)
    {
        public override void Measure()
        {
            var bounds = volume.Bounds;
            Low = bounds.Center - bounds.Extents;
            High = bounds.Center + bounds.Extents;
            LayerMask = 1 << volume.Node.Layer;
        }
    }
}
