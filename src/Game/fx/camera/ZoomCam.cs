namespace Meridel;

/// <summary>
/// The rig that carries a scene's main camera. Zooming moves the camera along its own z axis, panning moves the rig:
/// across the screen along z, up and down along x.
/// </summary>
public sealed partial class ZoomCam : Component, IFixedStep
{
    /// <summary>Metres of zoom per notch of the wheel.</summary>
    public int zoomRate = 5;
    /// <summary>The camera's z, farthest and nearest.</summary>
    public float minDistance = -70, maxDistance = -7;
    public float minZ = -20, maxZ = 5, minX = -20, maxX = 20;
    /// <summary>Metres of panning per pixel.</summary>
    public float ratio = 0.05f;
    /// <summary>Metres a second while an arrow key is held.</summary>
    public float keyUpDownStep = 1, keyLeftRightStep = 1;
    /// <summary>Where a battle begins for either side.</summary>
    public Vector3 leftPosition, rightPosition;

    /// <summary>Where the camera rests in the rig, whatever shakes it.</summary>
    public Vector3 CameraLocalPosition;

    private bool dragStart, scrollStart;
    private float _fingerDistance; // pixels, while two fingers zoom
    private Scene? _scene;         // whose load this rig waits for

    public static ZoomCam? Instance { get; private set; }

    /// <summary>Off while a card is selected or the tutorial holds the camera.</summary>
    public bool CanDrag { get; set; } = true;

    protected override void OnCreated() => Instance = this;

    protected override void OnStarted()
    {
        CameraLocalPosition = Camera.Main?.Node.LocalPosition ?? Vector3.Zero;
        Gestures.DragBegan += OnDragStart;
        Gestures.Dragged += OnDrag;
        Gestures.DragEnded += OnDragEnd;
        Gestures.Scrolled += OnScroll;
        _scene = SceneManager.Instance.EnteringScene;
        _scene?.LoadFinishHandler += OnLoadFinish;
        MoveEar();
    }

    protected override void OnDestroyed()
    {
        Gestures.DragBegan -= OnDragStart;
        Gestures.Dragged -= OnDrag;
        Gestures.DragEnded -= OnDragEnd;
        Gestures.Scrolled -= OnScroll;
        _scene?.LoadFinishHandler -= OnLoadFinish;
        if (Instance == this)
            Instance = null;
    }

    void IFixedStep.FixedStep()
    {
        Pinch();
        if (!scrollStart && !isMoveComplete)
            Move();

        if (Input.Held(Key.Down))
            Zoom(-keyUpDownStep * Clock.StepLength);
        else if (Input.Held(Key.Up))
            Zoom(keyUpDownStep * Clock.StepLength);
        else if (Input.Held(Key.Left))
            Pan(0, keyLeftRightStep * Clock.StepLength);
        else if (Input.Held(Key.Right))
            Pan(0, -keyLeftRightStep * Clock.StepLength);
    }

    /// <summary>Metres that a pixel covers at the depth of a point.</summary>
    public static float GetWorldPerScreenPixel(Vector3 worldPoint)
    {
        const int Pixels = 100;
        if (Camera.Main is not { } camera)
            return 0;

        var depth = Vector3.Dot(worldPoint - camera.Node.Position, camera.Node.Forward);
        var middle = new Vector3((int)App.ScreenSize.X / 2, (int)App.ScreenSize.Y / 2, depth);
        var half = new Vector3(0, Pixels / 2, 0);
        return Vector3.Distance(camera.ToWorld(middle - half), camera.ToWorld(middle + half)) / Pixels;
    }

    private void OnLoadFinish()
    {
        _scene!.LoadFinishHandler -= OnLoadFinish;
        _scene = null;
        if (Room.Current is null)
            return;

        Node.Position = Room.IsHomeGame || Room.IsOpenImageMode ? leftPosition : rightPosition;
        MoveEar();
    }

    private void OnDragStart(Node? go)
    {
        if (!CanDrag)
            return;

        dragStart = true;
        GameGuideData.Instance.DragScreenCallBack();
    }

    private void OnDrag(Node? go, Vector2 delta)
    {
        if (CanDrag && dragStart && !scrollStart)
            Pan(-delta.Y * ratio, delta.X * ratio);
    }

    private void OnDragEnd(Node? go) => dragStart = false;

    private void OnScroll(Node? go, float delta) => Zoom(zoomRate * delta);

    /// <summary>Two fingers zoom by how far they move apart.</summary>
    private void Pinch()
    {
        const float PixelsPerNotch = 100;
        if (Input.TouchCount < 2)
        {
            scrollStart = false;
            return;
        }

        var (one, two) = (Input.GetTouch(0), Input.GetTouch(1));
        var before = scrollStart ? _fingerDistance : Vector2.Distance(one.Position - one.Delta, two.Position - two.Delta);
        _fingerDistance = Vector2.Distance(one.Position, two.Position);
        scrollStart = true;
        Zoom((_fingerDistance - before) / PixelsPerNotch * zoomRate);
    }

    private void Zoom(float step)
    {
        if (Camera.Main is not { } camera)
            return;

        var z = Step(CameraLocalPosition.Z, step, minDistance, maxDistance);
        camera.Node.LocalPosition += new Vector3(0, 0, z - CameraLocalPosition.Z);
        CameraLocalPosition.Z = z;
        MoveEar();
    }

    private void Pan(float x, float z)
    {
        var place = Node.Position;
        var way = Node.Right * x + Node.Forward * z; // along its own axes; the limits are the world's
        Node.Position = new Vector3(Step(place.X, way.X, minX, maxX), place.Y + way.Y, Step(place.Z, way.Z, minZ, maxZ));
        MoveEar();
    }

    /// <summary>Stops exactly at the limit that it moves towards.</summary>
    private static float Step(float value, float step, float low, float high) => step switch
    {
        > 0 => MathF.Min(value + step, high),
        < 0 => MathF.Max(value + step, low),
        _ => value,
    };

    private static void MoveEar()
    {
        if (Camera.Main is { } camera)
            AudioManager.Instance?.SetPosition(camera.Node.Position);
    }
}
