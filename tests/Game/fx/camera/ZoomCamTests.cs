/*
 * Checks how the camera rig zooms, pans, obeys the tutorial and takes its place when a battle
 * begins. The constructor builds a rig with the camera as its child: zooming moves the child along
 * z, panning moves the rig on x and z. Tests write touches or wheel turns to Front.Input and run
 * frames, in which ZoomCam answers them. Input and GameGuideData are shared, so Dispose clears the
 * fingers and replaces the callback.
 */
namespace Game.Tests;

public sealed class ZoomCamTests : TestGame
{
    /// <summary>
    /// Inactive until limits and position are set, so that the component starts with them.
    /// </summary>
    private readonly Node _rig = new("Rig") { Active = false };
    private readonly Node _camera;
    private readonly ZoomCam _zoom;
    private int _moves;

    public ZoomCamTests()
    {
        _camera = new Node("Camera", _rig) { LocalPosition = new Vector3(0, 0, -34) };
        _camera.Add<Camera>().IsMain = true;
        _zoom = _rig.Add<ZoomCam>();
        (_zoom.minDistance, _zoom.maxDistance) = (-52, -16);
        (_zoom.minX, _zoom.maxX, _zoom.minZ, _zoom.maxZ) = (-4, 4, -14, 14);
        _rig.Position = new Vector3(3, 0, 0);
        _rig.Active = true;
        GameGuideData.Instance.moveCameraCallBack = () => _moves++;
        Frame();
    }

    public override void Dispose()
    {
        _rig.DestroyNow();
        GameGuideData.Instance.moveCameraCallBack = () => { };
        Front.Input.Fingers.Clear();
        Frame();
        base.Dispose();
    }

    /// <summary>
    /// One frame for each phase. The last has no movement, so the pan comes from the middle one.
    /// </summary>
    private static void Drag(float x, float y)
    {
        var from = new Vector2(600, 300);
        Front.Input.Fingers.Add(new Touch(0, from, Vector2.Zero, TouchPhase.Began));
        Frame();
        Front.Input.Fingers[0] = new Touch(0, from + new Vector2(x, y), new Vector2(x, y), TouchPhase.Moved);
        Frame();
        Front.Input.Fingers[0] = Front.Input.Fingers[0] with { Delta = Vector2.Zero, Phase = TouchPhase.Ended };
        Frame();
    }

    /// <summary>
    /// One notch is 5 m: -34 + 5 = -29. Four would give -14 and stop at -16; four back would give
    /// -54 and stop at -52.
    /// </summary>
    [Theory]
    [InlineData(1, -29)]
    [InlineData(-2, -44)]
    [InlineData(4, -16)]
    [InlineData(-4, -52)]
    public void The_wheel_zooms_and_stops_at_the_limits(float wheel, float z)
    {
        Front.Input.Wheel = wheel;
        Frame();

        Assert.Equal(z, _camera.LocalPosition.Z, 4);
    }

    /// <summary>
    /// 100 pixels move the rig 5 m. Dragging along x raises z, 0 + 5 = 5; dragging along y lowers
    /// x, 3 - 5 = -2.
    /// </summary>
    [Theory]
    [InlineData(100, 0, 3, 5)]
    [InlineData(-1000, 0, 3, -14)]
    [InlineData(0, 100, -2, 0)] // the map follows the finger
    [InlineData(0, -1000, 4, 0)]
    public void A_drag_pans_and_stops_at_the_limits(float x, float y, float rigX, float rigZ)
    {
        Drag(x, y);

        Assert.Equal(new Vector3(rigX, 0, rigZ), _rig.Position);
    }

    /// <summary>
    /// Half a turn reverses the pan: 40 pixels are 2 m, now towards negative z. The limits do not
    /// turn with the rig, so 1000 pixels end at minZ.
    /// </summary>
    [Theory]
    [InlineData(40, -2)]
    [InlineData(1000, -14)]
    public void A_turned_rig_pans_along_its_own_axes_within_the_limits(float x, float rigZ)
    {
        _rig.LocalAngles = new Vector3(0, 180, 0);

        Drag(x, 0);

        Assert.Equal(rigZ, _rig.Position.Z, 0.001f);
    }

    [Fact]
    public void While_a_card_is_selected_a_drag_does_not_pan()
    {
        _zoom.CanDrag = false;
        Drag(100, 100);

        Assert.Equal(new Vector3(3, 0, 0), _rig.Position);
    }

    [Fact]
    public void The_tutorial_can_hold_the_camera()
    {
        GameGuideData.Instance.LockCamera(true);
        Drag(100, 100);
        Assert.Equal(new Vector3(3, 0, 0), _rig.Position);

        GameGuideData.Instance.LockCamera(false);
        Assert.True(_zoom.CanDrag);
    }

    /// <summary>
    /// The gap grows from 100 to 200 pixels, which zooms 5 m. The frames after that, with the
    /// fingers left in place, must add nothing.
    /// </summary>
    [Fact]
    public void Two_fingers_zoom_by_how_far_they_part()
    {
        Front.Input.Fingers.Add(new Touch(0, new Vector2(500, 300), Vector2.Zero, TouchPhase.Began));
        Front.Input.Fingers.Add(new Touch(1, new Vector2(600, 300), Vector2.Zero, TouchPhase.Began));
        Frame();
        Front.Input.Fingers[1] = new Touch(1, new Vector2(700, 300), new Vector2(100, 0), TouchPhase.Moved);
        Frame(seconds: 3 * Clock.StepLength);
        Frame(2);

        Assert.Equal(-29, _camera.LocalPosition.Z, 4);
        Assert.Equal(new Vector3(3, 0, 0), _rig.Position);
    }

    /// <summary>
    /// The zoom counts from the unshaken place, -34 + 5 = -29, and the shake of 0.2 stays on top:
    /// -28.8.
    /// </summary>
    [Fact]
    public void Zooming_a_shaken_camera_leaves_no_trace_of_the_shake()
    {
        _camera.LocalPosition += new Vector3(0.5f, -0.3f, 0.2f);
        Front.Input.Wheel = 1;
        Frame();

        Assert.Equal(new Vector3(0, 0, -29), _zoom.CameraLocalPosition);
        Assert.Equal(-28.8f, _camera.LocalPosition.Z, 4);
    }

    [Fact]
    public void The_tutorial_leads_the_camera_to_a_place_and_hears_when_it_is_there()
    {
        GameGuideData.Instance.MoveCamera(new Vector3(3, 0, 10), speed: 0.5f);
        Frame(17);
        Assert.Equal((false, 0), (_zoom.IsMoveComplete(), _moves));

        Frame(5);
        Assert.Equal((true, 1), (_zoom.IsMoveComplete(), _moves));
        Assert.Equal(9, _rig.Position.Z, 4);
    }

    [Fact]
    public void A_battle_begins_on_the_players_side_and_only_once()
    {
        // EnteringScene is set before the rig is made and cleared after its first frame, so the
        // rig has to take hold of the scene in between.
        var scene = SceneManager.Instance.EnteringScene = new LoginScene();
        var rig = new Node("Rig").Add<ZoomCam>();
        rig.rightPosition = new Vector3(0, 0, 9); // who is not of team 0 plays away
        Frame();
        SceneManager.Instance.EnteringScene = null;
        CreateEmptyRoom();

        scene.OnLoadFinishHandler();
        Room.DestoryRoom();
        Assert.Equal(rig.rightPosition, rig.Node.Position);

        rig.Node.Position = Vector3.Zero;
        scene.OnLoadFinishHandler();
        Assert.Equal(Vector3.Zero, rig.Node.Position);
        rig.Node.DestroyNow();
    }

    /// <summary>
    /// Depth along the view counts, not the straight distance: 5 m to the side leave it at 10.
    /// </summary>
    [Fact]
    public void A_pixel_in_the_distance_covers_more()
    {
        var camera = _camera.Get<Camera>()!;
        camera.FieldOfView = 90;
        Front.ScreenSize = new Vector2(1280, 720);

        // 90 degrees see 20 m at a distance of 10 m.
        Assert.Equal(20 / 720f, ZoomCam.GetWorldPerScreenPixel(_camera.Position + new Vector3(5, 0, 10)), 5);
    }
}
