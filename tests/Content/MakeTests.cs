/*
 * Compares the committed content with what the recipes give now, and checks properties that can be
 * measured, such as loudness, line height, triangles and the place of copies. Files are compared
 * byte by byte first; where that fails, `Pixels`, `Samples` and `Points` turn them into rows of
 * numbers, and `Differ` tells how far these lie apart. The tests on models go through `ModelOf`,
 * which makes the file and reads it back, so they cover writing and reading together.
 */
using System.Runtime.CompilerServices;
using System.Text.Json;
using Meridel.Content;

namespace Content.Tests;

public sealed class MakeTests
{
    // Sines and roots differ in their last digit from processor to processor.
    private const float Tolerance = 0.002f;

    /// <summary>
    /// `Here` gives a path that ends in the file's name, so the first ".." removes that name and
    /// the next two leave the folders Content and tests. The source tree must still be in that
    /// place when the tests run.
    /// </summary>
    internal static readonly string ContentFolder = Path.GetFullPath(Path.Combine(Here(), "../../../content"));

    [Fact]
    public void What_is_committed_is_what_the_recipes_give()
    {
        foreach (var (path, made) in new Maker(ContentFolder).Make())
        {
            var file = Path.Combine(ContentFolder, path);
            Assert.True(File.Exists(file), $"{path} is missing: run \"content make\"");
            var committed = File.ReadAllBytes(file);
            // Pictures, sounds and models may differ by less than `Tolerance`; any other kind of
            // file, such as a font, has to match byte for byte.
            var isCurrent = made.AsSpan().SequenceEqual(committed) || IsAlike(path, made, committed);
            Assert.True(isCurrent, $"{path} is out of date: run \"content make\"");
        }
    }

    // It thumps where a sound begins and ends, and takes the room of what is heard.
    [Fact]
    public void No_sound_has_an_offset()
    {
        foreach (var file in Directory.GetFiles(Path.Combine(ContentFolder, "audio"), "*.wav"))
        {
            var samples = Samples(File.ReadAllBytes(file));
            // The offset is measured against the sound's own root mean square, so quiet sounds are
            // held to the same 5 percent as loud ones. A file of pure silence fails, as 0 is not
            // below 0.
            var strength = MathF.Sqrt(samples.Average(sample => sample * sample));
            Assert.True(MathF.Abs(samples.Average()) < strength * 0.05f, file);
        }
    }

    // Whoever turns the volume up until he hears a click is not to be startled by what comes next.
    [Fact]
    public void No_sound_is_a_shock_beside_a_click()
    {
        var files = Directory.GetFiles(Path.Combine(ContentFolder, "audio"), "*.wav");
        var strengths = files.ToDictionary(file => Path.GetFileNameWithoutExtension(file), file => StrengthOf(Samples(File.ReadAllBytes(file))));

        // The click itself gives 1, and the others may be half to twice as strong. Without a
        // click.wav the lookup throws.
        Assert.All(strengths, sound => Assert.InRange(sound.Value / strengths["click"], 0.5f, 2));
    }

    [Fact]
    public void A_font_takes_the_height_of_line_that_it_is_given()
    {
        var font = File.ReadAllBytes(Path.Combine(ContentFolder, "font/game/font_latin_digits.ttf"));

        // Changes the array in place, which is why the typeface is loaded only afterwards. The
        // heights are parts of the font size, and Skia counts downwards: at size 100, 1.5 above
        // becomes an ascent of -150 and -0.5 below a descent of 50.
        FontLine.Set(font, above: 1.5f, below: -0.5f);

        using var face = SkiaSharp.SKTypeface.FromData(SkiaSharp.SKData.CreateCopy(font));
        using var sized = new SkiaSharp.SKFont(face, size: 100);
        Assert.Equal(-150, sized.Metrics.Ascent, 0.5f);
        Assert.Equal(50, sized.Metrics.Descent, 0.5f);
        Assert.Throws<RecipeException>(() => FontLine.Set(new byte[12], 1, 0));
    }

    [Fact]
    public void The_content_of_the_game_has_no_faults()
    {
        var folder = Directory.CreateTempSubdirectory("meridel-").FullName;
        try
        {
            // The function passed in returns its second argument unchanged. The package goes to a
            // temporary folder that is removed even if the build throws.
            Assert.Empty(new Builder(ContentFolder, Path.Combine(folder, "package"), (_, content) => content).Build());
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>
    /// A box has 12 triangles. On the same bone as the cube, the peg's lower face can never be
    /// seen, so its two triangles go and 10 are left. On another bone or node that face may come to
    /// light, and all 12 stay.
    /// </summary>
    [Theory]
    [InlineData("\"bone\": \"Body\"", 12 + 10)]
    [InlineData("\"bone\": \"Arm\"", 12 + 12)] // it may move out
    [InlineData("\"node\": \"ruin\"", 12 + 12)] // it may be shown alone
    public void Faces_that_lie_inside_a_toy_for_good_are_left_out(string peg, int triangles)
    {
        // The lower end of the peg sticks in the cube.
        var recipe = JsonSerializer.Deserialize<ModelRecipe>($$"""
            { "bones": { "Body": ["", 0, 0, 0], "Arm": ["Body", 0, 0, 0] },
              "shapes": [
                { "form": "box", "size": [1, 1, 1], "at": [0, 0, 0], "round": 0 },
                { "form": "box", "size": [0.2, 1, 0.2], "at": [0, 0.5, 0], "round": 0, {{peg}} } ] }
            """, JsonSerializerOptions.Web)!;

        var model = ModelOf(recipe);

        Assert.Equal(triangles, model.Nodes.SelectMany(node => node.Parts).Sum(part => part.Mesh.Indices.Length / 3));
    }

    [Fact]
    public void A_copy_of_another_model_is_scaled_then_turned_then_placed()
    {
        var tent = VerticesOf(ModelRecipe.Read(Path.Combine(ContentFolder, "recipes/models"), "tent"));

        // A vertex v becomes 2 * turned(v) + (10, 1, -20), where the turn takes (0, 0, 1) to (1,
        // 0, 0). Normals are only turned, and texture coordinates stay as they are.
        var copy = VerticesOf(new ModelRecipe(Copies: [new("tent", [10, 1, -20], Turn: 90, Scale: 2)]));

        // A quarter turn takes forward to the right.
        static Vector3 Turned(Vector3 way) => new(way.Z, way.Y, -way.X);
        Assert.NotEmpty(tent);
        // `Zip` stops at the end of the shorter row, so unequal lengths would otherwise go
        // unnoticed. The pairs also rely on the copy keeping the order of the vertices.
        Assert.Equal(tent.Length, copy.Length);
        foreach (var (before, after) in tent.Zip(copy))
        {
            Assert.True(Vector3.Distance(2 * Turned(before.Position) + new Vector3(10, 1, -20), after.Position) < Tolerance);
            Assert.True(Vector3.Distance(Turned(before.Normal), after.Normal) < Tolerance);
            Assert.Equal(before.Uv, after.Uv);
        }
    }

    private static Vertex[] VerticesOf(ModelRecipe recipe) =>
        Assert.Single(ModelOf(recipe).Nodes.SelectMany(node => node.Parts)).Mesh.Vertices.ToArray();

    private static Model ModelOf(ModelRecipe recipe)
    {
        var recipes = Path.Combine(ContentFolder, "recipes");
        return Model.Read("model", new ModelMaker(recipe, new Palette(recipes), Path.Combine(recipes, "models")).Make());
    }

    private static bool IsAlike(string path, byte[] made, byte[] committed) => Path.GetExtension(path) switch
    {
        ".png" => Differ(Pixels(made), Pixels(committed)) < Tolerance,
        ".wav" => Differ(Samples(made), Samples(committed)) < Tolerance,
        ".glb" => Differ(Points(made), Points(committed)) < Tolerance,
        _ => false,
    };

    /// <summary>The root mean square of the strongest 0.4 seconds: more than a moment must be loud to be heard as loud.</summary>
    private static float StrengthOf(float[] samples)
    {
        // A window starts at every step, and those near the end hold fewer than 20 steps. The sum
        // is still divided by all 8820 samples, so a short sound counts as weaker: 0.1 seconds at
        // a root mean square of 1 give the root of 2205 / 8820, which is 0.5.
        const int Step = 441, Steps = 20; // 0.02 s at 22 kHz
        var steps = samples.Chunk(Step).Select(part => part.Sum(sample => sample * sample)).ToArray();
        return MathF.Sqrt(Enumerable.Range(0, steps.Length).Max(i => steps.Skip(i).Take(Steps).Sum()) / (Step * Steps));
    }

    /// <summary>The mean difference of two rows of numbers.</summary>
    private static float Differ(float[] a, float[] b) =>
        a.Length != b.Length ? float.MaxValue : a.Zip(b, (x, y) => MathF.Abs(x - y)).Average();

    private static float[] Pixels(byte[] file)
    {
        var picture = Texture.Decode(file)!;
        // The width goes first because pictures of 2 by 8 and 4 by 4 give equally many numbers and
        // could otherwise pass for the same.
        var numbers = new List<float> { picture.Width };
        for (var i = 0; i < picture.Width * picture.Height; i++)
        {
            var (r, g, b, a) = picture.Get(i % picture.Width, i / picture.Width);
            numbers.AddRange([r, g, b, a]);
        }

        return [.. numbers];
    }

    /// <summary>
    /// Brings 16-bit samples into the range from -1 to 1, where `Tolerance` amounts to about 65 of
    /// their steps.
    /// </summary>
    private static float[] Samples(byte[] file) => [.. Sound.FromFile("sound", file).Samples.Select(sample => sample / 32768f)];

    private static float[] Points(byte[] file)
    {
        var numbers = new List<float>();
        var model = Model.Read("model", file);
        foreach (var node in model.Nodes)
        {
            foreach (var part in node.Parts)
            {
                foreach (var vertex in part.Mesh.Vertices)
                    numbers.AddRange([vertex.Position.X, vertex.Position.Y, vertex.Position.Z, vertex.Uv.X, vertex.Uv.Y]);
            }
        }

        // Clip lengths join the same row, so a model with one clip more or less differs in length,
        // which `Differ` treats as no match.
        numbers.AddRange(model.Clips.Select(clip => clip.Length));
        return [.. numbers];
    }

    /// <summary>
    /// The compiler puts the caller's source path in place of the default, so it has to be called
    /// without an argument.
    /// </summary>
    private static string Here([CallerFilePath] string file = "") => file;
}
