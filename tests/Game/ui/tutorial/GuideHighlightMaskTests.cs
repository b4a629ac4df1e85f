/*
 * Checks the dark mask that leaves a hole around a target: the shape it draws and where it stops
 * the pointer. The constructor hands the target to SetArrow, and MeshWatcher, on the same node,
 * records the mesh through IMeshEdit. Bands turns six vertices at a time into one rectangle, while
 * Catches asks the PointerRouter what lies under a point.
 */
namespace Game.Tests;

public sealed class GuideHighlightMaskTests : WidgetTest
{
    private readonly MeshWatcher _mesh;
    private readonly Node _target;

    // A mask of 600 x 400, and a target of 200 x 80 at (30, -40) from its middle.
    public GuideHighlightMaskTests()
    {
        var node = new Node("Mask", Root);
        node.Add<UiRect>().Extra = new Vector2(600, 400);
        var mask = node.Add<GuideHighlightMask>();
        _mesh = node.Add<MeshWatcher>();
        _target = new Node("Hole", node);
        var rect = _target.Add<UiRect>();
        rect.Place = new Vector2(30, -40);
        rect.Extra = new Vector2(200, 80);
        mask.SetArrow(_target);
        Frame();
    }

    [Fact]
    public void Four_bands_frame_nine_tenths_of_the_target_and_follow_it()
    {
        // Nine tenths of 200 x 80 are 180 x 72; around (30, -40) the hole runs from -60 to 120
        // across and from -76 to -4 upwards. The bands come in the order left, top, right, bottom.
        Assert.Equal([(-300, -200, -60, 200), (-60, -4, 120, 200), (120, -200, 300, 200), (-60, -200, 120, -76)], Bands());

        Frame(3);
        // Nothing has moved, so the mesh must not be built again.
        Assert.Equal(1, _mesh.Builds);

        _target.Get<UiRect>()!.Place = Vector2.Zero;
        Frame();
        Assert.Equal((-90, 36, 90, 200), Bands()[1]);
    }

    /// <summary>
    /// The drawn hole ends at x = 120, the target itself at 30 + 100 = 130. So 125 still lets the
    /// pointer through and 135 does not.
    /// </summary>
    [Theory]
    [InlineData(30, -40, false)]
    [InlineData(125, -40, false)] // dark, yet on the target
    [InlineData(135, -40, true)]
    public void The_pointer_passes_only_over_the_target_and_nowhere_once_that_is_gone(float x, float y, bool isCaught)
    {
        Assert.Equal(isCaught, Catches(x, y));

        _target.DestroyNow();
        Frame();
        Assert.True(Catches(x, y));
    }

    private static bool Catches(float x, float y)
    {
        var hits = new List<Node>();
        // The mask is centred on the screen and one unit is one pixel, so its coordinates count
        // from the middle of the screen.
        PointerRouter.Current!.HitAll(App.ScreenSize / 2 + new Vector2(x, y), hits);
        return hits.Exists(hit => hit.Name == "Mask");
    }

    // Left, bottom, right, top.
    private (float, float, float, float)[] Bands() =>
        [.. _mesh.Vertices.Chunk(6).Select(band => (band[0].Position.X, band[0].Position.Y, band[2].Position.X, band[2].Position.Y))];

    private sealed class MeshWatcher : Component, IMeshEdit
    {
        public int Builds { get; private set; }
        public Vertex[] Vertices { get; private set; } = [];

        public void Edit(UiMesh mesh)
        {
            Builds++;
            Vertices = [.. mesh.Vertices];
        }
    }
}
