/*
 * Checks what effects do to the battle camera: the heat ripple, the flash of a blast, the shake
 * and the blur that scripts ask for. The ripple makes the camera draw to a texture, so its tests
 * look at the camera's target and at the passes of the last frame. Slots reads the sources from
 * the ripple's material, and Jolts writes down in which frames the camera moved. Camera, screen
 * size and settings are shared, so Dispose restores them before the base class runs.
 */
namespace Whole.Tests;

public sealed class CameraEffectTests : EffectsOnMeadow
{
    private static PzHeatDistortionCheap Heat => Scenes.First<PzHeatDistortionCheap>()!;

    private static Node Eye => Camera.Main!.Node;

    public override void Dispose()
    {
        GameSetting.Instance.PauseShakeScreen = false;
        CameraEffectSwitch.Instance?.ToggleEffectSwitch(true);
        Front.ScreenSize = new(1280, 720);
        base.Dispose();
    }

    [Fact]
    public void Six_sources_ripple_in_five_places_and_then_the_camera_draws_to_the_screen_again()
    {
        Battle.Step();
        CameraEffectSwitch.Instance!.ToggleEffectSwitch(false); // the colours are changed on a texture, too
        float[] lives = [1, 0.9f, 0.3f, 0.8f, 0.5f, 0.7f];
        // The amplitude is the index of the source, so the material later tells which source has
        // which slot.
        for (var i = 0; i < lives.Length; i++)
            Assert.True(Heat.StartHeatDistortion(Vector3.Zero, lives[i], fAmplitude: i, 1, 30, 20, Color.White, 1, 1));

        Frame();
        var target = Camera.Main!.Target!.Handle;
        // The sixth source finds all five slots taken and gets that of index 2, whose life of 0.3
        // s is the shortest.
        Assert.Equal([0, 1, 5, 3, 4], Slots("_Amplitude"));
        // The first pass goes to the camera's texture and the second to target 0, the screen.
        Assert.Equal((target, 0), (Front.Gpu.Last!.Passes[0].Target, Front.Gpu.Last.Passes[1].Target));
        // The ripple is a grid of 30 by 20 cells, each of two triangles with 6 corners: 3600 in
        // all.
        Assert.Equal(30 * 20 * 6, Front.Gpu.Last.Items[Front.Gpu.Last.Passes[1].FirstItem].Count);

        Run(0.6f);
        // After 0.6 s only the source in the last slot, with a life of 0.5 s, is over; the one in
        // the middle slot has 0.7 s.
        Assert.Equal([true, true, true, true, false], Slots("_CurrentTime").Select(start => start > 0));

        Run(3);
        Assert.Equal((null, false), (Camera.Main.Target, Front.Gpu.IsLive(target)));
    }

    [Theory]
    [InlineData(1920, 1080, false, 1920, 1080)]
    [InlineData(1920, 1080, true, 512, 288)]
    [InlineData(1080, 1920, true, 288, 512)]
    public void The_ripple_follows_the_window_and_frees_the_camera_at_its_end(int width, int height, bool limit, int wide, int high)
    {
        Build("Keg_Blast");
        // Limit and window change between two blasts, so the second has to bring a target of the
        // new size. With the limit the longer side becomes 512 and the other keeps the ratio: 1080
        // * 512 / 1920 = 288.
        Heat.m_limitRenderTextureSize = limit;
        Front.ScreenSize = new(width, height);
        Frame();

        Build("Keg_Blast");
        Assert.Equal((wide, high), (Camera.Main!.Target!.Width, Camera.Main.Target.Height));
        Assert.Equal(height / 2f, Heat.Node.Get<Camera>()!.HalfHeight);

        // The ripple is destroyed while it still runs, and must not leave the camera drawing to
        // its texture.
        Heat.Node.DestroyNow();
        Assert.Null(Camera.Main.Target);
    }

    [Fact]
    public void A_delayed_ripple_waits_and_none_comes_when_its_effect_has_gone()
    {
        Battle.Step();
        var effect = new Node("Effect") { Active = false };
        // The delay is set while the node is inactive, because activation starts the wait.
        effect.Add<PlayHeatDistortionCheap>().m_delayTime = 0.5f;
        effect.Active = true;
        Run(0.3f);
        effect.Active = false;
        Run(0.5f);
        Assert.Null(Camera.Main!.Target);

        effect.Active = true;
        // The wait begins anew with each life. If the 0.3 s of the first one counted, 0.3 + 0.4
        // would exceed 0.5 and the ripple would be here already.
        Run(0.4f);
        Assert.Null(Camera.Main.Target);

        Run(0.3f);
        Assert.NotNull(Camera.Main.Target);
    }

    [Fact]
    public void The_flash_of_a_blast_dies_down_and_is_bright_again_in_its_next_life()
    {
        // The second round shows that an effect which was given back comes out bright, not with
        // the intensity of 0 it ended with.
        for (var life = 0; life < 2; life++)
        {
            var key = Build("Keg_Blast");
            Frame(2);
            var lamp = ParticleManager.ThisTransform(key)!.GetBelow<Light>()!;
            Assert.InRange(lamp.Intensity, 2, 2.5f);

            Run(0.5f);
            Assert.Equal(0, lamp.Intensity);
            ParticleManager.RemoveElem(key);
        }
    }

    [Fact]
    public void Without_its_shader_the_ripple_costs_one_line()
    {
        _ = Battle;
        var shader = ResourceShaderManager.Instance.Find(PzHeatDistortionCheap.SHADER_PATH_NAME)!;
        ResourceShaderManager.Instance.Remove(shader);
        var heat = new Node("Heat").Add<PzHeatDistortionCheap>();
        Frame(3);
        // The shader is put back before anything is asserted, so a failure here cannot leave it
        // missing for later tests.
        ResourceShaderManager.Instance.Add(shader);

        ExpectError("because the associated shader is missing!");
        Assert.False(heat.StartHeatDistortion(Vector3.Zero, 1, 1, 1, 1, 1, Color.White, 1, 1));
    }

    [Fact]
    public void A_shake_jolts_every_fourth_step_rests_in_a_pause_and_ends_where_the_zoom_has_gone()
    {
        Battle.Step();
        var rest = Eye.LocalPosition;
        Shake(seconds: 1);
        Assert.Equal("...x...x", Jolts(8));

        Battle.Room.ChangeTimeScale(0);
        Assert.Equal("........", Jolts(8));

        Battle.Room.ChangeTimeScale(1);
        Front.Input.Mouse = new(640, 400);
        Front.Input.Wheel = 1;
        Frame();
        // The wheel turns for a single frame, in the midst of the shake, so the camera zooms by
        // one notch.
        Front.Input.Wheel = 0;
        Run(1);
        // The shake has to end at the zoomed place; going back to the position it started from
        // would undo the zoom.
        Assert.Equal(rest + new Vector3(0, 0, ZoomCam.Instance!.zoomRate), Eye.LocalPosition);
    }

    [Fact]
    public void A_shake_that_is_cut_off_puts_the_camera_back_and_the_setting_forbids_all()
    {
        Battle.Step();
        var rest = Eye.LocalPosition;
        var shake = Shake(seconds: 5);
        // Five frames include the jolt of the fourth, so the camera is out of its place when the
        // shake is cut off.
        Frame(5);
        Assert.NotEqual(rest, Eye.LocalPosition);
        shake.Active = false;
        // No frame runs in between: switching the node off has to put the camera back at once.
        Assert.Equal(rest, Eye.LocalPosition);

        GameSetting.Instance.PauseShakeScreen = true;
        shake.Active = true;
        Assert.Equal("........", Jolts(8));
    }

    [Fact]
    public void Scripts_blur_the_meadow_for_as_long_as_they_ask()
    {
        Battle.Step();
        var passes = Front.Gpu.Last!.PassCount;
        foreach (var (isOn, more) in new[] { ("true", 1), ("false", 0) })
        {
            Lua($"FunctionToLua.OpenUIBlur({isOn})");
            Frame();
            Assert.Equal(passes + more, Front.Gpu.Last!.PassCount);
        }
    }

    /// <summary>
    /// Each property exists once for each slot, with the slot's number at its end, such as
    /// "_Amplitude0" to "_Amplitude4".
    /// </summary>
    private static IEnumerable<float> Slots(string property) =>
        Enumerable.Range(0, 5).Select(slot => Heat.Node.Get<MeshDrawable>()!.Shared!.Get(Shader.Id(property + slot)).X);

    private static Node Shake(float seconds)
    {
        var node = new Node("Shake") { Active = false };
        node.Add<PlayerSkillCameraShake>().ShakeTime = seconds;
        node.Active = true;
        return node;
    }

    private static string Jolts(int steps) => string.Concat(Enumerable.Range(0, steps).Select(_ =>
    {
        var before = Eye.LocalPosition;
        Frame();
        return Eye.LocalPosition == before ? '.' : 'x';
    }));
}
