/*
 * Loads a panel, its state graph and a clip from JSON in a test package and plays them together,
 * so that the paths between them and the values in them are checked in one run.
 */
namespace Engine.Tests;

public class ClipFileTests
{
    [Fact]
    public void Files_describe_graphs_and_the_clips_of_their_states()
    {
        using var package = new TestPackage();
        var bundle = package.Open(
            ("ui/open.json", """
                { "type": "Clip", "length": 1, "frameRate": 30,
                  "tracks": [ { "node": "Icon", "member": "position", "keys": [[0, [0, 0, 0]], [1, [0, 10, 0]]] },
                              { "node": "Icon", "member": "Node.Active", "blend": "Steps", "keys": [[0, 0], [0.5, 1]] } ],
                  "events": [[1, "OnFinish"]] }
                """),
            ("ui/panel-states.json", """
                { "type": "StateGraph",
                  "States": [ { "Name": "Closed" }, { "Name": "Open", "Clip": "/ui/open" } ],
                  "Transitions": [ { "From": "Closed", "To": "Open", "Conditions": [ { "Name": "Show" } ] } ] }
                """),
            ("ui/panel.json", """
                { "name": "Panel", "components": [ { "type": "StateAnimator", "Graph": "/ui/panel-states" } ],
                  "children": [ { "name": "Icon" } ] }
                """));

        var panel = ((Node)bundle.Load("panel", typeof(Node))!).Clone();
        var animator = panel.Get<StateAnimator>()!;
        animator.Fire("Show");
        MotionLoop.Step(0.4f);
        // The step that takes the transition also advances the new state: 0.4 of the way to 10 is
        // 4. The Steps track keeps its first value, 0, until 0.5, so the icon is off here and on
        // after the next step, at 0.6.
        Assert.Equal(("Open", 4, false), (animator.State, panel.Child(0).LocalPosition.Y, panel.Child(0).Active));

        MotionLoop.Step(0.2f);
        Assert.True(panel.Child(0).Active);
    }
}
