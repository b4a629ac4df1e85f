/*
 * Checks timed scrolling and the watch on a band of the view, with a scroll view that the
 * constructor builds anew for each test. Positions are shares of the 1,000 units that the content
 * can travel, 1 being the top, where every test starts.
 */
namespace Game.Tests;

public sealed class UIScrollControlTests : WidgetTest
{
    private readonly ScrollView _view;
    private readonly UIScrollControl _control;

    // 200 high, over a content of 1,200.
    public UIScrollControlTests()
    {
        var view = Element(Root, 0, 0, 100, 200);
        _view = view.Add<ScrollView>();
        _view.Content = Element(view, 0, 0, 100, 1200).Get<UiRect>();
        _view.Vertical = true;
        _control = view.Add<UIScrollControl>();
        Frame();
    }

    /// <summary>
    /// A frame is 0.033 s, so five make half of 0.33 s. Ten reach 0.33 of 0.332 s and would leave
    /// 0.006, more than the tolerance, so the control itself must close that gap.
    /// </summary>
    [Theory]
    [InlineData(0.33f, 5, 0.5f)]
    [InlineData(0.332f, 10, 0)] // near enough is there
    [InlineData(0, 1, 0)]
    public void It_scrolls_evenly_and_ends_on_the_very_place(float seconds, int frames, float expected)
    {
        _control.ChangeScrollPosition(0, seconds);

        Frame(frames);

        Assert.Equal(expected, _view.Position.Y, 0.001f);
    }

    [Fact]
    public void Each_crossing_of_the_band_is_told_once_until_the_listeners_are_removed()
    {
        var watched = Element(_view.Content!.Node, 0, 100, 100, 50).Get<UiRect>();
        var top = _view.Node.Position.Y;
        var told = new List<bool>();
        var moves = 0;
        _view.Moved += () => moves++;
        _control.callback = told.Add;
        _control.IncludeShowObj(watched, new Vector2(top, top - 200));
        _control.IncludeShowObj(watched, new Vector2(top, top - 200));

        // The element starts in the band, is out of it at 0.85 (150 units down) and back at 1.
        // That makes two crossings with one call each, though it was registered twice.
        ScrollTo(0.95f, 0.85f, 0.5f, 1);
        _control.RemoveListeners();
        ScrollTo(0.5f);

        Assert.Equal([true, false], told);
        Assert.Equal(5, moves); // a recycling list on the same view goes on
    }

    private void ScrollTo(params float[] positions)
    {
        foreach (var position in positions)
        {
            _view.Position = new Vector2(0, position);
            Frame();
        }
    }
}
