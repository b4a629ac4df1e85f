/*
 * Checks the entry points through which scripts ask for panels and plain assets. Requests go to
 * ObjectCreator as parameter objects, and Note collects the answers in _answers while the tests
 * run frames until one arrives. The constructor starts the bundles first and then the shared
 * pools.
 */
namespace Game.Tests;

public sealed class ObjectCreatorTests : BundleTest
{
    private readonly List<(EngineObject? Made, object? With)> _answers = [];

    public ObjectCreatorTests()
    {
        Add("allprefabs/ui/map.json", """{ "name": "Map" }""");
        Add("others/stagemap/hills.json", """{ "type": "MapLib" }""");
        Start();
        if (NewPool.UI is null)
            NewPool.Startup();

        NewPool.Init();
    }

    public override void Dispose()
    {
        NewPool.Release();
        // Init after Release leaves the shared pools ready for use again.
        NewPool.Init();
        base.Dispose();
    }

    [Fact]
    public void A_panel_is_built_where_the_script_wants_it()
    {
        ObjectCreator.Create(new CreateObjectParam { PrefabName = "Map", Position = new Vector3(1, 2, 3), Callback = Note }, type: 0);
        RunUntil(() => _answers.Count > 0);

        var panel = Assert.IsType<Node>(Assert.Single(_answers).Made);
        // The answer must be a placed instance and not the template it was copied from.
        Assert.Equal((false, new Vector3(1, 2, 3)), (panel.IsTemplate, panel.Position));
        panel.DestroyNow();
    }

    [Fact]
    public void An_asset_comes_with_its_name_and_an_unknown_type_is_an_error()
    {
        ObjectCreator.LoadAsset(new CreateAssetObjectParam { PrefabName = "Hills", assetType = 3, Callback = Note });
        // The wrong type is reported inside the call and gets no answer, so the single answer
        // found below belongs to the second request.
        ExpectError("AssetType is Error");

        ObjectCreator.LoadAsset(new CreateAssetObjectParam { PrefabName = "Hills", assetType = 0, Callback = Note });
        RunUntil(() => _answers.Count > 0);

        var (map, names) = Assert.Single(_answers);
        Assert.IsType<MapLib>(map);
        // A plain asset comes with a list of the names asked for, in the caller's own spelling.
        Assert.Equal(["Hills"], Assert.IsType<List<string>>(names));
    }

    private void Note(EngineObject? made, object? with, LGObject? logic) => _answers.Add((made, with));
}
