/*
 * Checks how looks, attached effects, tread scrolling, shadows and scene tables follow the state
 * of a unit. Most tests put units on the meadow, change them through the MaterialModifier or
 * EffectModifier singletons or through AddState, step the game, and read the renderers' own
 * materials. LookOf reduces a unit to the name of the look that shows, while StateOf writes out
 * its material values so that two moments can be compared as text. Looks act at once, but states
 * and loaded effects need frames to pass before they can be read.
 */
using static Meridel.CParamNode;

namespace Whole.Tests;

public sealed class LookTests : EffectsOnMeadow
{
    private const int Honey = 19;

    private static readonly int Emission = Shader.Id("_EmissionColor");

    private static MaterialModifier Looks => MaterialModifier.Instance!;

    // "+" lays a look on, "-" takes it off.
    [Theory]
    [InlineData("+19", "honey")]
    [InlineData("+19 +2", "ice_on_honey")]
    [InlineData("+19 +2 -2", "honey")]
    [InlineData("+19 +2 -19", "ice")]
    [InlineData("+19 +22 +2", "ice")]
    [InlineData("+19 +22 +2 -22", "ice_on_honey")]
    [InlineData("+19 +2 +22 -22", "ice")]
    [InlineData("+2 +19 +2", "ice")]
    [InlineData("+2 +2 -2", "plain")]
    [InlineData("+19 -2 +777", "honey")]
    [InlineData("+19 +2 -19 -2", "plain")]
    public void The_last_look_shows(string changes, string expected)
    {
        // The rows fix the stacking rules. A repeated look moves to the top instead of counting
        // twice, so "+2 +2 -2" ends plain and "+2 +19 +2" shows ice. Taking off a lower look
        // leaves the upper one, and what lies directly beneath matters: ice over 22 is plain ice,
        // but becomes ice_on_honey once 22 is gone. Unknown or absent numbers change nothing.
        var unit = Standing(1, Pikeman, 0, 0);
        foreach (var change in changes.Split(' ').Select(int.Parse))
        {
            // int.Parse accepts the leading plus, so the sign alone chooses between laying on and
            // taking off.
            if (change > 0)
                Looks.SetupMaterialForAgent(unit, ELogicType.Buff, change);
            else
                Looks.RecoveryMaterialForAgent(unit, ELogicType.Buff, -change);
        }

        Assert.Equal(expected, LookOf(unit));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void After_the_aim_of_a_card_and_after_death_every_material_is_as_it_was(int player)
    {
        var tank = Standing(player, Tank, 0, 0);
        var plain = StateOf(tank);
        tank.AddState(Honey);
        // The state is given a frame to reach the materials before the snapshot is taken.
        Frame();
        var sticky = StateOf(tank);

        tank.ChangeSelectShader(isFriend: player == 0);
        var glow = tank.ChildrenRenderers[0].Own!.Get(Emission);
        // A friend must glow more green than red. For an enemy green must not exceed red.
        Assert.Equal(player == 0, glow.Y > glow.X);

        tank.RebackSelectShader();
        Assert.Equal(sticky, StateOf(tank));
        // Without this the comparison above could pass although honey had never changed a
        // material.
        Assert.NotEqual(plain, sticky);

        tank.OnDeath(DeathType.Default, -1, -1);
        Assert.Equal(plain, StateOf(tank));
    }

    [Fact]
    public void A_unit_keeps_its_own_texture_and_its_side()
    {
        var (first, second) = (Standing(1, Pikeman, 0, 0), Standing(1, Pikeman, 3, 0));
        var material = second.ChildrenRenderers[0].Own!;
        // Only the second unit gets this texture, so a leak through a material that both share
        // would show up on the first.
        var own = material.MainTexture = new Texture(1, 1);
        var asEnemy = material.Program(1);

        Looks.SetupMaterialForAgent(second, ELogicType.Buff, Frost);
        Looks.SetupMaterialForAgent(first, ELogicType.Buff, Frost);
        Assert.Equal((own, asEnemy), (material.MainTexture, material.Program(1)));
        Looks.ResetMaterialForAgent(first);
        Looks.ResetMaterialForAgent(second);

        Assert.Equal((own, asEnemy), (material.MainTexture, material.Program(1)));
        Assert.NotEqual(own, first.ChildrenRenderers[0].Own!.MainTexture);
        // The side must be set on the unit's own material alone. If the shared one gave the same
        // program, units of the other side would be drawn wrongly.
        Assert.NotEqual(asEnemy, second.ChildrenRenderers[0].Shared!.Program(1));
    }

    [Fact]
    public void Properties_change_the_look_that_shows_and_go_with_it()
    {
        var unit = Standing(1, Pikeman, 0, 0);
        var picture = new Texture(2, 2);
        Looks.SetupMaterialForAgent(unit, ELogicType.Buff, Frost);
        var material = unit.ChildrenRenderers[0].Own!;

        Looks.ApplyMaterialPropertyForAgent(unit, [
            new MaterialModifier.MatPropVarFloat("_Shine", 3),
            new MaterialModifier.MatPropVarVector("_Wind", new Vector4(0, 4, 0, 0)),
            new MaterialModifier.MatPropVarTexture("_Cracks", picture)]);
        Assert.Equal((3, 4, true), Seen());

        // Taking off the look must also clear the three properties, although they were applied by
        // a separate call.
        Looks.RecoveryMaterialForAgent(unit, ELogicType.Buff, Frost);
        Assert.Equal((0, 0, false), Seen());

        (float, float, bool) Seen() => (
            material.Get(Shader.Id("_Shine")).X,
            material.Get(Shader.Id("_Wind")).Y,
            material.GetTexture(Shader.Id("_Cracks")) == picture);
    }

    [Fact]
    public void Aiming_at_a_unit_again_and_again_allocates_nothing()
    {
        var tank = Standing(1, Tank, 0, 0);
        // The tank is aimed at with a look already on it and the pikeman without one, so both
        // paths are measured.
        Looks.SetupMaterialForAgent(tank, ELogicType.Buff, Frost);
        var pikeman = Standing(1, Pikeman, 3, 0);
        // The first round is left out of the measurement, because first use may fill caches and
        // lists.
        Aim();

        var before = GC.GetAllocatedBytesForCurrentThread();
        Aim();

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Aim()
        {
            // A span literal needs no array on the heap, so the loop adds nothing to the bytes
            // counted.
            foreach (var unit in (ReadOnlySpan<Agent>)[tank, pikeman])
            {
                unit.ChangeSelectShader(isFriend: false);
                unit.RebackSelectShader();
            }
        }
    }

    [Fact]
    public void The_tank_has_a_frost_of_its_own_on_body_and_treads()
    {
        // The frost lasts 2.5 s here, so it still holds after five frames and has surely ended
        // after the further 4 s.
        Own.Row("stateeffect", Frost, like: Frost, ("EffectTime", 2.5f));
        var (tank, pikeman) = (Standing(1, Tank, 0, 0), Standing(1, Pikeman, 3, 0));
        var tread = tank.Node.GetBelow<TankTrack>()!.TrailMaterial!;

        tank.AddState(Frost);
        pikeman.AddState(Frost);
        Frame(5);
        Assert.Equal((1, 1), (Showing("tin_Frost"), Showing("Frost_Body")));
        Assert.Equal(("Custom/UnlitEmission", 0.52f), (tread.Shader.Name, tread.Get(Emission).Z));

        Run(4);
        Assert.Equal((0, 0, 0f), (Showing("tin_Frost"), Showing("Frost_Body"), tread.Get(Emission).Z));
    }

    // The template is still to be loaded.
    [Theory]
    [InlineData(1, false, false, 1)]
    [InlineData(2, false, false, 1)]
    [InlineData(1, true, false, 0)]
    [InlineData(1, true, true, 0)]
    public void An_attached_effect_that_comes_late_or_twice_does_not_stay(int setUps, bool isEnded, bool removeAll, int shown)
    {
        var tank = Standing(1, Tank, 0, 0);
        tank.Name = "Top_tank";
        EffectModifier.Instance!.m_EffectParamList[0].m_templateEffectList[0].effectNameList.Add("Top_Whirl");
        // The case is only tested if the template is still missing when the effect is set up.
        // Otherwise it would appear at once.
        Assert.False(NewPool.Particle!.IsPreLoadComplete("Top_Whirl"));
        for (var i = 0; i < setUps; i++)
            EffectModifier.Instance!.SetupEffectForAgent(tank, Frost, out _);

        // Ending comes before the template arrives, so the pending request has to be dropped or
        // ignored. Both ways of ending are tried: by number, and all at once with -1.
        if (isEnded)
            EffectModifier.Instance!.RecoveryMaterialForAgent(tank, removeAll ? -1 : Frost, removeAll);

        Load("Top_Whirl");
        Frame(5);

        Assert.Equal(shown, Showing("Top_Whirl"));
    }

    [Fact]
    public void Each_tank_scrolls_its_own_treads_and_only_while_it_runs()
    {
        var standing = Standing(0, Tank, 4, 4);
        var running = Battle.Spawn(0, Tank, -4, 10);
        Run(2);
        // Both offsets are taken after the start-up phase, so the ten frames that follow add 10 *
        // 0.02 = 0.2 to the running tank.
        var before = (Standing: OffsetOf(standing), Running: OffsetOf(running));

        Frame(10);

        // 0.66 of 5 m/s are gained in the first step, and 0.165 in each further one: after 2 s it is at full speed.
        Assert.Equal(before.Standing, OffsetOf(standing));
        Assert.Equal(before.Running + 10 * 0.02f, OffsetOf(running), 0.01f);

        static float OffsetOf(Agent tank) =>
            tank.ChildrenRenderers.Single(part => part.Shared!.Name == "tread").Own!.GetArea(Shader.Id("_MainTex")).Z;
    }

    [Fact]
    public void A_shadow_fades_at_death_and_is_back_in_the_next_life()
    {
        var unit = Standing(0, Palisade, 0, 0);
        var mark = unit.Node.GetBelow<GroundMark>()!;
        var dark = mark.Color;

        Hit(unit, 100_000);
        Run(1);
        Assert.Equal(0, mark.Color.A);
        Until(() => unit.Unit is null, "the release of the body", 10);
        Assert.False(mark.IsRunning);

        // The pool must hand out the same agent again, or the colour test would look at a fresh
        // shadow and prove nothing. For the same reason the old alpha has to be above 0.
        Assert.Same(unit, Standing(0, Palisade, 0, 0));
        Assert.Equal((dark, true), (mark.Color, mark.IsRunning && dark.A > 0));
    }

    [Fact]
    public void A_scene_has_one_table_of_textures_and_one_of_icon_places()
    {
        _ = Battle;
        // The node stays inactive until both lists are filled, so that its components do not start
        // with empty tables.
        var node = new Node("Dressing") { Active = false };
        node.Add<AgentTintColorInScene>().m_agentNameList =
        [
            new() { m_agentName = "fox", m_textureName = "" }, new() { m_agentName = "fox", m_textureName = "snow" },
            new() { m_agentName = "fox", m_textureName = "sand" },
        ];
        node.Add<NPCIconModifier>().m_NPCIconParamList = [new() { NPCIconID = 7, Position = new(1, 2), IconScale = 3 }];
        node.Active = true;
        var second = new Node("Second").Add<AgentTintColorInScene>();
        Frame();

        var tint = AgentTintColorInScene.Instance!;
        // The entry with the empty texture is passed over and the first filled one wins, so "snow"
        // beats "sand". The name without "(Clone)" finds nothing.
        Assert.Equal(("snow", ""), (tint.GetAgentTextureAffixByName("fox(Clone)"), tint.GetAgentTextureAffixByName("fox")));
        Assert.False(second.Exists());
        Assert.Equal((new Vector2(1, 2), 3f), (npcIconPosition.GetPosition(7), npcIconPosition.GetScale(7)));
        // For an unlisted number the static lookup falls back to (0, 150), while the modifier
        // itself answers zero.
        Assert.Equal((new Vector2(0, 150), Vector2.Zero), (npcIconPosition.GetPosition(8), NPCIconModifier.Instance!.GetPosition(8)));

        node.DestroyNow();
        // Destroying the node must clear the singleton, and the scale of 7 drops from 3 back to
        // the default 1.
        Assert.Equal((null, 1f), (AgentTintColorInScene.Instance, npcIconPosition.GetScale(7)));
    }

    private static string LookOf(Agent unit)
    {
        var shown = unit.ChildrenRenderers[0].Own!.Get(Emission);
        var looks = Looks.m_parameters!
            .SelectMany(look => (look.m_OverlayMaterials ?? []).Select(over => over.m_Material).Append(look.m_templateMaterial));
        // The look is recognised by its emission colour. Single throws when no look has that
        // colour or when two share it, so the colours in the table must differ.
        return shown == Vector4.Zero ? "plain" : looks.Single(look => look!.Get(Emission) == shown)!.Name;
    }

    /// <summary>
    /// Gives one line for each renderer with its shader, its program and the value and texture
    /// number of every shader property. Any difference in these makes the strings unequal.
    /// </summary>
    private static string StateOf(Agent unit) => string.Join('\n', unit.ChildrenRenderers.Select(part =>
    {
        var material = part.Own!;
        var values = material.Shader.Properties.Select(property => $"{material.Get(property.Id)} {material.GetTexture(property.Id)?.Id}");
        return $"{material.Shader.Name} {material.Program(1)} {string.Join(' ', values)}";
    }));
}
