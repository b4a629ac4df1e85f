/*
 * Checks how JSON texts in a bundle become nodes, components, materials, sprites, clips and data
 * records. Recorder has members of many types, so one component can show how each kind of value
 * and reference is read; Recipe is the record that is no component. Most tests pass a text to
 * TestPackage.Template, which stores it as thing.json and loads it as a node. Faults are logged
 * with their place while the rest is still read, so those tests look at both the result and the
 * log.
 */
namespace Engine.Tests;

public enum Rank { Low, High }

/// <summary>
/// The texts name this type and its members, so renaming one breaks them. The scene tests use it
/// too.
/// </summary>
public sealed class Recorder : Component
{
    public int Count = 1;
    public float Speed;
    public string Title = "";
    public bool On;
    public Rank Rank;
    public Vector3 Place;
    public Color Tint;
    public Curve? Growth;
    public int Mask;
    public Node? Target;
    public Node[] Targets = [];
    public Recorder? Other;
    public Texture? Picture;
    /// <summary>
    /// Starts at 3, not 0, so a text that gives only Of shows whether Amount was kept or wiped.
    /// </summary>
    public Dose Dose = new() { Amount = 3 };
    public List<Dose> Doses = [];
}

public struct Dose { public int Amount; public string Of; }

/// <summary>
/// A type the reader knows but must refuse in a list of components; it can also be read straight
/// from a file.
/// </summary>
public sealed class Recipe : DataAsset { public string Title = ""; public int[] Steps = []; }

public sealed class ObjectReaderTests : IDisposable
{
    private readonly TestPackage _package = new();

    public void Dispose() => _package.Dispose();

    [Fact]
    public void A_node_gets_pose_flags_and_components()
    {
        var node = _package.Template("""
            { "name": "Soldier", "active": false, "tag": "Player", "layer": "IgnoreRays",
              "position": [1, 2, 3], "angles": [0, 90, 0], "scale": [2, 2, 2],
              "components": [ { "type": "Recorder", "Count": 7 } ] }
            """);

        Assert.True(node.IsTemplate);
        // "IgnoreRays" is the name of layer 2.
        Assert.Equal(("Soldier", false, "Player", 2), (node.Name, node.Active, node.Tag, node.Layer));
        Assert.Equal((new Vector3(1, 2, 3), new Vector3(2)), (node.LocalPosition, node.LocalScale));
        Assert.Equal(1, node.Forward.X, 5); // yaw 90 turns +z to +x
        Assert.Equal(7, node.Get<Recorder>()!.Count);
    }

    [Fact]
    public void Values_are_read_by_the_type_of_their_member()
    {
        // The type of the member decides what a text means: "/no/path" stays plain text in Title,
        // while in Picture a text like it names an asset.
        var read = _package.Template("""
            { "components": [ { "type": "Recorder",
                "Speed": 1.5, "Title": "/no/path", "On": true, "Rank": "High", "Place": [1, 2, 3], "Tint": "#ff000080",
                "Growth": [[0, 0], [1, 4]], "Mask": ["Default", "IgnoreRays"], "Dose": { "Of": "tea" },
                "Doses": [ { "Amount": 1 }, { "Amount": 2 } ] } ] }
            """).Get<Recorder>()!;

        Assert.Equal((1.5f, "/no/path", true, Rank.High), (read.Speed, read.Title, read.On, read.Rank));
        Assert.Equal(new Vector3(1, 2, 3), read.Place);
        // The last pair of digits is the opacity: 0x80 = 128 of 255.
        Assert.Equal(new Color(1, 0, 0, 128 / 255f), read.Tint);
        // The curve runs from 0 to 4, so halfway it is at 2.
        Assert.Equal(2, read.Growth!.At(0.5f), 5);
        // A mask sets one bit for each layer named: Default is bit 0 and IgnoreRays bit 2, so 1 +
        // 4 = 5.
        Assert.Equal(0b101, read.Mask);
        Assert.Equal((3, "tea"), (read.Dose.Amount, read.Dose.Of)); // what the file leaves out keeps its default
        Assert.Equal([1, 2], read.Doses.Select(d => d.Amount));
    }

    [Fact]
    public void Texts_lead_to_nodes_and_components_of_the_same_file()
    {
        var root = _package.Template("""
            { "components": [ { "type": "Recorder", "Target": "A/B", "Targets": [".", "A"], "Other": "A/B:Recorder" } ],
              "children": [ { "name": "A", "children": [ { "name": "B", "components": [ { "type": "Recorder", "Other": "." } ] } ] } ] }
            """);

        var (top, deep) = (root.Get<Recorder>()!, root.Find("A/B")!.Get<Recorder>()!);
        Assert.Same(deep.Node, top.Target);
        Assert.Equal([root, root.Child(0)], top.Targets);
        Assert.Same(deep, top.Other);
        // Paths start at the root of the file, not at the node that holds the component, so "." on
        // B is the top node. A path without ":Recorder" finds the component by the type of the
        // member.
        Assert.Same(top, deep.Other);
    }

    [Fact]
    public void A_template_may_begin_as_a_copy_and_change_it()
    {
        // This bundle stays open, as the next template finds "/parts/lamp" in it from a bundle of
        // its own.
        _package.Open(("parts/lamp.json", """
            { "name": "Lamp", "tag": "Light", "components": [ { "type": "Recorder", "Count": 5, "Title": "lamp", "Target": "Bulb" } ],
              "children": [ { "name": "Bulb", "position": [0, 1, 0] } ] }
            """));

        // Keys given here win over the copied ones. A component of a type the copy already has is
        // changed, not added again; a child is matched by name, so Bulb is changed and Cord is
        // new.
        var lamp = _package.Template("""
            { "children": [ { "name": "First", "from": "/parts/lamp",
                "components": [ { "type": "Recorder", "Count": 6 } ],
                "children": [ { "name": "Bulb", "tag": "Hot" }, { "name": "Cord" } ] } ] }
            """).Child(0);

        var recorder = lamp.Get<Recorder>()!;
        Assert.Equal(("First", "Light", 2), (lamp.Name, lamp.Tag, lamp.ChildCount));
        Assert.Equal((6, "lamp"), (recorder.Count, recorder.Title));
        // The copied reference leads to the Bulb of this copy, not to the one in the lamp file.
        Assert.Same(lamp.Child(0), recorder.Target);
        // Only the tag of Bulb was given, so its height of 1 from the lamp file remains.
        Assert.Equal(("Hot", 1f), (lamp.Child(0).Tag, lamp.Child(0).LocalPosition.Y));
    }

    /// <summary>
    /// Each text has one fault. Places are built from keys and indices that count from 0, so
    /// children/1 is the second child. The last case copies itself because Template stores each
    /// text as thing.json.
    /// </summary>
    [Theory]
    [InlineData("""{ "colour": 1 }""", "unknown key \"colour\" in a node")]
    [InlineData("""{ "children": [ {}, { "components": [ { "type": "Recorder", "Cuont": 1 } ] } ] }""",
        "thing.json: children/1/components/0: unknown key \"Cuont\" in Recorder")]
    [InlineData("""{ "components": [ { "type": "Recroder" } ] }""", "components/0: unknown type \"Recroder\"")]
    [InlineData("""{ "components": [ { "type": "Recipe" } ] }""", "components/0: \"Recipe\" is no component")]
    [InlineData("""{ "components": [ { "type": "Recorder", "Count": 1.5 } ] }""", "components/0/Count: 1.5 is no Int32")]
    [InlineData("""{ "components": [ { "type": "Recorder", "Rank": "Top" } ] }""", "components/0/Rank: \"Top\" is no Rank")]
    [InlineData("""{ "components": [ { "type": "Recorder", "Target": "A" } ] }""", "there is no node \"A\"")]
    [InlineData("""{ "components": [ { "type": "Recorder", "Picture": "/a.png" } ] }""", "there is no Texture \"/a.png\"")]
    [InlineData("""{ "from": "/thing" }""", "copy of itself")]
    public void A_fault_is_named_with_its_place_and_the_rest_is_read(string json, string fault)
    {
        // The fault must not cost the whole template: a node comes back in each case.
        Assert.NotNull(_package.Template(json));
        _package.World.ExpectError(fault);
    }

    [Fact]
    public void A_stand_in_takes_the_place_of_a_missing_picture()
    {
        var recorder = _package.Template("""{ "components": [ { "type": "Recorder", "Picture": "/nowhere" } ] }""").Get<Recorder>()!;

        // The member gets a white picture instead of null, so code that draws with it still has
        // one.
        Assert.Equal(Color.White, recorder.Picture!.Get(0, 0));
        _package.World.ExpectError("there is no Texture \"/nowhere\"");
    }

    [Fact]
    public void Templates_may_refer_to_each_other()
    {
        var bundle = _package.Open(
            ("a.json", """{ "components": [ { "type": "Recorder", "Target": "/b" } ] }"""),
            ("b.json", """{ "components": [ { "type": "Recorder", "Other": "/a" } ] }"""));

        var loading = bundle.LoadLater("a", typeof(Node));
        _package.RunUntil(loading);

        var a = ((Node)loading.Result!).Get<Recorder>()!;
        // a leads to b and b back to a. The circle has to close on the same object; a second copy
        // of a would fail here.
        Assert.Same(a, a.Target!.Get<Recorder>()!.Other);
    }

    [Fact]
    public void Materials_sprites_and_clips_have_files_of_their_own()
    {
        // The size of 8 x 4 returns below as the area of the whole picture.
        var picture = new Texture(8, 4).EncodePng();
        var bundle = _package.OpenBytes(
            ("leaf.png", picture),
            ("paint.glsl", "// shader: Paint\n// property: _MainTex texture white\n// property: _Glow color 0 0 0 1\n"u8.ToArray()),
            ("green.json", """
                { "type": "Material", "Shader": "/paint", "_MainTex": "/leaf", "_Glow": "#00ff00", "_MainTex_Area": [2, 2, 0, 0] }
                """u8.ToArray()),
            ("tip.json", """{ "type": "Sprite", "texture": "/leaf", "area": [4, 0, 4, 4], "border": [1, 1, 1, 1] }"""u8.ToArray()),
            ("fade.json", """
                { "type": "Clip", "length": 0.5, "loops": true, "events": [[0.2, "Half"]],
                  "tracks": [ { "node": "Text", "member": "Recorder.Speed", "keys": [[0, 0], [0.5, 1]] } ] }
                """u8.ToArray()));

        var material = (Material)bundle.Load("green", typeof(Material))!;
        var leaf = bundle.Load("leaf", typeof(Texture));
        Assert.Equal(("Paint", "green"), (material.Shader.Name, material.Name));
        // The material and the direct request share one texture.
        Assert.Same(leaf, material.MainTexture);
        // "#00ff00" replaces the shader's default of 0 0 0 1; without a fourth pair the color is
        // opaque.
        Assert.Equal(new Vector4(0, 1, 0, 1), material.Get(Shader.Id("_Glow")));
        Assert.Equal(new Vector4(2, 2, 0, 0), material.GetArea(Shader.Id("_MainTex")));

        var tip = (Sprite)bundle.Load("tip", typeof(Sprite))!;
        Assert.Equal((leaf, new Rect(4, 0, 4, 4)), (tip.Texture, tip.Area));
        Assert.Equal(new Rect(0, 0, 8, 4), ((Sprite)bundle.Load("leaf", typeof(Sprite))!).Area); // a picture is a sprite too

        var fade = (Clip)bundle.Load("fade", typeof(Clip))!;
        Assert.Equal((0.5f, true, true), (fade.Length, fade.Loops, fade.HasEvents));
    }

    [Fact]
    public void A_record_needs_no_world()
    {
        // The file is only written, not opened as a Bundle: the reader works from the path alone,
        // and the record is named after the file's stem.
        var file = _package.Write("r.bundle", ("soup.asset", """{ "type": "Recipe", "Title": "Soup", "Steps": [3, 1] }"""));

        using var reader = new BundleReader(file);
        var soup = reader.ReadData<Recipe>("soup");

        Assert.Equal(("soup", "Soup"), (soup.Name, soup.Title));
        Assert.Equal([3, 1], soup.Steps);
    }
}
