/*
 * Checks which panels stay open when another opens, how the Back key closes them, and that a
 * destroyed panel can be collected. Open builds a panel and activates it, _panels keeps the nodes
 * in order of creation, and OpenPanels lists the names of those still active in that order.
 * Dispose destroys them before the base class cleans up.
 */
using System.Runtime.CompilerServices;
using static Meridel.SetOpenPanel.PanelOrderPriority;

namespace Game.Tests;

public sealed class SetOpenPanelTests : TestGame
{
    private readonly List<Node> _panels = [];

    private string[] OpenPanels => [.. from panel in _panels where panel.Active select panel.Name];

    public override void Dispose()
    {
        foreach (var panel in _panels)
            panel.DestroyNow();

        base.Dispose();
    }

    [Theory]
    [InlineData(One, "One", "None", "One")]
    [InlineData(Two, "One", "Two", "None", "Two")]
    [InlineData(Three, "One", "Two", "Three", "None", "Three")]
    [InlineData(None, "One", "Two", "Three", "None", "None")]
    public void A_panel_that_opens_hides_those_of_lower_priority(SetOpenPanel.PanelOrderPriority opened, params string[] left)
    {
        // Opened from the highest priority down, so that none hides another and four are active
        // before the fifth. Opening One again then hides Two and Three, but not its equal or None,
        // which leaves One, None, One.
        Open(One);
        Open(Two);
        Open(Three);
        Open(None);

        Open(opened);

        Assert.Equal(left, OpenPanels);
    }

    [Fact]
    public void The_Back_key_closes_the_panel_that_was_opened_last()
    {
        Open(Two);
        Open(Three);
        Open(None, special: true).ShowPanel(true);
        Open(Three, special: true); // its script has not opened it

        // The first press closes None, the second the plain Three, the third Two. The special
        // Three stays, because ShowPanel was not called for it and Back does not know of it.
        foreach (var left in (string[])["Two Three Three", "Two Three", "Three"])
        {
            AndroidEvent.Instance.KeyFunctionDispose();
            Assert.Equal(left, string.Join(' ', OpenPanels));
            Frame(10); // a second press at once would not count
        }
    }

    [Fact]
    public void A_special_panel_that_was_never_active_is_forgotten_when_it_is_gone()
    {
        var gone = OpenAndDestroy();

        Open(One);
        Frame(3);
        // The reference dies only if nothing holds the panel any more, the record of opened panels
        // included.
        GC.Collect();

        Assert.False(gone.IsAlive);
    }

    // Apart, so that the test itself holds nothing.
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static WeakReference OpenAndDestroy()
    {
        var panel = new Node("Special") { Active = false }.Add<SetOpenPanel>();
        panel.specialPanel = true;
        panel.ShowPanel(true);
        panel.Node.DestroyNow();
        return new WeakReference(panel);
    }

    private SetOpenPanel Open(SetOpenPanel.PanelOrderPriority order, bool special = false)
    {
        // Starts inactive so that order and specialPanel are set before activation puts the panel
        // among the others.
        var node = new Node(order.ToString()) { Active = false };
        var panel = node.Add<SetOpenPanel>();
        (panel.order, panel.specialPanel) = (order, special);
        _panels.Add(node);
        node.Active = true;
        return panel;
    }
}
