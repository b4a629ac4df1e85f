namespace Engine;

/// <summary>Looks along the z axis of its node.</summary>
public sealed class Camera : Component
{
    /// <summary>Those that draw, lowest depth first after <see cref="Sort"/>.</summary>
    internal static readonly RunningList<Camera> Running = [];

    public static Camera? Main
    {
        get
        {
            foreach (var camera in Running)
                if (camera.IsMain)
                    return camera;
            return null;
        }
    }

    public bool IsMain, Orthographic, ClearColor = true;
    /// <summary>Cameras draw from the lowest to the highest.</summary>
    public float Depth;
    /// <summary>Of the whole height, in degrees.</summary>
    public float FieldOfView = 60;
    /// <summary>Half of what an orthographic camera sees in height, in metres.</summary>
    public float HalfHeight = 5;
    public float Near = 0.3f, Far = 1000;
    public Color Background;
    public int Layers = ~0;
    public RenderTarget? Target;

    public float Aspect => PixelSize is { Y: > 0 } size ? size.X / size.Y : 1;
    public int PixelHeight => (int)PixelSize.Y;

    internal Vector2 PixelSize => Target.Exists() ? new(Target.Width, Target.Height) : App.ScreenSize;

    // Hundreds of bars ask in every frame where their units are, so what is slow to work out is kept.
    private int? _viewPose;
    private (float Degrees, float Slope) _opening = (float.NaN, 0);

    internal Matrix4x4 View
    {
        get
        {
            if (_viewPose != Node.PoseStamp)
                (_viewPose, field) = (Node.PoseStamp, Matrix4x4.CreateLookToLeftHanded(Node.Position, Node.Forward, Node.Up));
            return field;
        }
    }

    /// <summary>Depth runs from 0 to 1.</summary>
    internal Matrix4x4 Projection
    {
        get
        {
            // Odd values from files and scripts give an odd picture, not an exception.
            var near = Orthographic ? Near : MathF.Max(Near, 0.001f);
            var far = MathF.Max(Far, near + 0.001f);
            if (Orthographic)
            {
                var height = MathF.Max(MathF.Abs(HalfHeight), 0.0001f) * 2;
                return Matrix4x4.CreateOrthographicLeftHanded(height * Aspect, height, near, far);
            }

            var angle = float.DegreesToRadians(Math.Clamp(FieldOfView, 0.01f, 179));
            return Matrix4x4.CreatePerspectiveFieldOfViewLeftHanded(angle, Aspect, near, far);
        }
    }

    /// <summary>x and y in pixels from the lower left corner, z = distance along the view axis.</summary>
    public Vector3 ToScreen(Vector3 world)
    {
        var seen = Vector3.Transform(world, View);
        var half = HalfSizeAt(seen.Z);
        var place = new Vector2(seen.X / half.X, seen.Y / half.Y);
        return new((place + Vector2.One) / 2 * PixelSize, seen.Z);
    }

    /// <summary>z = distance along the view axis.</summary>
    public Vector3 ToWorld(Vector3 screen)
    {
        var place = new Vector2(screen.X, screen.Y) / PixelSize * 2 - Vector2.One;
        var seen = new Vector3(place * HalfSizeAt(screen.Z), screen.Z);
        return Node.Position + Node.Right * seen.X + Node.Up * seen.Y + Node.Forward * seen.Z;
    }

    public Ray ScreenRay(Vector2 screen)
    {
        var origin = ToWorld(new(screen, Near));
        var way = Orthographic ? Node.Forward : Vector3.Normalize(origin - Node.Position);
        return new(origin, way);
    }

    /// <summary>By depth; equal ones keep their order, and mostly all do.</summary>
    internal static void Sort()
    {
        for (var i = 1; i < Running.Count; i++)
            for (var at = i; at > 0 && Running[at].Depth < Running[at - 1].Depth; at--)
                (Running[at], Running[at - 1]) = (Running[at - 1], Running[at]);
    }

    internal override IRunningList ListedIn => Running;

    /// <summary>Half of what is seen at this distance, in metres.</summary>
    private Vector2 HalfSizeAt(float distance)
    {
        if (_opening.Degrees != FieldOfView)
            _opening = (FieldOfView, MathF.Tan(float.DegreesToRadians(Math.Clamp(FieldOfView, 0.01f, 179)) / 2));

        var height = Orthographic ? MathF.Max(MathF.Abs(HalfHeight), 0.0001f) : _opening.Slope * (distance == 0 ? 0.0001f : distance);
        return new(height * Aspect, height);
    }
}
