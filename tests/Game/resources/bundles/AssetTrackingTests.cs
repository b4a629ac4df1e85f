/*
 * Follows one picture through the spawn pool, the resource manager and the graphics card when
 * DynamicUnloadResource is on. Lamp and torch share a material, which needs the picture and a
 * shader. The constructor builds the torch, draws it once and notes the number of live handles;
 * tests then release nodes, let time pass with Wait and compare the count with that number.
 */
namespace Game.Tests;

/// <summary>A lamp and a torch with one picture, on a machine that tracks its assets.</summary>
public sealed class AssetTrackingTests : BundleTest
{
    private const float Long = 40; // seconds, enough for a spare and then its template to expire

    private readonly NewSpawnPool _pool = new("Particle") { IsUsePool = true };
    private readonly Node _torch;
    private readonly int _handles; // on the graphics card, with the picture

    public AssetTrackingTests()
    {
        var picture = Add("picture.png", ContentFile("textures/selectbattle/archer.png"));
        var shader = Add("plain.glsl", "// shader: Plain\n// property: _MainTex texture white");
        var look = Add("look.json", """{ "type": "Material", "Shader": "/plain", "_MainTex": "/picture" }""", picture, shader);
        foreach (var name in new[] { "lamp", "torch" })
            Add($"{name}.json", """{ "components": [ { "type": "GroundMark", "Shared": "/look" } ] }""", picture, shader, look);

        // Set before Start, so that the manager starts with tracking on. Dispose deletes it before
        // the base class starts the manager again for later tests.
        Settings.Set("DynamicUnloadResource", 1);
        Start();
        _torch = Build("torch");
        Draw.Warm(_torch);
        _handles = Front.Gpu.LiveCount;
    }

    public override void Dispose()
    {
        _pool.Destroy();
        Settings.Delete("DynamicUnloadResource");
        Manager.ClearAssetsBundle();
        base.Dispose();
    }

    [Fact]
    public void A_picture_leaves_the_graphics_card_with_the_last_template_that_needs_it()
    {
        var lamp = Build("lamp");
        Wait();
        Assert.True(_pool.IsPreLoadComplete("lamp")); // it is in use

        // A released node first becomes a spare, and its template can expire only after the spare
        // has. The lamp's template goes, but the picture stays because the torch still needs it.
        _pool.Release(lamp);
        Wait();
        Assert.False(_pool.IsPreLoadComplete("lamp"));
        Assert.Equal(_handles, Front.Gpu.LiveCount);

        // Takes the torch out of the pool's care without destroying it, so the last template can
        // expire while the node lives on.
        _pool.ClearObj(_torch);
        Wait();
        Assert.Equal(_handles - 1, Front.Gpu.LiveCount);

        // Its new owner still shows it.
        Draw.Warm(_torch);
        Assert.Equal(_handles, Front.Gpu.LiveCount);
        _torch.Destroy();
    }

    [Fact]
    public void A_change_of_scene_frees_all_pictures_at_once()
    {
        _pool.Destroy();
        Manager.ClearAssetsBundle();

        Assert.Equal(_handles - 1, Front.Gpu.LiveCount);
    }

    [Fact]
    public void A_template_that_was_only_loaded_ahead_waits_for_its_use()
    {
        // Loaded but never built. The same wait that removes the released lamp in the first test
        // leaves this template alone.
        _pool.BuildPreLoadObj("lamp", loadAsync: false, unloadWhenFinish: true, hCB: null);
        RunUntil(() => _pool.IsPreLoadComplete("lamp"));
        Wait();

        Assert.True(_pool.IsPreLoadComplete("lamp"));
        // An id that belongs to no asset is reported in the log and throws nothing.
        Manager.UnloadAssetObjects(-5);
        ExpectError("Can not find this main asset to unload: -5");
    }

    private Node Build(string name)
    {
        Node? built = null;
        _pool.BuildObj(name, (node, _, _) => built = (Node?)node, null);
        RunUntil(() => built is not null);
        return built!;
    }

    private void Wait()
    {
        // Each pass is three frames of 0.33 seconds, then one check by the pool, which makes 40
        // checks in about 39.6 seconds of game time.
        for (var second = 0; second < Long; second++)
        {
            Frame(3, seconds: 0.33f);
            _pool.CheckInvalid();
        }
    }
}
