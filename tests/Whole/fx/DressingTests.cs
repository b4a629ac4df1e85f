/*
 * Checks how a battle scene is dressed: what a skin changes around a base, how scripts hide
 * decoration, and how a scene's light maps and fog are taken over. The tests call CreateSkinEvent
 * directly or from Lua, or add a component and run a frame, then look at which nodes exist or are
 * active. The static showLeft and the fog are put back by the tests that change them.
 */
namespace Whole.Tests;

public sealed class DressingTests : WholeGame
{
    [Theory]
    [InlineData(0, 0, 20)]
    [InlineData(0, 1, -20)]
    [InlineData(1, 1, -20)]
    public void A_skin_changes_the_half_of_its_base_alone(int localPlayer, int player, float baseZ)
    {
        using var battle = TestBattle.Start(localPlayer: localPlayer);
        var plain = new List<DestroySceneObject>();
        World.Running.Roots.ForEach(root => root.GetAllBelow(plain));
        var festive = Scenes.First<ShowSceneMesh>()!.Node;
        // The skin change runs with one child already gone, and the list below holds only the
        // others.
        festive.Child(0).DestroyNow();
        var lamps = Enumerable.Range(0, festive.ChildCount).Select(festive.Child).ToList();

        CreateSkinEvent.CallDestroy(player, new Vector3(0, 0, baseZ));
        Frame();

        // Both outcomes have to occur; otherwise the check of each cart could pass on a scene with
        // carts on one side only.
        Assert.Equal([false, true], plain.Select(cart => cart.Exists()).Distinct().Order());
        // The signs decide: with the base at z = 20, a cart at z = 5 gives 100 and is destroyed,
        // while one at z = -5 gives -100 and stays. The lamps below follow the opposite rule.
        Assert.All(plain, cart => Assert.Equal(cart.Node.Position.Z * baseZ < 0, cart.Exists()));
        Assert.Equal([false, true], lamps.Select(lamp => lamp.Active).Distinct().Order());
        Assert.All(lamps, lamp => Assert.Equal(lamp.Position.Z * baseZ > 0, lamp.Active));
    }

    [Theory]
    [InlineData(0, 5, false)]
    [InlineData(0, -5, true)]
    [InlineData(1, -5, true)]
    public void Scripts_may_hide_the_decoration_of_a_half(int player, float z, bool isShown)
    {
        var cart = new Node("Cart") { Position = new(0, 0, z) }.Add<DestroySceneObject>();

        // The handler is kept in a local because the removal needs the same function that was
        // added.
        Lua($"""
            local cart = Scenes.Find('Cart'):Get('DestroySceneObject')
            local function hide(player, place) cart:ShowSelf(player, place) end
            CreateSkinEvent.showLeft = false
            CreateSkinEvent.add_hideSkinObjectEvent(hide)
            CreateSkinEvent.Hide({player}, Vector3(0, 0, 0))
            CreateSkinEvent.remove_hideSkinObjectEvent(hide)
            CreateSkinEvent.showLeft = true
            """);

        Assert.Equal(isShown, cart.Node.Active);
        cart.Node.DestroyNow();
    }

    [Fact]
    public void A_scene_gets_its_light_maps_and_its_fog_once()
    {
        var fogBefore = SceneLook.Fog;
        var (color, direction) = (new Texture(1, 1), new Texture(1, 1));
        var setting = new Node("Air").Add<SerializedLightmapSetting>();
        (setting.lightmapFar, setting.lightmapNear) = ([color, color, color], [direction]);
        (setting.isFog, setting.fogEndDistance) = (true, 77);
        Frame();
        // There are three far maps but one near map, so the second and third entries go without a
        // direction.
        Assert.Equal([(color, direction), (color, null), (color, null)], SceneLook.LightMaps);
        // The component is gone after it has handed its values over, which is why a second one can
        // be added to the same node.
        Assert.Equal((true, 77f, false), (SceneLook.Fog.On, SceneLook.Fog.End, setting.Exists()));

        // A setting without maps clears those of the scene before it.
        setting.Node.Add<SerializedLightmapSetting>();
        Frame();
        Assert.Empty(SceneLook.LightMaps);
        setting.Node.DestroyNow();
        SceneLook.Fog = fogBefore;
    }
}
