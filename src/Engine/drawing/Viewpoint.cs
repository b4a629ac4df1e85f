namespace Engine;

/// <summary>From where one pass looks: a camera, or the screen itself for what lies over all.</summary>
internal readonly struct Viewpoint
{
    /// <summary>(0, 0) to (1, 1) is all of the target.</summary>
    public static readonly Viewpoint Whole = new(Vector2.One);

    public readonly Matrix4x4 View, Projection;
    public readonly Vector3 Position, Right, Up, Forward;
    public readonly Frustum Frustum;
    private readonly bool _parallel;

    public Viewpoint(Camera camera)
    {
        View = camera.View;
        Projection = camera.Projection;
        Frustum = new(View * Projection);
        (Position, Right, Up, Forward) = (camera.Node.Position, camera.Node.Right, camera.Node.Up, camera.Node.Forward);
        _parallel = camera.Orthographic;
    }

    /// <summary>One world unit is one pixel, the origin is bottom left.</summary>
    public Viewpoint(Vector2 pixels)
    {
        const float depth = 10000; // room for models and effects that stand in an interface
        View = Matrix4x4.Identity;
        Projection = Matrix4x4.CreateOrthographicOffCenterLeftHanded(0, pixels.X, 0, pixels.Y, -depth, depth);
        Frustum = new(Projection);
        (Position, Right, Up, Forward) = (new(pixels / 2, -depth), Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ);
        _parallel = true;
    }

    public Vector3 WayTo(Vector3 point) => _parallel ? Forward : point - Position;

    public float DepthOf(Vector3 point) => Vector3.Dot(point - Position, Forward);
}
