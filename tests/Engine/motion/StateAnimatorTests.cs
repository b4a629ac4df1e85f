/*
 * Checks how a StateAnimator moves through its graph by parameters, triggers and the ends of
 * clips, and when it pauses or begins anew. Show leads from Hidden to Open, whose end leads to
 * Rest. The transition without a From leads to Shake, from Rest as well as from Open, once Hit was
 * fired and Level is above 2. Step advances the motion and returns the state reached.
 */
namespace Engine.Tests;

public sealed class StateAnimatorTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly Node _panel = new("Panel");
    private readonly StateAnimator _animator;

    public StateAnimatorTests()
    {
        // The node is off while the graph is built, so the animator gets going with the whole
        // graph when the node is switched on.
        _panel.Active = false;
        _animator = _panel.Add<StateAnimator>();
        _animator.Graph = new StateGraph
        {
            States = [new() { Name = "Hidden" }, State("Open", false), State("Rest", true), State("Shake", false)],
            Transitions =
            [
                new() { From = "Hidden", To = "Open", Conditions = [new() { Name = "Show" }] },
                new() { From = "Open", To = "Rest", AtEnd = true },
                new()
                {
                    To = "Shake",
                    Conditions = [new() { Name = "Hit" }, new() { Name = "Level", Test = ConditionTest.Above, Value = 2 }],
                },
                new() { From = "Shake", To = "Rest", AtEnd = true },
            ],
        };
        _panel.Active = true;
    }

    public void Dispose() => _world.Dispose();

    [Fact]
    public void States_follow_parameters_triggers_and_ends()
    {
        Assert.True(_animator.IsReady);
        Assert.Equal(("Hidden", 0), (_animator.State, _animator.Progress));

        _animator.Set("Show", true);
        Assert.Equal("Open", Step(0.5f));
        Assert.Equal((0.5f, 0.5f), (_animator.Progress, _panel.LocalPosition.X));

        // The clip reaches its end exactly here and the state still shows its last pose. The
        // transition at the end is taken by the next step.
        Assert.Equal("Open", Step(0.5f));
        Assert.Equal(1, _animator.Progress);
        Assert.Equal("Rest", Step(0.1f));

        // The trigger waits until the other condition holds, and serves once.
        _animator.Fire("Hit");
        Assert.Equal("Rest", Step(0.1f));
        _animator.Set("Level", 3);
        Assert.Equal("Shake", Step(1));
        // Level is still 3, but the trigger was used up on the way into Shake, so the animator
        // stays in Rest.
        Assert.Equal("Rest", Step(0.1f));
        Assert.Equal("Rest", Step(0.1f));
    }

    [Fact]
    public void Clips_tell_the_components_of_the_node()
    {
        var listener = _panel.Add<Listener>();
        _animator.Fire("Show");
        Step(0.5f);
        Step(0.5f);

        // The event lies at 1, the very end of the clip, and carries the name of the state as its
        // argument.
        Assert.Equal("Open ended", listener.Last);
    }

    [Fact]
    public void Switched_off_or_at_speed_0_it_pauses()
    {
        _animator.Fire("Show");
        Step(0.25f);

        _animator.Speed = 0;
        _animator.Fire("Hit");
        _animator.Set("Level", 3);
        // At speed 0 no transition is taken, though both conditions hold. They are not lost: the
        // first step after the pause enters Shake and advances it by 0.25 * 2 = 0.5.
        Assert.Equal("Open", Step(0.25f));
        _animator.Enabled = false;
        Step(0.25f);
        Assert.Equal(0.25f, _animator.Progress);

        _animator.Enabled = true;
        _animator.Speed = 2;
        Assert.Equal("Shake", Step(0.25f));
        Assert.Equal(0.5f, _animator.Progress);
    }

    [Fact]
    public void A_node_that_comes_back_begins_anew()
    {
        _animator.Set("Show", true);
        Step(0.5f);

        // Unlike Enabled, this drops the state and the parameters too. If Show were still true,
        // the step below would lead to Open again.
        _panel.Active = false;
        Assert.False(_animator.IsReady);
        _panel.Active = true;

        Assert.Equal("Hidden", Step(0.1f));
    }

    private string Step(float seconds)
    {
        MotionLoop.Step(seconds);
        return _animator.State;
    }

    /// <summary>Moves the panel by 1 in a second.</summary>
    private static GraphState State(string name, bool loops)
    {
        // The empty path stands for the node of the animator itself, so its position shows the
        // progress of the clip.
        var track = new ClipTrack("", "position", [new ClipKey(0, Vector4.Zero), new ClipKey(1, Vector4.UnitX)]);
        var clip = Clip.FromTracks(name, 1, 30, loops, [track]);
        clip.AddEvent(1, "ended", name);
        return new GraphState { Name = name, Clip = clip };
    }

    private sealed class Listener : Component, IClipEvents
    {
        public string Last = "";

        public void ClipEvent(string name, object? argument) => Last = $"{argument} {name}";
    }
}
