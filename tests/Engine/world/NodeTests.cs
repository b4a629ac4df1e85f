/*
 * Builds small trees of nodes and checks how they are searched, ordered, moved to new parents and
 * placed in the world. xUnit makes a new instance of the class for each test case, so each has its
 * own world, which Dispose ends. Calls that must be refused are followed by ExpectError with a
 * part of the message, and then by a look at the tree to see that it kept its state. Poses are
 * compared through AssertNear with a small tolerance, and child order through Children.
 */
namespace Engine.Tests;

public class NodeTests : IDisposable
{
    private readonly TestWorld _world = new();

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// A path starts at the children of the node that is asked, so "B" finds nothing although a B
    /// exists further down. An empty path means the node itself, and a slash at the end adds
    /// nothing.
    /// </summary>
    [Theory]
    [InlineData("A", "A")]
    [InlineData("A/B", "B")]
    [InlineData("A/C", "C")] // below the second A
    [InlineData("", "root")]
    [InlineData("B", null)]
    [InlineData("A/", "A")]
    public void Nodes_are_found_by_their_path_inactive_ones_too(string path, string? found)
    {
        var root = new Node("root");
        // Two children share the name A. B hangs below the first, which is switched off, and C
        // below the second, so "A/C" is found only if the search goes on to the second A after the
        // first has failed.
        var a = new Node("A", root) { Active = false };
        new Node("B", a);
        new Node("C", new Node("A", root));

        Assert.Equal(found, root.Find(path)?.Name);
    }

    [Fact]
    public void Components_are_found_on_the_node_below_it_and_above()
    {
        var root = new Node("root");
        var hidden = new Node("hidden", root) { Active = false };
        var inHidden = hidden.Add<TreePart>();
        var leaf = new Node("leaf", new Node("middle", root));
        var inLeaf = leaf.Add<OtherTreePart>();

        // The hidden branch comes first among the children. Without the inactive flag it is passed
        // over and the leaf's part is found; with the flag the hidden part wins by its place.
        Assert.Same(inLeaf, root.GetBelow<ITreePart>());
        Assert.Same(inHidden, root.GetBelow<ITreePart>(inactive: true));
        // Get asks the node itself and takes no notice of its being switched off.
        Assert.Same(inHidden, hidden.Get<ITreePart>());
        Assert.Same(inLeaf, leaf.Get("OtherTreePart"));
        // The name of a base class finds a part of a derived class, too.
        Assert.Same(inLeaf, leaf.Get("TreePart"));
        Assert.Null(leaf.Get("Missing"));
        // The search below begins with the node itself, so asking for a Node returns root and not
        // its first child.
        Assert.Same(root, root.GetBelow<Node>());

        var parts = new List<ITreePart>();
        root.GetAllBelow(parts, inactive: true);
        Assert.Equal([inHidden, inLeaf], parts);

        root.Add<TreePart>();
        // Climbing also begins at the node itself: the leaf's own part hides the one just added to
        // root. The middle node has none, so from there the search arrives at root.
        Assert.Same(inLeaf, leaf.GetAbove<TreePart>());
        Assert.Same(root, leaf.Parent!.GetAbove<TreePart>()!.Node);
    }

    [Fact]
    public void In_templates_the_switches_alone_tell_what_is_inactive()
    {
        var template = Node.NewTemplate("template", null);
        Node.NewTemplate("hidden", template).Active = false;
        // Child 0 is the node "hidden". Its part comes first in the tree and would be found if its
        // switch were not heeded.
        template.Child(0).AddDormant(typeof(TreePart));
        var part = Node.NewTemplate("child", template).AddDormant(typeof(TreePart));

        Assert.Same(part, template.GetBelow<TreePart>());
        // Nothing in a template counts as active in the tree, so the search above cannot have
        // relied on that. The assertion demands that both values be false.
        Assert.False(template.ActiveInTree || part.IsRunning);
    }

    [Fact]
    public void Components_are_added_by_name()
    {
        var node = new Node("a");

        Assert.IsType<OtherTreePart>(node.Add("OtherTreePart"));
        Assert.Null(node.Add("Missing"));
        _world.ExpectError("a gets no Missing");
        // An interface has a name that can be found but cannot be created, so the result is the
        // same as for an unknown name: null and an error with the name of the node.
        Assert.Null(node.Add("ITreePart"));
        _world.ExpectError("a gets no ITreePart");
    }

    [Fact]
    public void The_place_among_the_children_is_held_to_their_number()
    {
        var root = new Node("root");
        var (a, b, c) = (new Node("a", root), new Node("b", root), new Node("c", root));

        // 100 is cut to the last place, 2, and gives b, c, a. Then -1 is cut to 0, so c goes to
        // the front and b moves up to 1, while a stays at 2.
        a.Index = 100;
        Assert.Equal([b, c, a], Children(root));
        c.Index = -1;
        Assert.Equal([c, b, a], Children(root));
        Assert.Equal(2, a.Index);
    }

    [Fact]
    public void A_node_cannot_go_below_itself_nor_a_living_one_into_a_template()
    {
        var root = new Node("root");
        var leaf = new Node("leaf", new Node("middle", root));

        // Root is two levels above leaf, so the check has to look at more than the direct parent;
        // otherwise the tree would become a ring.
        root.SetParent(leaf);
        _world.ExpectError("root stays where it is");
        leaf.SetParent(Node.NewTemplate("template", null));
        _world.ExpectError("leaf stays where it is");

        Assert.Null(root.Parent);
        Assert.Equal("middle", leaf.Parent!.Name);
    }

    [Fact]
    public void Angles_turn_about_z_then_x_then_y()
    {
        // Quarter turns bring each axis exactly onto another one, which makes a wrong order
        // visible. Turned about y first, then x, then z, forward would end at up instead of down.
        var node = new Node("a") { Angles = new Vector3(90, 90, 90) };

        // Right (1,0,0): about z to up, about x to forward, about y to right.
        AssertNear(new Vector3(1, 0, 0), node.Right);
        // Up (0,1,0): about z to left, about x still left, about y to forward.
        AssertNear(new Vector3(0, 0, 1), node.Up);
        // Forward (0,0,1): about z still forward, about x to down, which y leaves alone.
        AssertNear(new Vector3(0, -1, 0), node.Forward);
    }

    /// <summary>
    /// Whole turns are added or taken away: -10 becomes 350 and 700 becomes 340. At x = 90 only the
    /// difference of y and z is left, so 50 and 20 are read as 30 and 0.
    /// </summary>
    [Theory]
    [InlineData(0, 90, 0, 0, 90, 0)]
    [InlineData(-10, -20, -30, 350, 340, 330)]
    [InlineData(40, 700, 170, 40, 340, 170)]
    [InlineData(100, 0, 0, 80, 180, 180)] // the same turn, told with x between -90 and 90
    [InlineData(90, 50, 20, 90, 30, 0)] // looking down, z turns against y
    public void Angles_are_read_from_0_to_360(float x, float y, float z, float readX, float readY, float readZ)
    {
        var node = new Node("a") { LocalAngles = new Vector3(x, y, z) };

        AssertNear(new Vector3(readX, readY, readZ), node.LocalAngles, 0.01f);
    }

    [Fact]
    public void World_values_are_right_at_once_after_any_change_above()
    {
        var root = new Node("root");
        var middle = new Node("middle", root) { LocalPosition = new Vector3(0, 0, 2) };
        var leaf = new Node("leaf", middle) { LocalPosition = new Vector3(1, 0, 0) };
        AssertNear(new Vector3(1, 0, 2), leaf.Position);
        // The stamp is taken after the position was read. The turn of root below changes none of
        // the leaf's local values, yet the stamp must differ afterwards.
        var stamp = leaf.PoseStamp;

        root.Angles = new Vector3(0, 90, 0); // +z turns towards +x, +x towards -z
        AssertNear(new Vector3(2, 0, -1), leaf.Position);
        Assert.NotEqual(stamp, leaf.PoseStamp);

        root.LocalScale = new Vector3(2, 2, 2);
        // Scale, turn and shift combine: the leaf's (1,0,2) below root is doubled to (2,0,4),
        // turned to (4,0,-2) and shifted by 10 to (14,0,-2).
        root.Position = new Vector3(10, 0, 0);
        AssertNear(new Vector3(14, 0, -2), leaf.Position);
        AssertNear(new Vector3(2, 2, 2), leaf.WorldScale);
        AssertNear(new Vector3(14, 0, -4), leaf.ToWorld(Vector3.UnitX));
        AssertNear(Vector3.UnitX, leaf.ToLocal(new Vector3(14, 0, -4)));

        // This is root's own place. Middle stands 2 along z from it, so the leaf needs -2 along z
        // to get back, told in middle's unscaled and unturned units.
        leaf.Position = new Vector3(10, 0, 0);
        AssertNear(new Vector3(0, 0, -2), leaf.LocalPosition);
    }

    [Fact]
    public void All_children_go_along_whatever_becomes_of_their_order()
    {
        var (parent, other) = (new Node("parent"), new Node("other"));
        var (a, b, c) = (new Node("a", parent), new Node("b", parent), new Node("c", parent));
        // The steps build on one another, so their order counts: c must have left before it can
        // come back. With keepWorld false its local position stays zero; otherwise it would keep a
        // distance to the parent and fail the check below.
        Action[] changes =
        [
            () => new Node("d", parent), () => a.Index = 2, () => c.Index = 0, () => b.DestroyNow(),
            () => c.SetParent(other, keepWorld: false), () => c.SetParent(parent, keepWorld: false),
        ];
        foreach (var change in changes)
        {
            change();
            // Moving the parent after each change shows whether a child was lost from the update
            // when the list was rearranged.
            parent.Position += Vector3.UnitX;
            Assert.All(Children(parent), child => AssertNear(parent.Position, child.Position));
        }
    }

    [Fact]
    public void A_new_parent_keeps_the_world_pose_or_the_local_one()
    {
        var parent = new Node("parent")
        {
            Position = new Vector3(5, 0, 0),
            Angles = new Vector3(0, 90, 0),
            LocalScale = new Vector3(2, 4, 8),
        };
        var node = new Node("a") { Position = new Vector3(1, 2, 3), Angles = new Vector3(0, 180, 0), LocalScale = new Vector3(1, 2, 3) };

        node.SetParent(parent);
        AssertNear(new Vector3(1, 2, 3), node.Position);
        AssertNear(new Vector3(0, 180, 0), node.Angles, 0.01f);
        AssertNear(new Vector3(1, 2, 3), node.WorldScale);

        // Turned by 90 degrees below its parent, the node has its x along the parent's z.
        AssertNear(new Vector3(1 / 8f, 2 / 4f, 3 / 2f), node.LocalScale);

        // The local angle survives this time. It was 180 - 90 = 90 below the parent, and without a
        // parent it becomes the world angle.
        node.SetParent(null, keepWorld: false);
        AssertNear(new Vector3(0, 90, 0), node.Angles, 0.01f);
    }

    [Fact]
    public void A_node_below_one_scaled_to_nothing_keeps_a_size()
    {
        var parent = new Node("popup") { LocalScale = Vector3.Zero };
        var node = new Node("a") { LocalScale = new Vector3(2, 2, 2) };

        // Keeping the world scale would mean dividing 2 by 0. The local scale stays 2 instead,
        // which shows as soon as the parent has a size again.
        node.SetParent(parent);
        parent.LocalScale = Vector3.One;

        Assert.Equal(new Vector3(2, 2, 2), node.WorldScale);
    }

    [Fact]
    public void Moves_and_turns_follow_the_world_or_the_own_axes()
    {
        var node = new Node("a") { Angles = new Vector3(0, 90, 0) };

        node.Move(new Vector3(0, 0, 1));
        // The node faces +x after its turn by 90 degrees, so its own z adds (1,0,0) to the (0,0,1)
        // of the first move.
        node.Move(new Vector3(0, 0, 1), ownAxes: true);
        AssertNear(new Vector3(1, 0, 1), node.Position);

        // The turn is about the node's own x, which leaves Right alone and tips Forward from +x to
        // down. About the world's x, Forward would not change.
        node.Turn(new Vector3(90, 0, 0));
        AssertNear(new Vector3(0, -1, 0), node.Forward);
        AssertNear(new Vector3(0, 0, -1), node.Right);

        node.LookAt(new Vector3(1, 1, 2));
        // From (1,0,1) the target lies at (0,1,1). A level Right shows that no roll is left from
        // the turn before.
        AssertNear(Vector3.Normalize(new Vector3(0, 1, 1)), node.Forward);
        AssertNear(Vector3.UnitX, node.Right);
    }

    [Fact]
    public void A_zero_direction_or_a_value_that_is_no_number_changes_nothing()
    {
        var node = new Node("a") { Position = new Vector3(1, 2, 3), Angles = new Vector3(0, 90, 0) };
        var rotation = node.Rotation;

        node.LookAt(node.Position);
        node.LookAt(new Vector3(float.NaN));
        // The default quaternion is all zeros and describes no rotation, so it is refused like the
        // values that are not finite.
        node.Rotation = default;
        node.Angles = new Vector3(float.PositiveInfinity, 0, 0);
        node.Position = new Vector3(float.NaN, 0, 0);
        node.Move(new Vector3(0, float.NegativeInfinity, 0));
        node.LocalScale = new Vector3(float.NaN);

        Assert.Equal((new Vector3(1, 2, 3), rotation, Vector3.One), (node.Position, node.Rotation, node.LocalScale));
    }

    /// <summary>
    /// Written as "at most", so a distance that is not a number fails the assertion as well.
    /// </summary>
    private static void AssertNear(Vector3 expected, Vector3 actual, float within = 1e-5f) =>
        Assert.True(Vector3.Distance(expected, actual) <= within, $"Expected {expected}, got {actual}");

    /// <summary>
    /// Makes a new list at each call, so a result shows the order at that moment and does not
    /// follow later changes.
    /// </summary>
    private static List<Node> Children(Node node) => [.. Enumerable.Range(0, node.ChildCount).Select(node.Child)];

    private interface ITreePart;

    private class TreePart : Component, ITreePart;

    private sealed class OtherTreePart : TreePart;
}
