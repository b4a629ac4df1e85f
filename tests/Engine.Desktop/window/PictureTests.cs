/*
 * Checks what the engine really draws: shaders, bones, fog, image effects, smooth edges, text and
 * masks. Each test passes its body to the window thread, opens a TestWindow, builds a scene from
 * nodes and steps it with Frame. Then it compares the last frame with a stored picture or looks at
 * single pixels. Disposing of the window fails a test that leaves an error line unclaimed, so an
 * expected one must be taken out with ExpectError first.
 */
using System.Runtime.InteropServices;

namespace Engine.Desktop.Tests;

[Collection(nameof(WindowThread))]
public class PictureTests(WindowThread windows)
{
    private static readonly int Paint = Shader.Id("_Color");

    [Fact]
    public void Every_shader_compiles_with_all_its_keywords() => windows.Run(() =>
    {
        using var window = new TestWindow();

        foreach (var file in Directory.GetFiles(TestWindow.Content("shaders"), "*.glsl"))
        {
            var shader = Shader.FromSource(file, File.ReadAllText(file));
            Assert.True(shader.IsSupported, file);
            // A shader that does not compile is drawn with the grey one, so getting the grey
            // program back would mean a failure. ulong.MaxValue sets every keyword bit at once,
            // and both sides are asked for the same number of bones.
            foreach (var bones in new[] { 0, 1, 4 })
                Assert.NotEqual(Shader.Grey.Program(0, bones), shader.Program(ulong.MaxValue, bones));
        }

        // This shader is not among those made from files in the loop, so it is checked on its own.
        Assert.NotEqual(Shader.Grey.Program(0, 0), Shader.Interface.Program(ulong.MaxValue, 0));
    });

    // A blue tower leans to the right, before a red one; a yellow one stands far behind to the left.
    [Fact]
    public void Lit_towers_follow_their_bones_with_x_to_the_right_and_near_ones_in_front() => windows.Run(() =>
    {
        using var window = new TestWindow();
        AddScenery();
        var bones = AddTower("Blue", new(0, 0, 0), new(0.25f, 0.5f, 0.84f));
        // The last bone of three carries no other, and each storey follows one bone alone, so only
        // the top storey turns.
        bones[2].Angles = new(0, 0, -40);
        AddTower("Red", new(0.9f, 0, 1.5f), new(0.82f, 0.28f, 0.25f));
        AddTower("Yellow", new(-4, 0, 9), new(0.9f, 0.7f, 0.2f));

        window.Frame();

        window.ExpectPicture("towers");
    });

    [Fact]
    public void Fog_thickens_with_distance_and_smoke_is_soft() => windows.Run(() =>
    {
        using var window = new TestWindow();
        AddScenery();
        // The fog has the colour of the sky, so distant things fade into the background.
        SceneLook.Fog = new() { On = true, Mode = FogMode.Linear, Start = 6, End = 24, Color = window.Camera.Background };
        // The towers stand at depths 0, 4, 8 and 12, and the camera at -8. Measured along that
        // axis they are 8 to 20 away, within the fog's range of 6 to 24: the nearest lies 2/18
        // into it, the farthest 14/18.
        for (var i = 0; i < 4; i++)
            AddTower("Tower", new(i * 1.6f - 1.5f, 0, i * 4), new(0.82f, 0.28f, 0.25f));
        var smoke = new Node("Smoke") { Position = new(-2.2f, 0, -2), Angles = new(-90, 0, 0) }.Add<Emitter>();
        smoke.Shared = new(TestWindow.Shader("soft_particle"));
        smoke.Loop = smoke.InWorld = true;
        (smoke.Rate, smoke.Life, smoke.Speed, smoke.Size) = (30, 1.5f, 1, 0.8f);
        smoke.Color = new(0.95f, 0.95f, 0.9f, 0.5f);
        // Falls in a straight line from 1 at birth to 0 at the end, as the slope of -1 at both
        // keys fits the line between them.
        smoke.AlphaOverLife = new(new CurveKey(0, 1, 0, -1), new CurveKey(1, 0, -1));

        // The emitter needs time to fill the air, so a single frame would show hardly any smoke.
        window.Frame(60);

        window.ExpectPicture("fog");
    });

    // The second camera sees a screen on which the first one's picture stands in negative colours.
    [Fact]
    public void Camera_draws_into_a_target_through_an_image_effect() => windows.Run(() =>
    {
        using var window = new TestWindow();
        AddScenery();
        AddTower("Red", new(0.5f, 0, 0), new(0.82f, 0.28f, 0.25f));
        var target = new RenderTarget(320, 180, 24);
        window.Camera.Target = target;
        window.Camera.Node.Add<Negative>().Material = new(Shader.FromSource("Negative", Negative.Source));
        // Stands 100 to the side, well beyond the ground, which reaches only 30 from the middle.
        var screen = new Node("Screen") { Position = new(100, 0, 2) };
        var picture = screen.Add<MeshDrawable>();
        picture.Mesh = TestShapes.Tower(1);
        picture.Shared = new(TestWindow.Shader("unlit_emission")) { MainTexture = target };
        var second = new Node("Second") { Position = new(100.6f, 0.8f, 0) }.Add<Camera>();
        second.Background = new(0.2f, 0.2f, 0.2f);
        second.Depth = 1;

        window.Frame(2);

        window.ExpectPicture("negative");
    });

    // No driver has a thousand samples, but the picture is there all the same.
    [Theory]
    [InlineData(0, false)]
    [InlineData(4, true)]
    [InlineData(1000, false)]
    public void Edges_on_a_target_are_smooth_where_the_driver_can(int samples, bool areSmooth) => windows.Run(() =>
    {
        using var window = new TestWindow();
        ((RaylibGpu)window.Front.Gpu).Samples = samples;
        // AddTower returns the bones. The first hangs directly under the tower's own node, so the
        // drawable is found by looking upwards.
        var tower = AddTower("Leaning", default, default)[0].GetAbove<SkinDrawable>()!;
        // Slanted edges cut through pixels, where smoothing leaves shades in between. Upright
        // edges could fall between two pixels and show none.
        tower.Node.Angles = new(0, 0, 20);
        var target = window.Camera.Target = new RenderTarget(320, 180, 24);

        window.Frame();

        // Four bytes make one pixel, so reading them as one number lets Distinct compare whole
        // colours.
        var colors = MemoryMarshal.Cast<byte, uint>(target.ReadPixels()).ToArray();
        Assert.Equal(areSmooth, colors.Distinct().Count() > 3); // sky and two sides of the tower, or shades between them
    });

    // The upper two lines are wider than the panel, which cuts them; the castle is cut out of a plain red square.
    [Fact]
    public void Text_of_many_scripts_is_sharp_and_masks_cut() => windows.Run(() =>
    {
        using var window = new TestWindow();
        AddScenery();
        var root = new Node("Canvas");
        root.Add<Canvas>().FixedScale = 1;
        var panel = AddPart(root, default, new(400, 240));
        panel.Add<Picture>().Color = new(0.95f, 0.9f, 0.78f);
        panel.Add<AreaMask>();
        AddLine(panel, 70, "latin", "Painted wooden toys on a meadow");
        AddLine(panel, 0, "sc", "草地上的彩绘木制玩具与城堡和士兵");
        // Arabic letters change their form with their neighbours, so the text is shaped before the
        // label gets it.
        AddLine(panel, -70, "arabic", Typography.ShapeArabic("ألعاب خشبية على المرج الأخضر", false, false));
        var mask = AddPart(root, new(270, 130), new(64, 64));
        var castle = Texture.Decode(File.ReadAllBytes(TestWindow.Content("textures/ui/icons/castle.png")))!;
        mask.Add<Picture>().Sprite = new(castle, new(0, 0, castle.Width, castle.Height), default);
        mask.Add<PictureMask>();
        // The square is as large as the mask but sits 8 higher, so no red reaches the lowest 8
        // units of the mask.
        AddPart(mask, new(0, 8), new(64, 64)).Add<Picture>().Color = new(0.82f, 0.28f, 0.25f);

        window.Frame(2);

        window.ExpectPicture("texts");
    });

    [Fact]
    public void Shader_that_does_not_compile_draws_grey_and_says_so_once() => windows.Run(() =>
    {
        using var window = new TestWindow();
        var skin = AddTower("Broken", default, default)[0].GetAbove<SkinDrawable>()!;
        skin.Shared = new(Shader.FromSource("Broken", "// shader: Broken\nvoid main() { nonsense }"));

        // The shader is used in three frames, but ExpectError takes out only one line. A second
        // line would still be there when the window is disposed of, and would fail the test.
        window.Frame(3);

        // This is the middle of the 640 by 360 window. The camera looks at height 0.8 above the
        // origin, where the tower stands 2.4 high, so the pixel lies on the tower.
        Assert.Equal(0.5f, window.Picture().Get(320, 180).R, 0.01f);
        window.ExpectError("Broken");
    });

    private static void AddScenery()
    {
        SceneLook.Ambient = new(0.42f, 0.45f, 0.55f);
        var sun = new Node("Sun") { Angles = new(50, 40, 0) }.Add<Light>();
        sun.Color = new(0.75f, 0.7f, 0.6f);
        var ground = new Node("Ground").Add<MeshDrawable>();
        ground.Mesh = TestShapes.Ground(60);
        ground.Shared = new(TestWindow.Shader("ground"));
    }

    private static Node[] AddTower(string name, Vector3 place, Color color)
    {
        var tower = new Node(name) { Position = place, LocalScale = new(0.8f) };
        var bones = new Node[3];
        var atRest = new Matrix4x4[3];
        for (var i = 0; i < bones.Length; i++)
        {
            // Each bone hangs on the one below, one storey higher, so turning a bone carries along
            // those above it.
            bones[i] = new("Bone" + i, i == 0 ? tower : bones[i - 1]) { LocalPosition = i == 0 ? default : Vector3.UnitY };
            // Undoes the bone's place at rest: bone 2 stands 2 high, so its matrix lowers by 2.
            // The vertices already have their height in the mesh, and without this they would be
            // raised a second time.
            atRest[i] = Matrix4x4.CreateTranslation(0, -i, 0);
        }

        var mesh = TestShapes.Tower(bones.Length);
        mesh.BindPoses = atRest;
        var drawable = tower.Add<SkinDrawable>();
        (drawable.Mesh, drawable.Bones) = (mesh, bones);
        drawable.Shared = new(TestWindow.Shader("toon_basic"));
        drawable.Shared.Set(Paint, color);
        return bones;
    }

    private static void AddLine(Node panel, float y, string font, string text)
    {
        var label = AddPart(panel, new(0, y), new(600, 60)).Add<Label>();
        label.Color = new(0.17f, 0.13f, 0.11f);
        // The short name becomes part of a file name: "latin" loads font_latin_text.
        label.Style = new() { Font = TestWindow.Font($"font_{font}_text"), Size = 44, Align = TextAlign.Center };
        label.Text = text;
    }

    private static Node AddPart(Node parent, Vector2 place, Vector2 size)
    {
        var rect = new Node("Part", parent).Add<UiRect>();
        (rect.Place, rect.Extra) = (place, size);
        return rect.Node;
    }

    private sealed class Negative : ImageEffect
    {
        /// <summary>
        /// One source holds both stages, parted by VERTEX. The second turns each channel around, so
        /// 0.2 becomes 0.8.
        /// </summary>
        public const string Source = """
            // property: _MainTex texture white
            // depth: off
            across vec2 vUv;
            #ifdef VERTEX
            void main() { vUv = aUv; gl_Position = onScreen(aPosition); }
            #else
            void main() { oColor = vec4(1.0 - texture(_MainTex, vUv).rgb, 1.0); }
            #endif
            """;
    }
}
