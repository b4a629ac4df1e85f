/*
 * Tries out three debug tools in a running world: the overlap test of two boxes, the capture of a
 * camera's picture and the text field with its clipboard keys. The tests set mouse, buttons and
 * keys directly on the world's front and then run frames so that the components see the change.
 * PressOnCamera and Command hold the input sequences that are used more than once.
 */
namespace Game.Tests;

public sealed class DebugToolTests : IDisposable
{
    private readonly TestWorld _world = new();

    public void Dispose() => _world.Dispose();

    [Theory]
    [InlineData(0, true)]
    [InlineData(90, false)]
    public void A_long_box_reaches_another_only_when_it_points_at_it(float yaw, bool overlaps)
    {
        var controller = new Node("Boxes").Add<CalculateController>();
        // As a unit cube scaled to 6 along z, this box reaches to z = 3, and the small one covers
        // 2.5 to 3.5. Turned by 90 degrees, it reaches just 0.5 along z and misses.
        controller.objATr = new Node("Long") { LocalScale = new Vector3(1, 1, 6), Angles = new Vector3(0, yaw, 0) };
        controller.objBTr = new Node("Small") { Position = new Vector3(0, 0, 3) };

        _world.Frame();

        Assert.Equal(overlaps, controller.isCollision);
    }

    [Fact]
    public void Boxes_that_were_never_made_are_not_tested()
    {
        new Node("Boxes").Add<CalculateController>();

        _world.Frame(60); // just under two seconds: the start and the first test

        _world.ExpectError("objATr or objBTr is nil");
        _world.ExpectError("objATr or objBTr is nil");
    }

    [Fact]
    public void One_press_takes_one_picture_of_the_size_of_the_target()
    {
        PressOnCamera();

        // The message of success also goes through the log as an error line, so it has to be
        // expected here.
        _world.ExpectError("Capture finish");
        var picture = Texture.Decode(File.ReadAllBytes(Path.Combine(App.LiveFolder, "Capture.png")))!;
        Assert.Equal((64, 32), (picture.Width, picture.Height));
    }

    [Fact]
    public void A_picture_that_cannot_be_written_is_no_success_and_leaves_the_target_as_it_was()
    {
        // A folder that already bears the name of the picture makes writing the file fail.
        Directory.CreateDirectory(Path.Combine(App.LiveFolder, "Capture.png"));

        PressOnCamera();

        _world.ExpectError("Capture.png");
        // The render target must be given back even though the writing failed.
        Assert.Null(Draw.Target);
    }

    [Fact]
    public void A_field_copies_and_pastes_when_the_key_is_released()
    {
        var form = new Node("Form").Add<Form>();
        _world.Frame();
        _world.Front.Input.Mouse = new Vector2(20, 710);
        _world.Front.Input.Buttons[0] = true;
        _world.Frame();
        _world.Front.Input.Buttons[0] = false;

        // The release of the mouse is first seen in the frame of this command. A then selects the
        // whole text, and C copies it.
        Command(Key.A);
        Command(Key.C);
        Assert.Equal("old", _world.Front.Clipboard);

        _world.Front.Clipboard = "new";
        // The first paste replaces the selected "old" with "new"; the second finds no selection
        // and appends, which gives "newnew". The other field was not clicked and keeps its text.
        Command(Key.V);
        Command(Key.V);
        Assert.Equal(("newnew", "other"), (form.First, form.Second));
        // Called outside the drawing of the debug GUI, the field returns its text unchanged.
        Assert.Equal("kept", GUITool.TextField("kept"));
    }

    private void PressOnCamera()
    {
        var node = new Node("Camera");
        node.Add<Camera>().Target = new RenderTarget(64, 32, 0);
        node.Add<CaptureTest>();
        _world.Frame(2);
        // The button stays down for all five frames, so one picture per frame would show as
        // further messages.
        _world.Front.Input.Buttons[0] = true;
        _world.Frame(5);
    }

    private void Command(Key key)
    {
        var keys = _world.Front.Input.Keys;
        // The control key is not let go, so it is still down in the frame in which the other key
        // is released and the command takes effect.
        keys[(int)Key.LeftControl] = keys[(int)key] = true;
        _world.Frame();
        keys[(int)key] = false;
        _world.Frame();
    }

    private sealed class Form : Component, IDebugGui
    {
        public string First = "old", Second = "other";

        public void DrawDebugGui()
        {
            // The edited text is the return value and must be stored, or the next frame would draw
            // the old one again.
            First = GUITool.TextField(First);
            Second = GUITool.TextField(Second);
        }
    }
}
