/*
 * Tests the bag's stacks and slots, and items that lie on the board until a unit picks them up or
 * their time runs out. The constructor adds item rows with different stack limits, and most tests
 * fill a fresh ItemPanel of their own. The pickup test uses the local player's panel from
 * ItemPanelMng instead, since that is where loot goes.
 */
namespace Whole.Tests;

public sealed class ItemTests : UnitsOnMeadow
{
    private const int Marble = 10001, Bead = 10002, Crown = 10003, Sand = 10004;

    private readonly ItemPanel _bag = new();

    public ItemTests()
    {
        Own.Row("itemdata", Bead, like: Marble, ("PileNumMax", 10));
        // A limit of 0 means no stacking: each crown takes a slot of its own.
        Own.Row("itemdata", Crown, like: Marble, ("PileNumMax", 0));
        Own.Row("itemdata", Sand, like: Marble, ("PileNumMax", int.MaxValue));
        _bag.InitPanel(ItemPanelType.ItemPanelPack);
    }

    [Fact]
    public void A_full_bag_takes_only_what_fills_up_a_stack()
    {
        // 25 beads make stacks of 10, 10 and 5, which with 27 crowns fill 30 slots. The last stack
        // has room for 5 more beads, so 6 are refused as a whole.
        Assert.True(_bag.AddItem(Bead, 25) && _bag.AddItem(Crown, 27));
        Assert.Equal(30, _bag.ItemPosTotal);

        Assert.False(_bag.AddItem(Bead, 6) || _bag.AddItem(Marble, 1) || _bag.AddItem(Crown, 1));
        Assert.True(_bag.AddItem(Bead, 5));
        Assert.False(_bag.AddItem(Bead, 1));

        Assert.True(_bag.RemoveItem(Bead, 11));
        // 30 - 11 leaves 19 beads in two stacks, beside the 27 crowns.
        Assert.Equal((19, 29), (_bag.ItemCountById(Bead), _bag.ItemPosTotal));
        Assert.True(_bag.RemoveItem(Bead, 19));
        Assert.Equal((false, 27), (_bag.IsExistItem(Bead), _bag.ItemPosTotal));
    }

    [Fact]
    public void A_group_that_fails_halfway_is_taken_back()
    {
        // The override makes AddItem fail for crowns alone. There is room for the group, so the
        // failure comes after beads and marble have gone in, and those must be taken out again.
        Own.Run($"""
            ScriptOverrides.Set('ItemPanel.AddItem', function(bag, id, count)
              return id ~= {Crown} and ScriptOverrides.Original('ItemPanel.AddItem', bag, id, count)
            end)
            """);
        _bag.AddItem(Bead, 5);

        Assert.False(_bag.AddGroupItem([Bead, Marble, Crown], [10, 1, 1]));

        Assert.Equal((5, false, 1), (_bag.ItemCountById(Bead), _bag.IsExistItem(Marble), _bag.ItemPosTotal));
    }

    [Fact]
    public void Counts_that_make_no_sense_change_nothing()
    {
        _bag.AddItem(Bead, 5);
        _bag.AddItem(Sand, 5);

        Assert.False(_bag.RemoveItem(Bead, -5) || _bag.RemoveItem(Bead, 6) || _bag.AddItem(Bead, 0) || _bag.AddItem(10999, 1));
        // 5 + int.MaxValue does not fit into an int; a sum that wrapped round to a negative number
        // would pass a check against the limit.
        Assert.False(_bag.AddItem(Bead, int.MaxValue) || _bag.AddItem(Sand, int.MaxValue) || _bag.AddItem(Crown, int.MaxValue));
        Assert.Equal((5, 5, 2), (_bag.ItemCountById(Bead), _bag.ItemCountById(Sand), _bag.ItemPosTotal));
    }

    /// <summary>
    /// 11 beads take 2 slots, so 28 crowns just fit into 30 and 29 do not. An id given twice, or
    /// lists of unequal length, are refused too.
    /// </summary>
    [Theory]
    [InlineData(new[] { Bead, Crown }, new[] { 11, 28 }, 30)]
    [InlineData(new[] { Bead, Crown }, new[] { 11, 29 }, 0)]
    [InlineData(new[] { Bead, Bead }, new[] { 1, 1 }, 0)]
    [InlineData(new[] { Bead, Crown }, new[] { 1 }, 0)]
    public void A_group_goes_in_whole_or_not_at_all(int[] ids, int[] counts, int slots)
    {
        Assert.Equal(slots > 0, _bag.AddGroupItem(ids, counts));
        Assert.Equal(slots, _bag.ItemPosTotal);
    }

    [Fact]
    public void A_dropped_item_goes_to_one_of_the_local_players_units_and_counts_as_loot()
    {
        var bag = ItemPanelMng.Panel(ItemPanelType.ItemPanelPack)!;
        Standing(1, Pikeman, 5, 4);
        Standing(0, Pikeman, -0.4f, 4);
        Standing(0, Pikeman, 0.4f, 4);

        var atEnemy = Drop(5, 4, seconds: 10);
        // Two own units are equally near, yet the bead must be counted once.
        var betweenOwn = Drop(0, 4, seconds: 10);
        Frame(2);

        Assert.Equal((true, false), (atEnemy.Exists(), betweenOwn.Exists()));
        Assert.Equal(1, Battle.LocalPlayer.Statistics.GetItemList()[Bead]);
        Assert.True(bag.RemoveItem(Bead, 1) && !bag.IsExistItem(Bead));
    }

    [Fact]
    public void An_item_lies_for_its_time_of_the_battle_whatever_the_frame_rate()
    {
        _ = Battle;
        var item = Drop(0, 4, seconds: 3);
        Battle.Room.Pause();
        Run(5);
        Battle.Room.Resume();

        // The pause does not count: 174 frames are 2.9 s, and 12 more make 3.1 s, past the 3 s it
        // may lie.
        Frame(174, 1 / 60f);
        Assert.True(item.Exists());
        Frame(12, 1 / 60f);
        Assert.False(item.Exists());
    }

    private static SpdItem Drop(float x, float z, float seconds)
    {
        SpdItem? item = null;
        // The pool hands over the node through a callback, which may come later, so the method
        // waits until the item is set.
        NewPool.SpdItem!.BuildObj("Marble", (node, _, _) =>
        {
            item = ((Node)node!).Get<SpdItem>()!;
            item.Node.Position = new Vector3(x, 0, z);
            item.ExcelId = Bead;
            item.LiftTime = seconds;
        }, null);
        Until(() => item is not null, "the item");
        return item!;
    }
}
