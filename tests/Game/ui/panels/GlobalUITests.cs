/*
 * Checks where a node with GlobalUI hangs while scenes change. LoadScene detaches it from its
 * parent, and OnLoadSceneCompleted puts it under the canvas of the scene entered, or leaves it a
 * root if there is none. Both tests drive the SceneManager singleton by hand.
 */
namespace Game.Tests;

public sealed class GlobalUITests : TestGame
{
    [Fact]
    public void It_moves_along_to_the_interface_of_the_scene_that_is_entered()
    {
        var city = new Node("City");
        city.Add<Canvas>();
        var other = new Node("Other");
        other.Add<Canvas>();
        var shared = new Node("Shared", other);
        var rect = shared.Add<UiRect>();
        (rect.AnchorLow, rect.AnchorHigh) = (Vector2.Zero, Vector2.One);
        shared.Add<GlobalUI>();
        Frame();

        var scenes = SceneManager.Instance;
        scenes.LoadScene(SceneType.Update); // there is nothing to load, but everybody hears of it
        Assert.Null(shared.Parent);
        // The shared node is a root by now, so the end of its old parent does not take it along.
        other.DestroyNow();
        scenes.EnteringScene = new CityScene { UICityScene = city };
        scenes.OnLoadSceneCompleted();
        scenes.CurrentScene = null;
        AndroidEvent.Instance.CurrentSceneType = SceneType.Invalid;

        Assert.Same(city, shared.Parent);
        Assert.Equal((Vector3.Zero, Vector3.One), (shared.LocalPosition, shared.LocalScale));
        Assert.Equal(city.Get<UiRect>()!.Area, rect.Area);
        city.DestroyNow();
    }

    [Fact]
    public void In_a_scene_without_a_canvas_it_stays_a_root()
    {
        var shared = new Node("Shared");
        shared.Add<Canvas>();
        shared.Add<GlobalUI>();
        Frame();
        // The first canvas is the node's own, so a search that did not pass over it would offer
        // the node itself as parent.
        Assert.Same(shared, Canvas.First!.Node);

        SceneManager.Instance.OnLoadSceneCompleted();

        Assert.Null(shared.Parent);
        shared.DestroyNow();
    }
}
