/*
 * Tests a grid that places its children in cells, and the spring that moves a node to a target.
 * The helper Grid builds a grid with numbered children and runs one frame to lay them out; the
 * tests then add, remove or move children and compare their places. When smooth animation is on, a
 * place is reached over several frames, so those tests step time with Frame.
 */
using static Meridel.Grid;

namespace Game.Tests;

public class GridTests : WidgetTest
{
    private Meridel.Grid Grid(int children)
    {
        var grid = Element(Root, 0, 0, 400, 400).Add<Meridel.Grid>();
        (grid.arrangement, grid.maxPerLine) = (Arrangement.Vertical, 3);
        for (var i = 0; i < children; i++)
            Element(grid.Node, 0, 0, 10, 10).Name = $"{i}";

        Frame();
        return grid;
    }

    private static Vector2 PlaceOf(Node node) => node.Get<UiRect>()!.Place;

    /// <summary>
    /// The first cell lies at (50, -50) and the step is 110 both ways. With three in a line, index
    /// 4 is column 1, row 1: 50 + 110 and -50 - 110. Right mirrors x, UP adds rows upwards (-50 +
    /// 110 = 60), and Horizontal fills a column first. With zero per line, index 7 still yields the
    /// first cell.
    /// </summary>
    [Theory]
    [InlineData(Arrangement.Vertical, Pivot.Left, OrderDirection.DOWN, 3, 4, 160, -160)]
    [InlineData(Arrangement.Vertical, Pivot.Right, OrderDirection.DOWN, 3, 4, -160, -160)]
    [InlineData(Arrangement.Horizontal, Pivot.Left, OrderDirection.DOWN, 3, 2, 50, -270)]
    [InlineData(Arrangement.Vertical, Pivot.Left, OrderDirection.UP, 3, 3, 50, 60)]
    [InlineData(Arrangement.Vertical, Pivot.Left, OrderDirection.DOWN, 0, 7, 50, -50)]
    public void Every_child_has_its_cell(
        Arrangement arrangement, Pivot pivot, OrderDirection direction, int perLine, int index, float x, float y)
    {
        var grid = Grid(0);
        (grid.arrangement, grid.pivot, grid.orderDirection, grid.maxPerLine) = (arrangement, pivot, direction, perLine);

        Assert.Equal(new Vector3(x, y, 0), grid.CalculateIndexPos(index));
    }

    [Fact]
    public void Children_close_the_gap_that_another_leaves()
    {
        var grid = Grid(5);
        Assert.Equal(new Vector2(160, -160), PlaceOf(grid.Node.Child(4)));

        grid.RemoveChild(0);
        Assert.Equal("1", grid.GetChild(0)!.Name);
        Assert.Equal(new Vector2(50, -50), PlaceOf(grid.GetChild(0)!));

        // Children after the given index move back by one cell: the third goes from x 270 to 160.
        grid.RefreshPosition(1); // as if the one in the second cell were gone
        Assert.Equal(new Vector2(160, -50), PlaceOf(grid.GetChild(2)!));
    }

    [Fact]
    public void A_new_child_flies_to_its_cell_while_the_others_make_room()
    {
        var grid = Grid(2);
        grid.AnimateSmoothly = true;
        var card = Element(Root, 0, 0, 10, 10);

        // The last argument is an offset from the target cell: -50 + 200 = 150. The first frame
        // covers a tenth of the 200, which leads to 130.
        grid.AddChild(card, 1, new Vector3(0, 200, 0));
        Assert.Equal(new Vector2(160, 150), PlaceOf(card));
        Frame();
        Assert.Equal(new Vector2(160, 130), PlaceOf(card));
        Frame(12);

        Assert.Equal(new Vector2(160, -50), PlaceOf(card));
        Assert.Equal(new Vector2(270, -50), PlaceOf(grid.GetChild(2)!));
    }

    [Fact]
    public void A_spring_tells_once_that_it_has_arrived()
    {
        var card = Element(Root, 0, 0, 10, 10);
        var arrivals = 0;
        var spring = SpringPosition.Begin(card, new Vector3(100, 0, 0), 1, 20);
        spring.onFinished = () => arrivals++;

        Frame(5);
        // The node is already on its target, yet the listener is told in a later frame, after
        // which the spring switches itself off.
        Assert.Equal((new Vector2(100, 0), 0), (PlaceOf(card), arrivals));
        Frame(5);
        Assert.Equal((1, false), (arrivals, spring.Enabled));

        // The listener may send it on.
        spring.onFinished = () => SpringPosition.Begin(card, Vector3.Zero, 1, 50).onFinished = null;
        // This works on the same spring and keeps its listener: after the 200 is reached the card
        // is sent back to zero. The listener clears itself in doing so, or the card would restart
        // forever.
        SpringPosition.BeginLerp(card, Vector3.Zero, new Vector3(200, 0, 0), 0.33f);
        Frame(5);
        Assert.Equal(100, PlaceOf(card).X, 0.1f);
        Frame(20);
        Assert.Equal(Vector2.Zero, PlaceOf(card));

        // A duration of zero must lead straight to the target rather than divide by it.
        SpringPosition.BeginLerp(card, Vector3.Zero, new Vector3(50, 0, 0), 0);
        Frame(2);
        Assert.Equal(new Vector2(50, 0), PlaceOf(card));
    }
}
