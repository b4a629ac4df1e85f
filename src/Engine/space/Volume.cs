namespace Engine;

/// <summary>A space that rays and contacts meet. It turns and scales with its node.</summary>
public abstract class Volume : Component
{
    public Vector3 Center;
    public bool IsTrigger;
    public Bounds Bounds => throw null!;
}

public sealed class SphereVolume : Volume { public float Radius; }

public sealed class BoxVolume : Volume { public Vector3 Size; }

/// <summary>Upright.</summary>
public sealed class CapsuleVolume : Volume { public float Radius, Height; }
