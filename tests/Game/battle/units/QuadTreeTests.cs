/*
 * Checks the order, splitting, growth and queries of QuadTree with items that carry a string as
 * their parent. Tree builds a world centred on the origin, Put inserts an item of size one, and
 * All and At collect the parents that a query reports. Items are moved by setting Position, and
 * the tree has to follow without a further call.
 */
namespace Game.Tests;

public sealed class QuadTreeTests
{
    [Fact]
    public void Items_come_in_the_order_of_their_quarters_after_those_that_lie_across_the_middle()
    {
        var tree = Tree(8, 8);
        Put(tree, "bottom right", 2, -2);
        Put(tree, "bottom left", -2, -2);
        Put(tree, "top right", 0.5f, 0.5f); // touches both middle lines
        Put(tree, "across", 0, 3);
        Put(tree, "top left", -2, 2);

        Assert.Equal(["across", "top left", "top right", "bottom left", "bottom right"], All(tree));
    }

    [Theory]
    [InlineData(4, 4, true)]
    [InlineData(2, 4, false)]
    [InlineData(4, 2, false)]
    public void A_second_item_splits_a_node_that_is_larger_than_the_least_size_both_ways(float width, float length, bool splits)
    {
        // The two items lie in opposite quarters, so different parent nodes mean that the root has
        // split. A side of 2 prevents this even when the other side is 4.
        var tree = Tree(width, length);
        var first = Put(tree, "first", -0.5f, 0.5f);
        var second = Put(tree, "second", 0.5f, -0.5f);

        Assert.Equal(splits, first.ParentNode != second.ParentNode);
    }

    [Fact]
    public void The_world_grows_round_what_is_put_or_moved_outside()
    {
        var tree = Tree(0, 0);
        var item = Put(tree, "item", 3.5f, -1.5f);
        // The item covers x 3 to 4 and z -2 to -1, and the empty world at the origin stretches
        // just far enough to hold it. Height is left out, so y stays 0.
        Assert.Equal((new Vector3(0, 0, -2), new Vector3(4, 0, 0)), (tree.WorldBounds.Min, tree.WorldBounds.Max));

        item.Position = new Vector3(-5.5f, 7, -1.5f);

        // The item now covers x -6 to -5. The world grows to -6 but keeps its old edge at 4, as
        // moving away does not shrink it.
        Assert.Equal((new Vector3(-6, 0, -2), new Vector3(4, 0, 0)), (tree.WorldBounds.Min, tree.WorldBounds.Max));
        // The point lies on the corner of the item, so edges count as inside, and its height of
        // 100 plays no part.
        Assert.Equal(["item"], At(tree, new Vector3(-5, 100, -1)));
    }

    [Fact]
    public void After_any_moves_and_removals_a_query_finds_what_a_plain_walk_finds()
    {
        // The fixed seed makes a failure repeatable.
        var random = new Random(1);
        var tree = Tree(40, 40);
        var items = Enumerable.Range(0, 60).Select(i => Put(tree, $"{i}", Anywhere(), Anywhere())).ToList();
        for (var round = 0; round < 50; round++)
        {
            foreach (var item in items)
                item.Position = new Vector3(Anywhere(), 0, Anywhere());

            items[0].Delete();
            items.RemoveAt(0);

            var (x, z) = (Anywhere(), Anywhere());
            var found = new List<string>();
            tree.GetItemParents(new QuadTreeBounds(new Vector3(x, 0, z), new Vector3(12, 0, 12)), found);
            // Half the query (6) plus half an item (0.5) gives 6.5. Positions are multiples of a
            // quarter, which floats hold exactly, so items that just touch the query are compared
            // without rounding and must be found.
            var near = items.Where(item => MathF.Abs(item.Position.X - x) <= 6.5f && MathF.Abs(item.Position.Z - z) <= 6.5f);
            Assert.Equal(near.Select(item => item.Parent).Order(), found.Order());
            Assert.Equal(items.Count, tree.ItemCount);
        }

        float Anywhere() => random.Next(-76, 77) / 4f;
    }

    [Fact]
    public void An_item_outside_a_world_that_has_shrunk_is_not_lost()
    {
        var tree = Tree(40, 40);
        Put(tree, "far", 15, 15);
        Put(tree, "near", 1, 1);

        // The new bounds reach only to 4, while "far" covers 14.5 to 15.5 and must still be
        // reported by a query over the world.
        tree.Resize(new QuadTreeBounds(Vector3.Zero, new Vector3(8, 0, 8)));

        var found = new List<string>();
        tree.GetItemParents(tree.WorldBounds, found);
        Assert.Equal(["far", "near"], found);
    }

    [Fact]
    public void Clearing_keeps_the_world_and_lets_go_of_the_items()
    {
        var tree = Tree(8, 8);
        var item = Put(tree, "one", 2, 2);
        Put(tree, "two", -2, -2);

        tree.Clear();
        // If the tree still followed the item, this move would stretch the world beyond its size
        // of 8.
        item.Position = new Vector3(20, 0, 20);

        Assert.Empty(All(tree));
        Assert.Equal(new Vector3(8, 0, 8), tree.WorldBounds.Size);
    }

    private static QuadTree<string> Tree(float width, float length) =>
        new(new QuadTreeBounds(Vector3.Zero, new Vector3(width, 0, length)));

    private static QuadTreeItem<string> Put(QuadTree<string> tree, string name, float x, float z)
    {
        var item = new QuadTreeItem<string>(name, new Vector3(x, 0, z), Vector3.One);
        tree.Insert(item);
        return item;
    }

    private static List<string> All(QuadTree<string> tree)
    {
        var found = new List<string>();
        tree.GetAllItemParents(found);
        return found;
    }

    private static List<string> At(QuadTree<string> tree, Vector3 point)
    {
        var found = new List<string>();
        tree.GetItemParents(point, found);
        return found;
    }
}
