/*
 * Follows nodes and components from creation to destruction: created, enabled, started, disabled,
 * destroyed, and the cases where a call interferes with the switching that caused it. LifeDiary
 * writes those five calls into the static Diary, and the tests compare the text. Tree builds
 * dormant templates, so nothing is written until Clone or Node.Wake brings them to life. Created
 * and enabled come at once, started comes with the next frame, and Destroy acts at the end of a
 * frame while DestroyNow acts immediately.
 */
namespace Engine.Tests;

public class LifeTests : IDisposable
{
    private readonly TestWorld _world = new();

    /// <summary>
    /// Lines and the During action are static, so each test has to start by clearing what an
    /// earlier one left.
    /// </summary>
    public LifeTests() => Diary.Begin();

    public void Dispose() => _world.Dispose();

    [Fact]
    public void A_tree_is_created_whole_before_it_is_enabled_parents_first()
    {
        var template = Tree("a", "a1", "a2");

        template.Clone();

        // The calls go through the whole tree in one round per kind, so in OnEnabled a component
        // can rely on all others having been created.
        Assert.Equal(
            "a(Clone) created, a1 created, a2 created, a(Clone) enabled, a1 enabled, a2 enabled", Diary.Read());
    }

    [Theory]
    [InlineData("a disabled")]
    [InlineData("a destroyed")]
    public void The_last_calls_of_a_node_may_take_a_child_to_safety(string moment)
    {
        var owner = Tree("a", "effect").Clone();
        // Takes away the "(Clone)" suffix, so that the lines match the moments given above.
        owner.Name = "a";
        var effect = owner.Child(0);
        Diary.During = line =>
        {
            // The child leaves while its parent is being destroyed, so the children to destroy
            // must be looked up after the call, not collected before it.
            if (line == moment)
                effect.SetParent(null);
        };

        owner.DestroyNow();

        // Running is more than existing: if the effect was already disabled when it left, it has
        // to be enabled again under its new parent.
        Assert.True(effect.Exists() && effect.Get<LifeDiary>()!.IsRunning);
        Assert.DoesNotContain("effect destroyed", Diary.Read());
    }

    [Fact]
    public void Who_is_used_again_within_a_phase_waits_for_the_next_like_a_new_one()
    {
        new Node("a").Add<Diary>();
        var reused = new Node("b").Add<Diary>();
        _world.Frame();
        Diary.Read();
        Diary.During = line =>
        {
            if (line != "a step")
                return;

            // Off and on within the step phase counts as a new arrival: "b step" is missing in
            // this frame, but "b frame" comes.
            reused.Enabled = false;
            reused.Enabled = true;
        };

        _world.Frame();

        Assert.StartsWith("a step, b disabled, b enabled, a frame, b frame", Diary.Read());
    }

    [Fact]
    public void A_fault_that_comes_on_every_step_is_told_a_few_times_and_then_counted()
    {
        new Node("a").Add<Diary>();
        // A throw may stand inside a conditional expression but not alone as one branch of a
        // statement, hence the assignment to a discard.
        Diary.During = line => _ = line == "a step" ? throw new InvalidOperationException("broken") : 0;

        _world.Frame(500);

        // 500 frames give 500 faults but seven messages: the first five in full, then one at 10
        // and one at 100. The next power of ten is not reached.
        foreach (var told in (string[])["broken", "broken", "broken", "broken", "broken", "10 times", "100 times"])
            _world.ExpectError(told);
    }

    [Fact]
    public void A_scene_is_created_whole_before_it_is_enabled()
    {
        // The round of creation spans both trees: b is created before a is enabled. The names have
        // no suffix, since the trees themselves are woken and not copied.
        Node.Wake([Tree("a", "a1"), Tree("b")]);

        Assert.Equal("a created, a1 created, b created, a enabled, a1 enabled, b enabled", Diary.Read());
    }

    [Fact]
    public void An_inactive_copy_gets_no_call_until_it_is_activated()
    {
        var template = Tree("a", "a1");
        template.Active = false;
        var copy = template.Clone();
        _world.Frame();
        Assert.Equal("", Diary.Read());

        // The setter itself creates and enables, as the lines are there before any frame. Only the
        // start waits for the next one.
        copy.Active = true;
        Assert.Equal("a(Clone) created, a1 created, a(Clone) enabled, a1 enabled", Diary.Read());
        _world.Frame();
        Assert.Equal("a(Clone) started, a1 started", Diary.Read());
    }

    [Fact]
    public void On_reuse_a_component_is_enabled_but_not_started_again()
    {
        var node = new Node("a");
        node.Add<LifeDiary>();
        _world.Frame();
        node.Active = false;
        node.Active = true;
        _world.Frame();

        Assert.Equal("a created, a enabled, a started, a disabled, a enabled", Diary.Read());
    }

    [Fact]
    public void Who_is_disabled_before_the_first_step_starts_when_it_is_enabled_again()
    {
        var spare = new Node("a").Add<LifeDiary>();
        // Switched off before any frame has run, so the start is still owed. It must not come
        // while the component is off, nor be lost when it returns.
        spare.Enabled = false;
        _world.Frame(2);
        Assert.Equal("a created, a enabled, a disabled", Diary.Read());

        spare.Enabled = true;
        _world.Frame();
        Assert.Equal("a enabled, a started", Diary.Read());
    }

    [Fact]
    public void Setting_a_switch_to_its_present_value_raises_nothing()
    {
        var life = new Node("a").Add<LifeDiary>();
        Diary.Read();

        life.Enabled = true;
        life.Node.Active = true;
        life.Node.SetParent(null);
        // The only real change in this list, and so the only line. With the component off,
        // switching the node off and on below raises nothing either.
        life.Enabled = false;
        life.Node.Active = false;
        life.Node.Active = true;

        Assert.Equal("a disabled", Diary.Read());
    }

    [Fact]
    public void The_call_that_hides_a_node_keeps_its_components_uncreated()
    {
        var template = Tree("a", "a1", "a2");
        Diary.During = line =>
        {
            // The variable copy is not yet assigned while Clone is running, so the new tree is
            // fetched as the last of the roots.
            if (line == "a1 created")
                World.Current!.Roots[^1].Find("a2")!.Active = false;
        };

        var copy = template.Clone();
        Assert.Equal("a(Clone) created, a1 created, a(Clone) enabled, a1 enabled", Diary.Read());

        // The creation that was skipped is made up for now, before the enabling.
        copy.Find("a2")!.Active = true;
        Assert.Equal("a2 created, a2 enabled", Diary.Read());
    }

    [Fact]
    public void Whoever_comes_back_during_a_switching_off_is_left_running()
    {
        var copy = Tree("a", "a1").Clone();
        Diary.Read();
        Diary.During = line =>
        {
            // Comes between the disabling of a and that of a1. The switching off has to notice
            // that the node is active again and stop, so a1 gets no call at all.
            if (line == "a(Clone) disabled")
                copy.Active = true;
        };

        copy.Active = false;

        Assert.Equal("a(Clone) disabled, a(Clone) enabled", Diary.Read());
        Assert.True(copy.Find("a1")!.Get<LifeDiary>()!.IsRunning);
    }

    [Fact]
    public void Destroying_acts_at_the_end_of_the_frame()
    {
        var parent = new Node("parent");
        var node = new Node("a", parent) { Tag = "Player" };
        var life = node.Add<LifeDiary>();
        new Node("a1", node).Add<LifeDiary>();
        node.Position = new Vector3(1, 2, 3);
        Diary.Read();

        node.Destroy();
        // Destroy only marks the node: until the end of the frame it exists, is counted by its
        // parent and even gets its start.
        Assert.True(node.Exists() && life.Exists() && parent.ChildCount == 1);
        _world.Frame();

        Assert.Equal("a started, a1 started, a disabled, a1 disabled, a destroyed, a1 destroyed", Diary.Read());
        Assert.False(node.Exists() || life.Exists());
        // The C# reference itself is not null after the destruction; OrNull turns it into null, so
        // that operators such as ?. can be used.
        Assert.Null(life.OrNull());
        Assert.Equal(0, parent.ChildCount);
    }

    [Fact]
    public void A_destroyed_node_reads_as_it_was_and_ignores_writing()
    {
        var node = new Node("a") { Tag = "Player", Layer = 3, Position = new Vector3(1, 2, 3) };
        var life = node.Add<LifeDiary>();
        node.DestroyNow();
        Diary.Read();

        // From here on each write must be ignored without an exception, and the second DestroyNow
        // must not repeat the last calls.
        node.Name = node.Tag = "other";
        node.Layer = 4;
        node.Position = Vector3.Zero;
        node.SetParent(new Node("parent"));
        node.Active = false;
        life.Enabled = false;
        node.DestroyNow();

        Assert.Equal(("a", "Player", 3, new Vector3(1, 2, 3)), (node.Name, node.Tag, node.Layer, node.Position));
        // Active and Enabled keep their last values and still read true, so they can't tell
        // whether something is alive; Exists does.
        Assert.True(node.Active && life.Enabled && node.Parent is null);
        Assert.Equal("", Diary.Read());
    }

    [Fact]
    public void What_is_put_on_something_destroyed_shares_its_fate()
    {
        var template = Tree("a");
        var gone = new Node("gone");
        gone.DestroyNow();

        // The constructor still returns an object, but one that is already destroyed. The same
        // goes for Add and Clone, and none of them raises a call.
        Assert.False(new Node("child", gone).Exists());
        Assert.False(gone.Add<LifeDiary>().Exists());
        Assert.False(template.Clone(gone).Exists());
        Assert.Equal("", Diary.Read());
    }

    [Fact]
    public void A_component_that_was_never_created_is_not_told_of_its_end()
    {
        var node = new Node("a") { Active = false };
        // On an inactive node the component is not created, so there is no beginning to which
        // "disabled" or "destroyed" would be the counterpart.
        node.Add<LifeDiary>();

        node.DestroyNow();

        Assert.Equal("", Diary.Read());
    }

    [Fact]
    public void A_component_can_remove_itself_and_leave_its_node()
    {
        var node = new Node("a");
        var life = node.Add<LifeDiary>();
        Diary.During = line =>
        {
            // Removes the component from within its own start. The end waits until that call is
            // over, and the node stays.
            if (line == "a started")
                life.Destroy();
        };

        _world.Frame();

        Assert.Equal("a created, a enabled, a started, a disabled, a destroyed", Diary.Read());
        Assert.True(node.Exists());
        Assert.Null(node.Get<LifeDiary>());
    }

    [Fact]
    public void A_scene_change_spares_the_trees_that_are_kept()
    {
        var kept = new Node("kept");
        var child = new Node("child", kept);
        // Called on the child, but it spares the whole tree, including the root above it.
        child.KeepAcrossScenes();
        var freed = new Node("freed", kept);
        // Leaves the kept tree and becomes a root of its own, yet it is still spared: what it got
        // as part of the tree stays with it.
        freed.SetParent(null);
        var other = new Node("other");
        _world.Frame();

        _world.World.ClearScene();

        Assert.True(kept.Exists() && child.Exists() && freed.Exists());
        Assert.False(other.Exists());
        Assert.Equal(0, Clock.SceneTime);
    }

    [Fact]
    public void The_next_world_begins_from_nothing()
    {
        var node = new Node("a");
        node.KeepAcrossScenes();
        node.Add<LifeDiary>();
        _world.Frame();
        Clock.Scale = 2;
        Diary.Read();
        // Only one world can exist at a time; a second one is refused while the first is alive.
        Assert.Throws<InvalidOperationException>(() => new World(_world.World.Options));

        // Ends kept nodes too, since keeping only counts for a change of scene. The Dispose of
        // this class calls _world.Dispose again later, so TestWorld has to cope with a world that
        // has already ended.
        _world.World.Dispose();

        Assert.Equal("a disabled, a destroyed", Diary.Read());
        Assert.Throws<InvalidOperationException>(() => new Node("nowhere"));
        using var next = new TestWorld();
        Assert.Empty(next.World.Roots);
        // The clock is static, so the scale of 2 and the time of the first world would show here
        // if they were not reset.
        Assert.Equal((0, 1, 0), (Clock.Now, Clock.Scale, Clock.FrameCount));
    }

    /// <summary>
    /// Builds a root with one level of children, each with a dormant LifeDiary. Dormant components
    /// get no calls, so the diary stays empty until the tree is cloned or woken.
    /// </summary>
    private static Node Tree(string root, params string[] children)
    {
        var template = Node.NewTemplate(root, null);
        template.AddDormant(typeof(LifeDiary));
        foreach (var child in children)
            Node.NewTemplate(child, template).AddDormant(typeof(LifeDiary));

        return template;
    }
}
