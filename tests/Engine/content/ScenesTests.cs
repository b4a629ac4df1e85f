/*
 * Checks how scenes are loaded, searched and replaced. The constructor opens one bundle with three
 * scene files, which the tests then ask for by stem. Load and LoadLater only place a request: the
 * change comes while World.Frame runs, so each test lets frames pass before it looks at Scenes.
 */
namespace Engine.Tests;

public sealed class ScenesTests : IDisposable
{
    private readonly TestPackage _package = new();

    /// <summary>
    /// House and Cellar share the tag "Home", but Cellar is inactive, so a search by tag has a
    /// wrong answer to avoid. The text of broken.json ends in the middle of its list.
    /// </summary>
    public ScenesTests() => _package.Open(
        ("scenes/city_scene.json", """
            { "look": { "Ambient": "#ff0000ff", "Fog": { "On": true, "Density": 0.5 } },
              "nodes": [ { "name": "Town", "children": [ { "name": "House", "tag": "Home",
                             "components": [ { "type": "Recorder", "Target": "Lamp/Bulb" } ] } ] },
                         { "name": "Lamp", "children": [ { "name": "Bulb" } ] },
                         { "name": "Cellar", "active": false, "tag": "Home", "children": [ { "name": "Rat" } ] } ] }
            """),
        ("scenes/meadow.json", """{ "nodes": [ { "name": "Grass" } ] }"""),
        ("scenes/broken.json", """{ "nodes": [ """));

    public void Dispose() => _package.Dispose();

    [Fact]
    public void A_scene_replaces_all_that_is_not_kept_at_the_end_of_the_frame()
    {
        var (old, kept) = (new Node("Old"), new Node("Kept"));
        kept.KeepAcrossScenes();

        Scenes.Load("City_Scene");
        // Nothing is destroyed within the call, so code that runs later in this frame can still
        // use the old nodes.
        Assert.True(old.Exists());
        _package.World.Frame();

        Assert.Equal("City_Scene", Scenes.ActiveName); // with the letters of the call
        Assert.False(old.Exists());
        Assert.Same(kept, Scenes.Find("Kept"));
        Assert.Equal(new Color(1, 0, 0), SceneLook.Ambient);
        Assert.Equal((true, 0.5f), (SceneLook.Fog.On, SceneLook.Fog.Density));
        // House lies below Town, yet its path finds Lamp: in a scene, paths start at the top
        // nodes.
        Assert.Same(Scenes.Find("Lamp/Bulb"), Scenes.First<Recorder>()!.Target);
    }

    [Fact]
    public void Loads_end_in_the_order_asked_for()
    {
        var later = Scenes.LoadLater("city_scene");
        // Load has to wait for the request made before it, even though that one came from
        // LoadLater.
        Scenes.Load("meadow");

        var seen = new List<string>();
        Patience.Until(() => Scenes.ActiveName == "meadow", () =>
        {
            _package.World.Frame();
            // The name is empty until the first scene is there. Looking once a frame also shows
            // that the two scenes end in different frames; otherwise city_scene would be missed.
            if (Scenes.ActiveName.Length > 0 && !seen.Contains(Scenes.ActiveName))
                seen.Add(Scenes.ActiveName);
        });

        Assert.Equal(["city_scene", "meadow"], seen);
        Assert.Equal("city_scene", later.Result);
    }

    [Fact]
    public void Only_active_nodes_are_found_at_any_depth()
    {
        Scenes.Load("city_scene");
        _package.World.Frame();

        Assert.Equal("House", Scenes.Find("House")?.Name);
        Assert.Equal("House", Scenes.Find("Town/House")?.Name);
        Assert.Equal("House", Scenes.FindTagged("Home")?.Name);
        // Rat is not switched off itself; its inactive parent hides it.
        Assert.Null(Scenes.Find("Rat"));
        Assert.Null(Scenes.Find("Cellar"));
    }

    [Fact]
    public void The_old_scene_stays_when_the_new_one_cannot_be_read()
    {
        Scenes.Load("meadow");
        _package.World.Frame();

        var later = Scenes.LoadLater("nowhere");
        _package.RunUntil(later);
        // A failed request still becomes done and carries its error, and the log gets a line as
        // well.
        Assert.NotNull(later.Error);
        _package.World.ExpectError("\"nowhere\" not loaded");

        Scenes.Load("broken");
        _package.World.Frame();
        _package.World.ExpectError("scenes/broken.json");
        Assert.Equal("Grass", Scenes.Find("Grass")?.Name);
    }
}
