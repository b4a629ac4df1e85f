/*
 * Checks how the graphics quality is chosen, applied and remembered. A benchmark time becomes a
 * score and the score a quality; SetupGfxQuality applies a quality to the scene and can store it
 * under Key, from where startup reads it. The constructor loads the benchmark's shader from a
 * bundle and registers it for GpuPerfDetection. Quality, settings and registered shaders outlive a
 * test, so Dispose resets them.
 */
using static Meridel.GraphicsDetailsUtil;

namespace Game.Tests;

public sealed class GraphicsQualityTests : BundleTest
{
    private const string Key = "GameGfxQuality";

    private readonly Shader _shader;

    public GraphicsQualityTests()
    {
        Write("shaders.bundle", ("gpu_perf_detect.glsl", ContentFile("shaders/gpu_perf_detect.glsl")));
        var bundle = Bundle.Open(Path.Combine(App.PackageFolder, "AssetBundle/shaders.bundle"))!;
        _shader = (Shader)bundle.Load("gpu_perf_detect", typeof(Shader))!;
        ResourceShaderManager.Instance.Add(_shader);
        bundle.Close();
    }

    public override void Dispose()
    {
        ResourceShaderManager.Instance.Remove(_shader);
        SetupGfxQuality(EQuality.High, bSaveChange: false);
        Settings.Delete(Key);
        base.Dispose();
    }

    /// <summary>
    /// Longer times give lower levels: 0.03 is still Ultra, 0.1 is Low. With otherThread the same
    /// 0.03 gives Low.
    /// </summary>
    [Theory]
    [InlineData(0.01, false, EQuality.Ultra)]
    [InlineData(0.03, false, EQuality.Ultra)]
    [InlineData(0.05, false, EQuality.High)]
    [InlineData(0.08, false, EQuality.Medium)]
    [InlineData(0.1, false, EQuality.Low)]
    [InlineData(0.03, true, EQuality.Low)]
    [InlineData(0, false, EQuality.Ultra)] // too fast for the clock
    public void The_time_of_the_benchmark_gives_the_quality(double seconds, bool otherThread, EQuality quality) =>
        Assert.Equal(quality, QualityFor(GpuPerfDetection.Score(seconds), otherThread));

    [Fact]
    public void The_benchmark_fills_a_picture_of_its_own()
    {
        var before = Front.Gpu.DrawCount;

        Assert.True(new GpuPerfDetection().GPUFillrateDetect() > 0);

        Assert.Equal(1 + 2 * 300, Front.Gpu.DrawCount - before); // a trial, then each quad after a clear
        // The benchmark draws to a target other than 0 and leaves none set, so later drawing does
        // not go there.
        Assert.NotEqual(0, Front.Gpu.Last!.Passes[0].Target);
        Assert.Null(Draw.Target);
    }

    /// <summary>
    /// iPad2,5 passes where iPhone4,1 fails, so the two families have limits of their own, and a
    /// model without a comma fails. Android goes by memory, from 512 up.
    /// </summary>
    [Theory]
    [InlineData(Platform.Ios, 0, "iPhone7,2", true)]
    [InlineData(Platform.Ios, 0, "iPhone4,1", false)]
    [InlineData(Platform.Ios, 0, "iPad2,5", true)]
    [InlineData(Platform.Ios, 0, "iPad1,1", false)]
    [InlineData(Platform.Ios, 0, "iPhone7", false)]
    [InlineData(Platform.Android, 512, "", true)]
    [InlineData(Platform.Android, 511, "", false)]
    [InlineData(Platform.Linux, 8192, "iPhone7,2", false)]
    public void Some_phones_are_known_to_be_strong(Platform platform, int memory, string model, bool isStrong) =>
        Assert.Equal(isStrong, IsStrongDevice(platform, memory, model));

    [Fact]
    public void A_chosen_quality_changes_the_scene_at_once_and_lasts()
    {
        SetupGfxQuality(EQuality.High, bSaveChange: false);
        var haze = new Node("Haze");
        var camera = new Node("Camera").Add<CameraEffectSwitch>();
        camera.m_TransparentQuad = haze;
        Frame();
        Assert.True(haze.Active);

        SetupGfxQuality(EQuality.Low, bSaveChange: true);

        Assert.Equal((false, false), (haze.Active, SceneLook.Fog.On));
        Assert.Equal(((int)EQuality.Low, 0, "Fast"), (Settings.Get(Key, -1), Quality.Level, Quality.Names[Quality.Level]));

        // Ultra is stored as chosen, yet the quality in use is High, here and again when startup
        // reads the stored value. The unsaved Low in between must not replace it.
        SetupGfxQuality(EQuality.Ultra, bSaveChange: true);
        Assert.Equal((true, true, EQuality.High), (haze.Active, SceneLook.Fog.On, CurrentUsedQuality));
        Assert.Equal((int)EQuality.Ultra, Settings.Get(Key, -1));

        SetupGfxQuality(EQuality.Low, bSaveChange: false);
        SetupGfxQualityAtStartup();
        Assert.Equal(EQuality.High, CurrentUsedQuality);
        haze.Destroy();
        camera.Node.Destroy();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Colours_are_left_alone_where_the_processor_draws(bool isSlow)
    {
        if (isSlow)
            Settings.Set("Engine.SlowGpu", 1);

        SetupGfxQuality(EQuality.High, bSaveChange: false);
        var camera = new Node("Camera").Add<CameraEffectSwitch>();
        var colors = camera.m_ColorCorrectionCurves = camera.Node.Add<ColorCorrectionCurves>();
        Frame();
        // Removed before the assertion, so that a failure cannot leave the setting to later tests.
        Settings.Delete("Engine.SlowGpu");
        camera.Node.Destroy();

        Assert.Equal(!isSlow, colors.Enabled);
    }

    /// <summary>
    /// The automatic choice depends on the machine, so it is read back and not written down here. A
    /// second automatic run replaces the Medium set in between; an explicit Medium after it holds.
    /// </summary>
    [Fact]
    public void The_player_can_leave_what_was_chosen_for_him()
    {
        AutoSetupGfxQuality();
        var chosen = CurrentUsedQuality;
        SetupGfxQuality(EQuality.Medium, bSaveChange: true);
        AutoSetupGfxQuality();
        Assert.Equal(chosen, CurrentUsedQuality);

        SetupGfxQuality(EQuality.Medium, bSaveChange: true);

        Assert.Equal(EQuality.Medium, CurrentUsedQuality);
    }
}
