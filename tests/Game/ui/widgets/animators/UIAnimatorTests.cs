/*
 * Checks how UIAnimator passes numbered parameters on to a StateAnimator and how UIAnimatorEvent
 * answers clip events. The constructor builds a graph in which Light leads to Lit, while Second
 * needs both the trigger Go and Way equal to 2. The arrays on the animator give these parameters
 * their numbers, and the state reached after a frame shows what got through.
 */
namespace Game.Tests;

public sealed class UIAnimatorTests : WidgetTest
{
    private readonly UIAnimator _animator;
    private readonly StateAnimator _states;

    public UIAnimatorTests()
    {
        var node = Square(0, 0);
        _states = node.Add<StateAnimator>();
        _states.Graph = new StateGraph
        {
            States = [new() { Name = "Idle" }, new() { Name = "Lit" }, new() { Name = "Second" }],
            Transitions =
            [
                new() { To = "Lit", Conditions = [new() { Name = "Light" }] },
                new() { To = "Second", Conditions = [new() { Name = "Go" }, new() { Name = "Way", Test = ConditionTest.Is, Value = 2 }] },
            ],
        };
        _animator = node.Add<UIAnimator>();
        // Number 2 stands for Light; 0 and 3 lie outside the array and must be ignored without an
        // error.
        _animator._triggerbool = ["", "Light"];
        _animator._integer = ["Way"];
        _animator._trigger = ["Old"];
    }

    [Theory]
    [InlineData(0, "Idle")]
    [InlineData(1, "Idle")]
    [InlineData(2, "Lit")]
    [InlineData(3, "Idle")]
    public void Parameters_count_from_one(int number, string expected)
    {
        _animator.SetBool(true, number);

        Frame();

        Assert.Equal(expected, _states.State);
    }

    [Fact]
    public void A_trigger_waits_for_an_animator_that_has_not_begun_but_an_integer_is_lost()
    {
        // Puts Go in the place of "Old" as trigger 1. The next call names a second place, which
        // the array lacks, and must do no harm.
        _animator.SetTriggerName("Go", 1);
        _animator.SetTriggerName("Beyond", 2);
        _animator.SetInteger(2, 1);
        // This trigger is kept until the animator begins, but the integer above is lost, so Second
        // lacks a condition and the state stays Idle.
        _animator.SetTrigger(1);
        Frame(2);
        Assert.Equal("Idle", _states.State);

        // Set again, now that the animator runs, the integer holds. The state still waits, since a
        // stopped animator takes no transition before Begin.
        _animator.SetInteger(2, 1);
        _animator.Stop();
        Frame();
        Assert.Equal(("Idle", true), (_states.State, _animator.IsStop()));

        _animator.Begin();
        Frame();
        Assert.Equal("Second", _states.State);
    }

    [Fact]
    public void Clips_reach_the_two_callbacks_and_nothing_else()
    {
        var events = _animator.Node.Add<UIAnimatorEvent>();
        var calls = new List<string>();
        events.m_OnStart = () => calls.Add("start");
        events.m_OnFinish = () => calls.Add("finish");

        // DestroyNow is a real method of the component, but a clip must not reach it: the OnStart
        // that follows is still heard.
        foreach (var name in (string[])["OnFinish", "DestroyNow", "OnStart"])
            ((IClipEvents)events).ClipEvent(name, null);

        events.DestroyNow();
        // A destroyed component no longer calls back, so "start" is noted once.
        events.OnStart();

        Assert.Equal(["finish", "start"], calls);
    }
}
