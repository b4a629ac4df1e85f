/*
 * Runs the commands "make" and "build" within the test process on small source folders and
 * compares what they write to the error stream. The constructor lays down the shared recipes and a
 * sound model "toy", and a test then overwrites or adds the file that is to fail. `FailureOf` runs
 * the command, insists on an exit code other than 0 and on exactly one line, and returns that line
 * to the test.
 */
using System.Text;
using Meridel.Content;

namespace Content.Tests;

/// <summary>A slip of the pen ends the program with one line that says where to look.</summary>
public sealed class CommandTests : IDisposable
{
    /// <summary>
    /// Parts of JSON without their outer braces, to be set into longer texts. They have to be
    /// constants, since the arguments of an attribute take nothing else.
    /// </summary>
    private const string Cube = """ "form": "box", "size": [1, 1, 1], "at": [0, 0, 0] """;
    private const string Body = """ "bones": { "Body": ["", 0, 0, 0] } """;

    private readonly TestSources _sources = new();

    public CommandTests()
    {
        foreach (var recipe in new[] { "palette", "icons", "sounds", "fonts" })
            _sources.Copy($"recipes/{recipe}.json");

        _sources.Write("recipes/models/toy.json", $$"""{ "shapes": [{ {{Cube}} }] }""");
    }

    public void Dispose() => _sources.Dispose();

    [Theory]
    [InlineData("{\n  \"scale\" 1 }", "toy.json: line 2: ")]
    [InlineData("""{ "base": "parts/best" }""", "there is no recipe ")]
    [InlineData("""{ "base": "toy" }""", "\"toy\" is a part of itself")]
    [InlineData("""{ "copies": [{ "of": "toy", "at": [0, 0, 0] }] }""", "\"toy\" is a part of itself")]
    [InlineData("""{ "shapes": [{ "form": "box", "at": [0, 0, 0] }] }""", "'Size'")]
    [InlineData($$"""{ "shapes": [{ {{Cube}}, "angles": [0, 90] }] }""", "\"angles\" needs 3 numbers, not [0,90]")]
    [InlineData("""{ "bones": { "Body": ["", 0] } }""", "bone Body: is not [parent, x, y, z]")]
    [InlineData($$"""{ {{Body}}, "clips": { "Idle": { "loops": true } } }""", "clip Idle: needs a number of \"frames\"")]
    [InlineData("""{ "shapes": [{ "form": "ball", "size": [99, 99, 99], "at": [0, 0, 0], "sides": 400 }] }""", "more than 65535")]
    public void A_faulty_model_is_not_made(string recipe, string fault)
    {
        _sources.Write("recipes/models/toy.json", recipe);

        var line = FailureOf("make", "toy.glb");

        Assert.StartsWith("models/toy.glb: ", line);
        Assert.Contains(fault, line);
    }

    [Theory]
    [InlineData("make", "recipes/models/toy.json", "{ \"base\":\n \"é\" }")]
    [InlineData("build", "settings.json", "{ \"DataKey\":\n \"é\" }")]
    public void Recipes_and_settings_in_another_encoding_are_told_with_their_line(string command, string path, string text)
    {
        _sources.Write(path, Encoding.Latin1.GetBytes(text));

        string[] rest = command == "build" ? ["--package", _sources.Package] : ["toy.glb"];
        Assert.EndsWith($"{Path.GetFileName(path)}: line 2: is not UTF-8", FailureOf([command, .. rest]));
    }

    [Theory]
    [InlineData(17, "#ffaacc", "the palette has 17 colours, and room for 16")]
    [InlineData(1, "pink", "the palette's c0: \"pink\" is no colour")]
    public void The_palette_takes_only_what_it_can_show(int count, string color, string fault)
    {
        // A count of 17 gives c0 to c16, one more than there is room for. A model is asked for,
        // not the palette, so the fault also has to come up where the palette is merely used.
        var cells = Enumerable.Range(0, count).Select(i => $"\"c{i}\": \"{color}\"");
        _sources.Write("recipes/palette.json", $"{{ {string.Join(',', cells)} }}");

        Assert.StartsWith(fault, FailureOf("make", "toy.glb"));
    }

    /// <summary>
    /// "toy.glb" does fit a recipe, so one word without a match fails the command even beside a
    /// good one.
    /// </summary>
    [Fact]
    public void A_word_that_names_nothing_is_no_success() =>
        Assert.Equal("no recipe makes a file with \"tyo\" in its path", FailureOf("make", "toy.glb", "tyo"));

    /// <summary>
    /// The last key has the right length of 32, but ends in "g", which is no hexadecimal digit.
    /// </summary>
    [Theory]
    [InlineData("{\n  \"DataKey\" 1 }", "settings.json: line 2: ")]
    [InlineData("{}", "settings.json: needs a \"DataKey\"")]
    [InlineData("""{ "DataKey": "0123456789abcdef0123456789abcdeg" }""", "settings.json: needs a \"DataKey\"")]
    public void Faulty_settings_build_nothing(string settings, string fault)
    {
        _sources.Write("settings.json", settings);

        Assert.Contains(fault, FailureOf("build", "--package", _sources.Package));
    }

    [Fact]
    public void Who_forgets_to_make_things_is_told_the_command_alone()
    {
        _sources.Write("settings.json", """
            { "Version": "1.0.0", "PatchList": {}, "PatchListKey": "key", "DataKey": "0123456789abcdef0123456789abcdef" }
            """);
        // Fills in what `Missing` lists from the committed files, with the boar's model in place
        // of the toy's. The piglet's recipe must come after this loop, so that its model alone is
        // left unmade.
        foreach (var path in new Maker(_sources.Content).Missing())
            _sources.Write(path, File.ReadAllBytes(Path.Combine(MakeTests.ContentFolder, path.Replace("toy.glb", "boar.glb"))));

        _sources.Write("recipes/models/piglet.json", "{}");
        // Refers to the unmade model twice, and neither reference may add a line of its own.
        _sources.Write("piglet.json", """{ "model": "/models/piglet", "children": [{ "model": "/models/piglet" }] }""");

        Assert.Equal(
            "error: not made yet, so run: dotnet run -c Release --project src/Content -- make models/piglet.glb",
            FailureOf("build", "--package", _sources.Package));
    }

    private string FailureOf(params string[] command)
    {
        // `Console.Error` belongs to the whole process, so the `finally` puts it back even when an
        // assertion throws.
        var (console, errors) = (Console.Error, new StringWriter());
        Console.SetError(errors);
        try
        {
            Assert.NotEqual(0, Commands.Run([.. command, "--source", _sources.Content]));
            return Assert.Single(errors.ToString().Split(Environment.NewLine, StringSplitOptions.RemoveEmptyEntries));
        }
        finally
        {
            Console.SetError(console);
        }
    }
}
