/*
 * Checks how shader headers are read, how materials keep values and choose programs, and which
 * light and fog values reach a drawn thing. The first tests need no world, as headers and material
 * values can be read directly. The others run in a TestDrawing, and the light test reads the
 * uniforms of the item that came out of the frame.
 */
namespace Engine.Tests;

/// <summary>Shaders, materials, lights, fog.</summary>
public class LookTests
{
    private static readonly int Size = Shader.Id("_Size"), Picture = Shader.Id("_MainTex");

    [Fact]
    public void Material_has_its_shaders_values_until_it_gets_its_own()
    {
        // The name in the header goes before the name "File" given here, and a property line that
        // follows code is not read any more.
        var shader = Shader.FromSource("File", """
            // shader: Toys/Wood
            // property: _Size float 2.5
            // property: _MainTex texture

            void main() {}
            // property: _Late float 1
            """);
        var material = new Material(shader);

        Assert.Equal("Toys/Wood", material.Name);
        Assert.True(shader.Has(Size));
        Assert.False(shader.Has(Shader.Id("_Late")));
        Assert.Equal(2.5f, material.Get(Size).X);
        Assert.Equal(new(1, 1, 0, 0), material.GetArea(Picture));

        material.Set(Size, 4);
        material.SetArea(Picture, new(2, 3), new(0.5f, 0));
        // CopyFrom takes the values but leaves the shader, so the copy stays grey. Later changes
        // to the source, such as the 5, do not reach it.
        var copy = new Material(Shader.Grey);
        copy.CopyFrom(material);
        material.Set(Size, 5);

        Assert.Same(Shader.Grey, copy.Shader);
        Assert.Equal(4, copy.Get(Size).X);
        Assert.Equal(new(2, 3, 0.5f, 0), copy.GetArea(Picture));
    }

    /// <summary>
    /// In turn: a property without a type, an unknown type, a decimal comma and an unknown blend.
    /// The message must name the shader, or nobody could find the damaged one.
    /// </summary>
    [Theory]
    [InlineData("// property: _Size")]
    [InlineData("// property: _Size number 1")]
    [InlineData("// property: _Size float 1,5")]
    [InlineData("// blend: both")]
    public void Damaged_shader_header_is_refused_by_name(string text) =>
        Assert.Contains("Toy", Assert.Throws<InvalidDataException>(() => Shader.FromSource("Toy", text)).Message);

    [Fact]
    public void Keyword_counts_when_the_material_or_the_global_set_has_it()
    {
        using var drawing = new TestDrawing();
        var material = new Material(TestDrawing.Solid);
        var dry = material.Program(0);

        material.SetKeyword("WET", true);
        var wet = material.Program(0);
        material.SetKeyword("WET", false);
        // The shader does not know this keyword, so it must not lead to another program.
        material.SetKeyword("UNKNOWN", true);

        Assert.NotEqual(dry, wet);
        Assert.Equal(dry, material.Program(0));
        // The material's own keyword is off by now, so only the global one can bring the wet
        // program back.
        Shader.SetGlobal("WET", true);
        Assert.Equal(wet, material.Program(0));
        Shader.SetGlobal("WET", false);
        Assert.Equal(dry, material.Program(0));
    }

    // Lamps stand at x 0, 10, 20 and so on; the thing stands at 40.
    [Fact]
    public void Lit_things_get_the_four_nearest_lamps_and_the_strongest_sun()
    {
        using var drawing = new TestDrawing();
        drawing.Camera.Node.Position = new(40, 0, -5);
        SceneLook.Ambient = new(0.1f, 0.2f, 0.3f);
        SceneLook.Fog = new() { On = true, Mode = FogMode.Linear, Start = 3, End = 30 };
        // Weaker than the sun but added first, so taking the first light found would fail the
        // test.
        new Node("Moon").Add<Light>().Intensity = 0.2f;
        new Node("Sun") { Angles = new(90, 0, 0) }.Add<Light>().Color = new(1, 0.5f, 0);
        for (var i = 0; i < 8; i++)
            (new Node("Lamp") { Position = new(i * 10, 0, 0) }.Add<Light>()).IsPoint = true;
        // At x 41 the lamp at 60 is 19 m away and the one at 20 is 21 m away; at 40 the two would
        // tie for the fourth place.
        TestDrawing.Add(new(41, 0, 0), new(TestDrawing.Solid));

        drawing.Frame();

        var item = drawing.Items[0];
        Assert.Equal(new(0.1f, 0.2f, 0.3f, 4), drawing.Value(item, "uAmbient"));
        Assert.Equal(1, drawing.Value(item, "uSunWay").Y, 0.0001f); // towards the light
        Assert.Equal(0.5f, drawing.Value(item, "uSunColor").Y);
        // The four are listed by place, not by nearness, which would start with 40.
        Assert.Equal([30, 40, 50, 60], Enumerable.Range(0, 4).Select(i => drawing.Value(item, $"uLampPlace[{i}]").X));
        Assert.Equal(new(1, 0, 3, 30), drawing.Value(item, "uFog"));
    }

    [Fact]
    public void Thing_with_a_destroyed_texture_shows_nothing()
    {
        using var drawing = new TestDrawing();
        var texture = new Texture(2, 2);
        TestDrawing.Add(new(0, 0, 5), new(TestDrawing.Solid) { MainTexture = texture });
        drawing.Frame();
        // Shows that the thing was drawn while its texture lived, so the 0 below comes from the
        // destruction.
        Assert.Equal(1, drawing.Items.Length);

        texture.DestroyNow();
        drawing.Frame();

        Assert.Equal(0, drawing.Items.Length);
    }
}
