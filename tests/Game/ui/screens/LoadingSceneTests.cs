/*
 * Checks how a loading screen holds back the scene being entered until its progress bar has caught
 * up. The scene reports progress through OnLoadProgress, the screen moves its slider towards it,
 * and OnProgressReached tells whether the load may go on. OnLoadFinishHandler ends the screen.
 */
using System.Collections;

namespace Game.Tests;

public sealed class LoadingSceneTests : ScreenTest
{
    private readonly Entering _scene = new();

    /// <summary>
    /// The tests do not hand the scene to the screen; the two meet through EnteringScene, so it is
    /// set before a screen is shown.
    /// </summary>
    public LoadingSceneTests() => SceneManager.Instance.EnteringScene = _scene;

    public override void Dispose()
    {
        SceneManager.Instance.EnteringScene = null;
        base.Dispose();
    }

    [Fact]
    public void The_load_waits_for_the_bar_and_takes_the_picture_away_at_its_end()
    {
        var loading = Show();
        var bar = loading.Node.Find("LoadingPanel/ProgerssBar")!.Get<Slider>()!;

        _scene.OnLoadProgress(0.5f);
        Frame();
        Assert.False(_scene.OnProgressReached());
        // After one frame the smoothed bar has left 0 but not reached 0.5, so the load must still
        // wait.
        Assert.InRange(bar.Value, 0.001f, 0.499f);

        Frame(10);
        Assert.True(_scene.OnProgressReached());
        Assert.Equal(0.5f, bar.Value);

        _scene.OnLoadFinishHandler();
        Frame();
        Assert.False(loading.Exists());
        Assert.True(_scene.OnProgressReached()); // nobody is left to ask
    }

    [Fact]
    public void Without_its_bar_the_load_goes_on()
    {
        var loading = MakeRoot("Loading");
        loading.Add<LoadingScene>();
        loading.Active = true;

        _scene.OnLoadProgress(0.5f);

        Assert.True(_scene.OnProgressReached());
        ExpectError("no bar at LoadingPanel/ProgerssBar");
    }

    private LoadingScene Show()
    {
        var root = MakeRoot("Loading");
        new Node("ProgerssBar", new Node("LoadingPanel", root)).Add<Slider>();
        var loading = root.Add<LoadingScene>();
        loading.smoothMode = true;
        root.Active = true;
        return loading;
    }

    /// <summary>
    /// Adds nothing to Scene but a Load that throws, so the progress handling under test is that of
    /// the base class.
    /// </summary>
    private sealed class Entering : Scene
    {
        public override IEnumerator Load() => throw new NotSupportedException();
    }
}
