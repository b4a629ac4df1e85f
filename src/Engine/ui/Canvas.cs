namespace Engine;

/// <summary>
/// The root of an interface, as large as the screen or the camera's view. Below another canvas, a part with its own order.
/// </summary>
public sealed class Canvas : Component
{
    /// <summary>Those that run, in order of their appearance.</summary>
    internal static readonly RunningList<Canvas> Running = [];

    private Matrix4x4 _fromWorld;
    private int _seenPose;

    /// <summary>Shown by this camera, in front of it; without one over everything else.</summary>
    public Camera? Camera;

    /// <summary>Higher ones cover lower ones.</summary>
    public int Order;

    /// <summary>Below another canvas: draw by the order given here, not where the tree puts it.</summary>
    public bool OwnOrder;
    public bool TakesPointer = true;

    /// <summary>The screen that sizes and places are made for.</summary>
    public Vector2 Reference = new(1280, 720);

    /// <summary>0: the reference's width always fits; 1: its height does.</summary>
    public float MatchHeight;

    /// <summary>Pixels per unit whatever the screen; 0: from the reference.</summary>
    public float FixedScale;

    /// <summary>From the camera.</summary>
    public float Distance = 10;

    /// <summary>The first root of the scene loaded last; those that outlive scenes come after it.</summary>
    public static Canvas? First
    {
        get
        {
            Canvas? kept = null;
            foreach (var canvas in Running)
            {
                if (canvas.Root != canvas || canvas.IsAboutToEnd)
                    continue;

                if (!canvas.Node.IsKept)
                    return canvas;

                kept ??= canvas;
            }

            return kept;
        }
    }

    /// <summary>The outermost one around this, or itself.</summary>
    public Canvas Root
    {
        get
        {
            var root = this;
            for (var node = Node.Parent; node is not null; node = node.Parent)
                root = node.Get<Canvas>() ?? root;

            return root;
        }
    }

    /// <summary>Pixels per unit.</summary>
    public float Scale
    {
        get
        {
            if (Root != this)
                return Root.Scale;

            if (FixedScale > 0)
                return FixedScale;

            var (screen, reference) = (Pixels, Reference);
            if (screen.X <= 0 || screen.Y <= 0 || reference.X <= 0 || reference.Y <= 0)
                return 1;

            // Halfway between two sizes in ratio, not in pixels: half and double the reference cancel out.
            var byWidth = MathF.Log2(screen.X / reference.X);
            var byHeight = MathF.Log2(screen.Y / reference.Y);
            return MathF.Pow(2, byWidth + (byHeight - byWidth) * MatchHeight);
        }
    }

    /// <summary>It is destroyed at the end of this frame, by itself or with a node above.</summary>
    private bool IsAboutToEnd
    {
        get
        {
            var isLeaving = IsLeaving;
            for (var node = Node; node is not null; node = node.Parent)
                isLeaving |= node.IsLeaving;

            return isLeaving;
        }
    }

    /// <summary>The scale of a root as it was last fitted.</summary>
    internal float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Of the screen or the camera's target.</summary>
    internal Vector2 Pixels => Camera.OrNull()?.PixelSize ?? App.ScreenSize;

    /// <summary>What is drawn of it, if it is a root or has its own order.</summary>
    internal UiLayer Layer => field ??= new UiLayer(this);

    /// <summary>From the world to a root's own space.</summary>
    internal Matrix4x4 FromWorld
    {
        get
        {
            if (_seenPose != Node.PoseStamp)
            {
                _seenPose = Node.PoseStamp;
                Matrix4x4.Invert(Node.Matrix, out _fromWorld);
            }

            return _fromWorld;
        }
    }

    /// <summary>The same pose moved to the nearest whole pixel, if it is upright.</summary>
    internal Matrix4x4 OnWholePixels(Matrix4x4 pose)
    {
        if (MathF.Abs(pose.M12) + MathF.Abs(pose.M21) > 1e-4f)
            return pose;

        var (scale, area) = (PixelsPerUnit, UiRect.On(Node).Area);
        pose.M41 = MathF.Round((pose.M41 - area.X) * scale) / scale + area.X;
        pose.M42 = MathF.Round((pose.M42 - area.Y) * scale) / scale + area.Y;
        return pose;
    }

    internal Vector2 FromPixels(Vector2 screen)
    {
        var area = UiRect.On(Node).Area;
        return screen / PixelsPerUnit + new Vector2(area.X, area.Y);
    }

    /// <summary>All pixels whose middle lies inside.</summary>
    internal Rect ToPixels(Vector2 low, Vector2 high)
    {
        var area = UiRect.On(Node).Area;
        var corner = new Vector2(area.X, area.Y);
        low = (low - corner) * PixelsPerUnit;
        high = (high - corner) * PixelsPerUnit;
        var (x, y) = (MathF.Ceiling(low.X - 0.5f), MathF.Ceiling(low.Y - 0.5f));
        return new Rect(x, y, MathF.Ceiling(high.X - 0.5f) - x, MathF.Ceiling(high.Y - 0.5f) - y);
    }

    internal override IRunningList ListedIn => Running;

    internal override void Entered()
    {
        // A handler of the game that hears of another size must find the canvases in order.
        if (Running.Count == 1)
            App.Resized += FitAll;

        Fit();
    }

    internal override void Left()
    {
        if (Running.Count == 0)
            App.Resized -= FitAll;
    }

    internal static void FitAll()
    {
        foreach (var canvas in Running)
            canvas.Fit();
    }

    internal static void Reset() => Running.Clear();

    /// <summary>Gives a root the size of what it lies on, and its node the place.</summary>
    private void Fit()
    {
        var rect = UiRect.On(Node);
        if (Root != this)
        {
            rect.SetRootSize(null);
            return;
        }

        var pixels = Pixels;
        if (pixels.X < 1 || pixels.Y < 1)
            return; // minimised

        var scale = PixelsPerUnit = Scale;
        rect.SetRootSize(pixels / scale);
        if (Camera.OrNull() is not { } camera)
        {
            Place(new Vector3(pixels * rect.Pivot, 0), Quaternion.Identity, scale);
            return;
        }

        var low = camera.ToWorld(new Vector3(0, 0, Distance));
        var up = camera.ToWorld(new Vector3(0, pixels.Y, Distance));
        var pivot = camera.ToWorld(new Vector3(pixels * rect.Pivot, Distance));
        Place(pivot, camera.Node.Rotation, Vector3.Distance(low, up) / pixels.Y * scale);
    }

    private void Place(Vector3 position, Quaternion rotation, float scale)
    {
        Node.Position = position;
        Node.Rotation = rotation;
        var above = Node.Parent?.WorldScale ?? Vector3.One;
        Node.LocalScale = new Vector3(Ratio(scale, above.X), Ratio(scale, above.Y), Ratio(scale, above.Z));
    }

    private static float Ratio(float value, float by) => by == 0 ? value : value / by;
}
