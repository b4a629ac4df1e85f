/*
 * Checks what units show: tints, materials, glow, state icons, health bars and particles, and
 * above all that late answers do not reach the wrong life. To make answers late, scripts override
 * a loading function and hand its callback to the test, which calls it when the order of events
 * suits. HoldBackModelAssets does this for models through _asked, and the test of the bars keeps a
 * list of its own. The particle tests compare counts of live effects with a quiet level taken
 * beforehand.
 */
namespace Whole.Tests;

public sealed class UnitLookTests : UnitsOnMeadow
{
    /// <summary>
    /// Callbacks of held requests by path. A second request for the same path replaces the first,
    /// and a lookup fails if the path was not asked for.
    /// </summary>
    private readonly Dictionary<string, LoadResObjHandle> _asked = [];

    [Fact]
    public void A_scene_tints_its_units_once_however_often_they_live_and_gives_them_its_textures()
    {
        HoldBackModelAssets();
        _ = Battle;
        // Stays inactive until its fields are filled, so the component does not begin with an
        // empty list of names.
        var scenery = new Node("Tint") { Active = false };
        var tint = scenery.Add<AgentTintColorInScene>();
        tint.m_agentTintColor = new Color(0.5f, 0.25f, 1);
        tint.m_colorIntensity = 0.5f;
        tint.m_agentNameList = [new() { m_agentName = "pikeman", m_textureName = "snow" }];
        scenery.Active = true;

        Bury(Standing(0, Pikeman, 0, 4));
        var material = Standing(0, Pikeman, 0, 4).ChildrenRenderers[0].Own!;
        var snow = new Texture(1, 1);
        // Answered only now, in the second life, so the texture has to reach the material in use.
        _asked["Models/Army/Textures/snow"](snow, null);

        // The tint 0.5, 0.25, 1 times the intensity 0.5 gives 0.25, 0.125, 0.5. Multiplied in
        // again for the second life, the first value would fall to 0.125.
        Assert.Equal(new Vector4(0.25f, 0.125f, 0.5f, 0.5f), material.Get(Shader.Id("_Color")));
        Assert.Same(snow, material.MainTexture);
    }

    [Fact]
    public void A_material_that_a_script_selects_ends_with_the_life_also_when_it_comes_late()
    {
        const string Path = "Models/Army/Materials/toy_Selected.mat";
        HoldBackModelAssets();
        var unit = Standing(0, Pikeman, 0, 4);
        var mesh = unit.ChildrenRenderers[0];
        var selected = new Material(mesh.Shared!) { Name = "toy_Selected" };
        unit.ModifyMaterial(selected: false);
        // Taking back a selection that was not made must not load anything.
        Assert.Empty(_asked);

        unit.ModifyMaterial(selected: true);
        _asked[Path](selected, null);
        Assert.Same(selected, mesh.Shared);
        unit.ModifyMaterial(selected: false);
        Assert.Contains("Models/Army/Materials/toy.mat", _asked.Keys);

        Bury(unit);
        Standing(0, Pikeman, 0, 4);
        // The callback still belongs to the first life, so its answer must leave the mesh of the
        // second alone.
        _asked[Path](selected, null);
        Assert.Equal("toy", mesh.Shared!.Name);
    }

    [Fact]
    public void A_script_colours_the_glow_of_one_unit_and_not_of_the_material_that_all_share()
    {
        var (glow, red) = (Shader.Id("_EmissionColor"), new Vector4(1, 0, 0, 1));
        var unit = Standing(0, Pikeman, 0, 4);
        var mesh = unit.ChildrenRenderers[0];
        var shared = new Material(ResourceShaderManager.Instance.Find("Custom/UnlitEmission", bIncludeBuitin: true)!);
        mesh.Shared = shared;

        Lua($"Room.Current:GetUnit(0, {unit.UnitId}).Agent:ModifyEmissionColor(Color(1, 0, 0, 1))");

        // The red must be in the mesh's own material only; in the shared one it would colour all
        // units that use it.
        Assert.Equal((red, Vector4.Zero), (mesh.Own!.Get(glow), shared.Get(glow)));
    }

    [Fact]
    public void The_state_of_a_birth_skill_shows_its_icon_in_every_life()
    {
        // Replaces the display with a record of each call, as state number and whether it was
        // added.
        Own.Run("""
            G.icons = ''
            ScriptOverrides.Set('UIHUD.SetStateEffect', function(_, state, isAdd)
              G.icons = G.icons .. state .. tostring(isAdd) .. ' '
            end)
            """);

        Bury(Standing(0, Tank, 0, 4));
        Standing(0, Tank, 0, 4);

        // One addition for each life: a missing icon, a doubled one or a removal would all change
        // the text.
        Assert.Equal("16true 16true ", Own.Run("return G.icons").ToString());
    }

    [Fact]
    public void A_bar_that_comes_after_its_units_death_goes_back()
    {
        var late = new List<ResCallBackHandle>();
        LuaManager.SharedEnv["holdBar"] = ScriptValue.From<Action<ResCallBackHandle>>(late.Add);
        Own.Run("ScriptOverrides.Set('UIHUDManager.CreateAgentHUD', function(_, _, done) G.holdBar(done) end)");
        var unit = Standing(0, Pikeman, 0, 4);
        Bury(unit);
        Standing(1, Pikeman, 0, 4);
        var bars = new List<UIHUD>();
        NewPool.HUD!.BuildObj("unithud_enemy", (bar, _, _) => bars.Add(((Node)bar!).Get<UIHUD>()!), null);
        // Waiting for the first bar before asking for the second fixes their order in the list.
        Until(() => bars.Count == 1, "the first bar");
        NewPool.HUD.BuildObj("unithud_own", (bar, _, _) => bars.Add(((Node)bar!).Get<UIHUD>()!), null);
        Until(() => bars.Count == 2, "the second bar");

        // The second life is answered first and the first life afterwards, so the late bar comes
        // when the right one is already in place. It must be put away and not take over.
        late[1](bars[0], null, null);
        late[0](bars[1], null, null);

        Assert.Same(bars[0], unit.HUD);
        Assert.Equal((true, false), (bars[0].Node.Active, bars[1].Node.Active));
    }

    [Fact]
    public void The_endless_particles_of_a_state_end_with_it_also_when_it_ends_while_they_load()
    {
        var unit = Standing(0, Pikeman, 0, 4);
        Run(3);
        // Three seconds let the effects of the birth fade, so that the count is a steady base.
        var quiet = LiveEffects.Count;

        unit.SetStatusEffect(21, true);
        // Switched off before the particles have loaded; the end of loading must not start them
        // after all.
        unit.SetStatusEffect(21, false);
        Until(() => NewPool.Particle!.IsPreLoadComplete("Stars"), "the stars");
        Run(3);
        Assert.Equal(quiet, LiveEffects.Count);

        unit.SetStatusEffect(21, true);
        Run(3);
        Assert.Equal(quiet + 1, LiveEffects.Count);

        unit.SetStatusEffect(21, false);
        Run(3);
        Assert.Equal(quiet, LiveEffects.Count);
    }

    [Fact]
    public void A_lancer_raises_dust_only_while_he_charges()
    {
        var lancer = Standing(0, Lancer, 0, 10);
        Run(3);
        var quiet = LiveEffects.Count;

        lancer.AddChargeData("Charge", 2, 6);
        // The charge lasts 2 s, so at 1.5 s the dust must be there and at 4.5 s it must be gone.
        Run(1.5f);
        Assert.Equal(quiet + 1, LiveEffects.Count);

        Run(3);
        Assert.Equal(quiet, LiveEffects.Count);
    }

    /// <summary>The test answers for the textures and materials of units, when it likes.</summary>
    private void HoldBackModelAssets()
    {
        LuaManager.SharedEnv["holdAsset"] = ScriptValue.From<Action<string, LoadResObjHandle>>((path, done) => _asked[path] = done);
        // Only paths that begin with the seven characters "Models/" are held; other requests go on
        // to the original function with all their arguments.
        Own.Run("""
            ScriptOverrides.Set('ResourceBundleManager.LoadResource', function(manager, path, affix, kind, done, ...)
              if path:sub(1, 7) == 'Models/' then
                G.holdAsset(path, done)
              else
                ScriptOverrides.Original('ResourceBundleManager.LoadResource', manager, path, affix, kind, done, ...)
              end
            end)
            """);
    }
}
