/*
 * Checks that shapes asked for through the static DebugShapes calls are drawn for one frame only,
 * and that warm drawing allocates nothing. They show only while a DebugShapes component stands in
 * the world. xUnit makes the class anew for each test, so each has its own TestDrawing.
 */
namespace Engine.Tests;

public sealed class DebugShapesTests : IDisposable
{
    private readonly TestDrawing _drawing = new();

    public void Dispose() => _drawing.Dispose();

    [Fact]
    public void Shapes_are_shown_in_the_one_frame_that_they_were_added_in()
    {
        DebugShapes.Box(new Bounds(new Vector3(0, 0, 5), Vector3.One), Color.White); // nobody shows it
        var shapes = new Node("Shapes").Add<DebugShapes>();
        shapes.Shared = new Material(TestDrawing.Glass);
        Assert.Equal(0, Corners());

        DebugShapes.Line(new Vector3(-1, 0, 5), new Vector3(1, 0, 5), Color.White);
        Assert.Equal(6, Corners());
        Assert.Equal((-1, 1), (_drawing.List.Triangles[..6].Min(corner => corner.Position.X), _drawing.List.Triangles[..6].Max(corner => corner.Position.X)));

        DebugShapes.Box(new Bounds(new Vector3(0, 0, 5), Vector3.One), Color.White);
        // 6 corners for each of 12 edges make 72; 78 would mean that the line of the frame before
        // had stayed.
        Assert.Equal(12 * 6, Corners());
        Assert.Equal(0, Corners());

        shapes.Enabled = false;
        Assert.False(DebugShapes.AreShown);
    }

    [Fact]
    public void Warm_shapes_make_no_garbage()
    {
        new Node("Shapes").Add<DebugShapes>().Shared = new Material(TestDrawing.Glass);
        // These frames let the buffers grow, so that only the steady state is measured.
        AddAndDraw(10);

        var before = GC.GetAllocatedBytesForCurrentThread();
        AddAndDraw(10);

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void AddAndDraw(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                DebugShapes.Box(new Bounds(new Vector3(0, 0, 5), Vector3.One), Color.White);
                DebugShapes.Ball(new Vector3(0, 0, 5), 1, Color.White);
                _drawing.Frame();
            }
        }
    }

    private int Corners()
    {
        _drawing.Frame();
        // Anything but exactly one item counts as 0, so a number above 0 also proves that the
        // shapes share one item.
        return _drawing.Items is [var item] ? item.Count : 0;
    }
}
