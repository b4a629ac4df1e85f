/*
 * Tests a scroll view that comes to rest on whole pages of 300 pixels. Make builds the pages and
 * places the content at -shown * 300, Drag makes one press, move and lift, and frames then let the
 * content settle. The left edge of the content shows the page reached, and _ends collects the
 * pages that were announced.
 */
namespace Game.Tests;

public sealed class ScrollPageTests : WidgetTest
{
    private const int PageWidth = 300;

    private readonly List<int> _ends = [];
    private ScrollView _view = null!;
    private ScrollPage _pages = null!;

    private float LeftEdge => _view.Content!.Place.X;

    private void Make(int pages, int shown, ScrollKind kind = ScrollKind.Clamped)
    {
        var view = Element(Root, 400, 100, PageWidth, 100);
        var content = Element(view, 0, 0, pages * PageWidth, 100);
        content.Add<GridLayout>().CellSize = new Vector2(PageWidth, 100);
        content.Get<UiRect>()!.Place = new Vector2(-shown * PageWidth, 0);
        view.Add<Picture>();
        _view = view.Add<ScrollView>();
        _view.Content = content.Get<UiRect>();
        _view.Horizontal = true;
        // Without inertia, movement after the lift comes from the paging alone.
        _view.Inertia = false;
        _view.Kind = kind;
        _pages = view.Add<ScrollPage>();
        _pages.updateEndDragValue = _ends.Add;
        Frame();
    }

    private void Drag(float pixels)
    {
        Press(_view.Node);
        Front.Input.Mouse += new Vector2(pixels, 0);
        Frame();
        Lift();
    }

    /// <summary>
    /// A move of 90 pixels falls back silently, while 130 turns the page in the direction of the
    /// drag, even though -730 is nearer to page 2. At either end the page stays the same but is
    /// still announced, because the drag was long enough.
    /// </summary>
    [Theory]
    [InlineData(5, 2, -140, 3, true)] // the content lies at -730: the view takes 10 pixels to begin
    [InlineData(5, 3, 180, 2, true)]  // there too, from the other side
    [InlineData(5, 2, -100, 2, false)]
    [InlineData(5, 0, 200, 0, true)]
    [InlineData(5, 4, -200, 4, true)]
    [InlineData(1, 0, -200, 0, true)]
    public void A_drag_settles_on_a_page_that_exists(int pages, int from, float pixels, int expected, bool isTold)
    {
        Make(pages, from, ScrollKind.Elastic);

        Drag(pixels);
        Frame(30);

        Assert.Equal(-expected * PageWidth, LeftEdge, 0.1f);
        Assert.Equal(isTold ? [expected] : [], _ends);
    }

    [Fact]
    public void It_covers_a_growing_share_of_the_way_and_then_calls_back()
    {
        Make(pages: 2, shown: 0);
        var isFinished = false;
        var edges = new List<float>();

        Drag(-110); // to -100
        _pages.FinishDrag(() => isFinished = true);
        for (var i = 0; i < 5; i++)
        {
            edges.Add(MathF.Round(LeftEdge, 1));
            Frame();
        }

        // The share of the remaining way grows by a fifth each frame: from -100, 20% of 200 leads
        // to -140, 40% of 160 to -204, 60% of 96 to -261.6, 80% of 38.4 to -292.3, then all of it.
        // The first step belongs to the lift.
        Assert.Equal([-140, -204, -261.6f, -292.3f, -300], edges);
        Assert.False(isFinished);
        Frame();
        Assert.True(isFinished);
    }

    [Fact]
    public void A_short_drag_during_the_settling_ends_on_the_page_that_was_being_reached()
    {
        Make(pages: 3, shown: 0);

        Drag(-110);
        // Only 20 of these pixels move the content, too few to turn a page. The fallback is page
        // 1, the target of the first drag, not page 0 where it began.
        Drag(30);
        Frame(5);

        Assert.Equal(-PageWidth, LeftEdge, 0.1f);
    }
}
