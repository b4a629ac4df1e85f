/*
 * Checks the content builder from outside: a test writes source files, builds, and looks at the
 * package folder, at the bundles in it or at the faults that Build returns. An empty list of
 * faults means success, so many tests assert that before they read the package. Some also start a
 * world on the finished package, which shows that the game's own loaders accept it. xunit makes a
 * new object of the class for every test, so each has its own TestSources, and Dispose clears up
 * after it.
 */
using System.Text;
using Meridel;
using SkiaSharp;

namespace Content.Tests;

public sealed class BuildTests : IDisposable
{
    private const string Skins =
        "!SkinId\tIcon\tPrefabName\tSkinType\tNameId\r\nint\tstring\tstring\tint\tint\r\nnotes\r\n1\ta\t-1\t0\t-1\r\n";

    private readonly TestSources _sources = new();

    public void Dispose() => _sources.Dispose();

    [Fact]
    public void Every_asset_becomes_a_bundle_of_its_own()
    {
        _sources.Write("AllPrefabs/Lamp.json", "{}");
        _sources.Write("audio/hit.txt", "Hit");

        Assert.Empty(_sources.Build());

        // The list is compared whole, so a file too many fails as well. In ordinal order
        // "AssetBundle/AssetBundle" is first because capitals come before small letters.
        Assert.Equal(
            [
                "AssetBundle/AssetBundle", "AssetBundle/allprefabs/lamp.bundle", "AssetBundle/audio/hit.bundle",
                "extract.assets", "start.bundle", "update.assets", "version.assets",
            ],
            _sources.Files().Keys.Order(StringComparer.Ordinal));
        using var lamp = new BundleReader(Path.Combine(_sources.Package, "AssetBundle/allprefabs/lamp.bundle"));
        Assert.Equal(["allprefabs/lamp.json"], lamp.AssetNames);
    }

    [Fact]
    public void Packs_are_named_by_the_hash_of_a_word_and_enciphered_where_the_game_expects_it()
    {
        _sources.Write("lua/game/room/lgroom.lua", "-- x");
        _sources.Write("exceldata/skin.txt", Skins);
        _sources.Write("others/bullet/arrow.json", """{ "type": "StateGraph" }""");

        // The cipher here just adds a "!", so the end of a text tells whether it went through:
        // script and table did, the bullet's graph did not.
        Assert.Empty(_sources.Build(cipher: (_, content) => [.. content, (byte)'!']));

        // MD5 of "lua", "excel" and "bullet"
        Assert.Equal(("assets/restemp/lua/game/room/lgroom.lua.bytes", "-- x!"), Read("f8dbbbdb3b80b4f170a8272978f579eb"));
        Assert.Equal(("assets/restemp/exceldata/skin.bytes", Skins + "!"), Read("bf57c906fa7d2bb66d07372e41585d96"));
        Assert.Equal(("assets/others/bullet/arrow.asset", """{ "type": "StateGraph" }"""), Read("a0cdbd2af8f1ddbb2748a2eaddce55da"));

        (string, string) Read(string pack)
        {
            using var reader = new BundleReader(Path.Combine(_sources.Package, "AssetBundle", pack));
            var name = Assert.Single(reader.AssetNames);
            return (name, System.Text.Encoding.UTF8.GetString(reader.Read(name)));
        }
    }

    [Fact]
    public void The_same_sources_give_the_same_bytes()
    {
        _sources.Write("b.json", """{ "children": [ { "from": "/a" } ] }""");
        _sources.Write("a.json", "{}");

        _sources.Build("one");
        _sources.Build("two");

        Assert.Equal(_sources.Files("one"), _sources.Files("two"));
    }

    [Fact]
    public void Only_what_changed_is_written_again()
    {
        _sources.Write("a.txt", "A");
        _sources.Write("b.txt", "B");
        _sources.Write("c.txt", "C");
        _sources.Build();
        var before = _sources.Files();
        var (a, b) = (Path.Combine(_sources.Package, "AssetBundle/a.bundle"), Path.Combine(_sources.Package, "AssetBundle/b.bundle"));
        // An old time serves as a mark: a bundle that is written again loses it, however fast the
        // builds follow each other.
        var longAgo = new DateTime(2020, 1, 1);
        File.SetLastWriteTimeUtc(a, longAgo);
        File.SetLastWriteTimeUtc(b, longAgo);

        // One source stays, one changes and one goes; their bundles must be kept, written anew and
        // deleted, in that order.
        _sources.Write("b.txt", "B2");
        File.Delete(Path.Combine(_sources.Content, "c.txt"));
        _sources.Build();

        Assert.Equal(longAgo, File.GetLastWriteTimeUtc(a));
        Assert.NotEqual(longAgo, File.GetLastWriteTimeUtc(b));
        Assert.DoesNotContain("AssetBundle/c.bundle", _sources.Files().Keys);

        // A file that got lost comes back, though no source changed.
        _sources.Write("b.txt", "B");
        // With b and c as they were, the sources equal those of the first build. Then just the
        // bundle of a is missing, which the last build must see from the package and not from the
        // sources.
        _sources.Write("c.txt", "C");
        _sources.Build();
        File.Delete(a);
        _sources.Build();
        Assert.Equal(before, _sources.Files());
    }

    [Fact]
    public void Files_of_other_people_survive_a_build()
    {
        var elsewhere = Directory.CreateDirectory(Path.Combine(_sources.Package, "../elsewhere")).FullName;
        string[] foreign = [Path.Combine(_sources.Package, "docs/letter.txt"), Path.Combine(elsewhere, "letter.txt")];
        Directory.CreateDirectory(Path.Combine(_sources.Package, "docs"));
        Directory.CreateDirectory(Path.Combine(_sources.Package, "AssetBundle"));
        // A build deletes bundles that have lost their source; if it went through this link, the
        // letter behind it could go with them.
        Directory.CreateSymbolicLink(Path.Combine(_sources.Package, "AssetBundle/linked"), elsewhere);
        Array.ForEach(foreign, file => File.WriteAllText(file, "Dear"));

        Assert.Empty(_sources.Build());

        Assert.All(foreign, file => Assert.True(File.Exists(file), file));
        // To survive is not enough: what the builder did not make must stay out of this list, too.
        Assert.DoesNotContain("letter", File.ReadAllText(Path.Combine(_sources.Package, "update.assets")));
    }

    [Fact]
    public void A_link_in_place_of_the_folder_of_bundles_is_refused()
    {
        Directory.CreateDirectory(_sources.Package);
        // The link leads to the sources themselves, so a build that cleared the folder through it
        // would delete them; project.json stands for them below.
        Directory.CreateSymbolicLink(Path.Combine(_sources.Package, "AssetBundle"), _sources.Content);

        Assert.Contains("is a link", Assert.Single(_sources.Build()));
        Assert.True(File.Exists(Path.Combine(_sources.Content, "project.json")));
    }

    [Fact]
    public void The_settings_give_the_package_its_version()
    {
        _sources.Write("settings.json", """{ "Version": "1.2", "PatchList": {}, "PatchListKey": "key" }""");
        Assert.StartsWith("content/settings.json: needs a \"Version\"", Assert.Single(_sources.Build()));

        _sources.Write("settings.json", """{ "Version": "1.2.3", "PatchList": {}, "PatchListKey": "key" }""");
        Assert.Empty(_sources.Build());
        Assert.Equal("App:1.2.3", File.ReadLines(Path.Combine(_sources.Package, "version.assets")).First());
    }

    /// <summary>
    /// The first row has a second scene that also uses bar, the next one a scene that does not, the
    /// last a panel that does but is exempt.
    /// </summary>
    [Theory]
    [InlineData("scenes/city.json", """{ "nodes": [ { "from": "/bar" } ] }""", true)]
    [InlineData("scenes/city.json", """{ "nodes": [] }""", false)]
    [InlineData("allprefabs/ui/pvploadingpanel.json", """{ "from": "/bar" }""", false)] // which stays open
    public void The_loading_screen_should_share_only_what_stays_open(string other, string text, bool isWarned)
    {
        _sources.Write("bar.json", "{}");
        _sources.Write("scenes/loading_scene.json", """{ "nodes": [ { "from": "/bar" } ] }""");
        _sources.Write(other, text);
        var builder = new Meridel.Content.Builder(_sources.Content, _sources.Package, (_, content) => content);

        Assert.Empty(builder.Build());

        Assert.Equal(isWarned, builder.Warnings.Any(line => line.Contains("shares bar.bundle")));
    }

    [Fact]
    public void The_manifest_tells_hashes_and_all_that_a_bundle_needs()
    {
        // The city needs the handle only by way of the door, and the door by two ways. The answer
        // has to hold all three, with the door once.
        _sources.Write("city.json", """{ "children": [ { "from": "/house" }, { "from": "/door" } ] }""");
        _sources.Write("house.json", """{ "children": [ { "from": "/door" } ] }""");
        _sources.Write("door.json", """{ "children": [ { "from": "/handle" } ] }""");
        _sources.Write("handle.json", "{}");
        Assert.Empty(_sources.Build());

        using var world = StartWorld();
        var manifest = (BundleManifest)Bundle.Open(Path.Combine(_sources.Package, "AssetBundle/AssetBundle"))!
            .Load("assetbundlemanifest", typeof(BundleManifest))!;

        Assert.Equal(["house.bundle", "door.bundle", "handle.bundle"], manifest.DependenciesOf("city.bundle"));
        Assert.Empty(manifest.DependenciesOf("handle.bundle"));
        // The hash is in the bundle's own file and in the manifest, and both must agree.
        Assert.True(Bundle.TryReadHash(Path.Combine(_sources.Package, "AssetBundle/door.bundle"), out var hash, out _));
        Assert.Equal(hash, manifest.HashOf("door.bundle"));
        Assert.Null(manifest.HashOf("window.bundle"));
    }

    [Fact]
    public void The_start_bundle_holds_all_that_the_first_scene_needs()
    {
        // The empty names keep places 1 and 2, so Player is layer 3, counted from 0.
        _sources.Write("project.json", """{ "Layers": ["Default", "", "", "Player"], "Scenes": ["First"] }""");
        _sources.Write("scenes/first.json", """{ "nodes": [ { "name": "Lamp", "from": "/lamp", "layer": "Player" } ] }""");
        _sources.Write("lamp.json", """{ "children": [ { "name": "Bulb" } ] }""");
        Assert.Empty(_sources.Build());

        using var world = StartWorld();

        Assert.Equal("First", Scenes.ActiveName);
        Assert.Equal(3, Scenes.Find("Lamp")!.Layer);
        // Bulb is written in lamp.json and not in the scene, so finding it shows that what the
        // scene refers to was loaded with it.
        Assert.NotNull(Scenes.Find("Lamp/Bulb"));
    }

    [Fact]
    public void Built_in_shaders_are_in_the_start_bundle_and_all_others_in_their_pack()
    {
        _sources.Copy("shaders/toon_basic.glsl");
        _sources.Copy("shaders/ground.glsl");
        // Lists the shader by its bare name, without folder and extension; ground is not in it and
        // so goes to the pack.
        _sources.Write("shaders/builtinshaderlist.json", """
            { "components": [{ "type": "ShaderList", "m_shaderNames": ["toon_basic"] }] }
            """);
        Assert.Empty(_sources.Build());

        Assert.Equal(["project.json", "shaders/toon_basic.glsl"], NamesIn("start.bundle"));
        Assert.Equal(["shaders/ground.glsl"], NamesIn("AssetBundle/e91940494d3f9096e62080b98d1f5f19")); // MD5 of "CustomShader"

        IReadOnlyList<string> NamesIn(string bundle)
        {
            using var reader = new BundleReader(Path.Combine(_sources.Package, bundle));
            return [.. reader.AssetNames];
        }
    }

    [Fact]
    public void The_intro_movie_lies_in_the_package_as_it_is()
    {
        _sources.Copy("startmovie/movie.mp4");
        Assert.Empty(_sources.Build());

        var files = _sources.Files();
        // Files gives contents as hex digits, so the movie is turned into them for comparing. Its
        // name gets capitals on the way.
        Assert.Equal(Convert.ToHexString(File.ReadAllBytes(Path.Combine(_sources.Content, "startmovie/movie.mp4"))), files["StartMovie/Movie.mp4"]);
        Assert.DoesNotContain(files.Keys, path => path.StartsWith("AssetBundle/startmovie"));
    }

    [Fact]
    public void A_folder_of_panels_has_a_list_of_its_templates()
    {
        // Two templates that count, one in a folder with capitals and one a level down. Then a
        // state graph, which is no template, and a frame that lies in ui itself and gets no list.
        _sources.Write("allprefabs/ui/Town/Shop.json", "{}");
        _sources.Write("allprefabs/ui/town/parts/price.json", "{}");
        _sources.Write("allprefabs/ui/town/opening.json", """{ "type": "StateGraph" }""");
        _sources.Write("allprefabs/ui/frame.json", "{}");
        Assert.Empty(_sources.Build());

        var lists = Directory.GetFiles(_sources.Package, "filelist.assets", SearchOption.AllDirectories);
        // A folder's list takes in the folders below it. The one of parts comes first, since "/"
        // (47) sorts before ":" (58).
        Assert.Equal(
            ["allprefabs/ui/town/parts: town/parts/price", "allprefabs/ui/town: town/parts/price, town/shop"],
            lists.Select(list => $"{FolderOf(list)}: {string.Join(", ", File.ReadAllText(list).TrimEnd().Split("\r\n"))}")
                .Order(StringComparer.Ordinal));

        string FolderOf(string list) =>
            Path.GetRelativePath(Path.Combine(_sources.Package, "AssetBundle"), Path.GetDirectoryName(list)!).Replace('\\', '/');
    }

    [Fact]
    public void What_nobody_has_translated_is_said_in_English()
    {
        const string Header = "!IDTxt\tTxt\r\nint\tstring\r\nnotes\r\n";
        _sources.Write("language/game/text_en.txt", Header + "1\tBread\r\n2\tCheese\r\n3\tPie\r\n");
        // French has just row 2 and Spanish no file at all, yet both get a full table: rows 1 and
        // 3, or all three, come from English.
        _sources.Write("language/game/text_fr.txt", Header + "2\tFromage");
        Assert.Empty(_sources.Build());

        Assert.Equal("Bread Fromage Pie", TextsOf("text_fr"));
        Assert.Equal("Bread Cheese Pie", TextsOf("text_sp"));

        string TextsOf(string language)
        {
            using var bundle = new BundleReader(Path.Combine(_sources.Package, $"AssetBundle/language/game/{language}.bundle"));
            var table = new DataTableManager().CreateTableByData("text", typeof(SLanguageData), bundle.Read(language))!;
            return string.Join(' ', Enumerable.Range(1, 3).Select(id => ((SLanguageData)table.GetRowData(id)!).Txt));
        }
    }

    [Fact]
    public void Cards_may_be_dropped_where_no_obstacle_stands()
    {
        _sources.Write("project.json", """{ "Layers": ["Default", "Obstacle"] }""");
        // The extents reach from -1 to 1 along x and from -0.5 to 0.5 along z, which at a grid
        // size of 1 gives 3 columns and 2 rows of corners. The 3 is the extent along y and adds no
        // cells.
        _sources.Write("stages/yard.json", """
            { "components": [{ "type": "StageGroupBuilder", "PlayCardBounds": { "Extents": [1, 3, 0.5] }, "AreaGridSize": 1 }],
              "children": [{ "components": [{ "type": "StageBuilder" }] }] }
            """);
        _sources.Write("box.json", """{ "layer": "Obstacle", "components": [{ "type": "BoxVolume", "Size": [1, 1, 0.5] }] }""");
        // Four boxes stand on four different corners. The active one in the obstacle layer blocks,
        // the inactive one and the one in another layer do not; the one below WalkArea blocks
        // though its parent is inactive.
        _sources.Write("scenes/yard.json", """
            { "nodes": [
                { "from": "/box", "position": [0, 0, -0.5] },
                { "from": "/box", "position": [0, 0, 0.5], "active": false },
                { "from": "/box", "position": [1, 0, 0.5], "layer": "Default" },
                { "name": "MaskLayer", "children": [
                    { "name": "WalkArea", "active": false, "children": [{ "from": "/box", "position": [-1, 0, 0.5] }] } ] } ] }
            """);
        Assert.Empty(_sources.Build());

        const string StageAreas = "AssetBundle/c6c95aee50a63a2c325f998bb1fd82db"; // MD5 of "stagearea"
        using var pack = new BundleReader(Path.Combine(_sources.Package, StageAreas));
        var area = pack.ReadData<StageAreaConfigData>("yard").stageAreaConfig;

        // The cells' corners have x -1, 0, 1 and z -0.5, 0.5.
        Assert.Equal((2, 3), (area.AreaGridMaxRow, area.AreaGridMaxCol));
        // Row 0 is z -0.5, and a corner has index row * 3 + column. The first box at x 0 gives
        // index 1, the one of WalkArea at x -1 and z 0.5 gives index 3: these are false.
        Assert.Equal([true, false, true, false, true, true], area.AreaGrid!);
    }

    [Fact]
    public void A_stage_has_its_players_and_units_where_their_nodes_are()
    {
        _sources.Write("allprefabs/army/guard.json", "{}");
        _sources.Write("stages/yard.json", """
            { "components": [{ "type": "StageGroupBuilder" }],
              "children": [
                { "components": [{ "type": "StageBuilder", "ExportFileName": "yard_duel", "FrontLineMoveSpeed": 6 }],
                  "children": [
                    { "position": [0, 0, 20], "angles": [0, 180, 0],
                      "components": [{ "type": "StagePlayerBuilder", "PlayerCamp": "Camp2" }, { "type": "StagePlayerPositionBuilder" }],
                      "children": [{ "name": "guard 2", "position": [5, 0, 4], "components": [{ "type": "StageUnitBuilder", "Level": 3 }] }] } ] } ] }
            """);
        Assert.Empty(_sources.Build());

        using var pack = new BundleReader(Path.Combine(_sources.Package, "AssetBundle/9a8c2b9d518bc163e99611fbacea63b2")); // MD5 of "stage"
        var stage = pack.ReadData<StageConfigData>("yard_duel").Config;

        var player = Assert.Single(stage.PlayerConfig);
        var unit = Assert.Single(player.UnitConfigList);
        Assert.Equal((6, CampType.Camp2, new(0, 0, 20)), (stage.FrontLineMoveSpeed, player.PlayerCamp, player.GetPlayerPosition()));
        // The unit is turned and moved with its player: (5, 0, 4) turned by 180 degrees about y is
        // (-5, 0, -4), and 20 along z makes it (-5, 0, 16). The node's name "guard 2" loses its
        // number to become the prefab's.
        Assert.Equal(("guard", 3, new(-5, 0, 16)), (unit.PrefabName, unit.Level, unit.Position));
        Assert.Equal(-1, Vector3.Transform(Vector3.UnitZ, unit.Rotation).Z, 1e-5f);
        Assert.Equal([1, 2, 2, 2, 2, 1], stage.RelationConfig.RelationList.Take(6).Select(relation => relation.Value));
    }

    /// <summary>
    /// Places in JSON count from 0: children/1/components/0 is the first component of the second
    /// child. Text that cannot be parsed has no such path and is told by line.
    /// </summary>
    [Theory]
    [InlineData("a.json", """{ "children": [ {}, { "components": [ { "type": "Camera", "Fild": 1 } ] } ] }""",
        "content/a.json: children/1/components/0: unknown key \"Fild\" in Camera")]
    [InlineData("a.json", """{ "components": [ { "type": "Picture", "Sprite": "/ui/Panel" } ] }""",
        "content/a.json: components/0/Sprite: there is no Sprite \"/ui/Panel\"")]
    [InlineData("a.json", "{\n  \"name\" 1 }", "content/a.json: line 2: ")]
    [InlineData("a.json", "\uFEFF{}", "content/a.json: line 1: begins with a byte-order mark")]
    [InlineData("settings.json", """{ "Version": "1.0.0" }""", "content/settings.json: needs a \"PatchList\"")]
    [InlineData("scenes/a.json", """{ "nodes": [ { "layer": "Sky" } ] }""", "content/scenes/a.json: nodes/0/layer: \"Sky\" is no layer")]
    [InlineData("stages/a.json", """{ "components": [] }""", "content/stages/a.json: needs a StageGroupBuilder")]
    [InlineData("stages/a.json",
        """
        { "components": [{ "type": "StageGroupBuilder" }],
          "children": [
            { "components": [{ "type": "StageBuilder" }] },
            { "components": [{ "type": "StageBuilder", "FrontLineMoveSpeed": 1 }] } ] }
        """, "content/stages/a.json: has two stages \"Untitled\"")]
    [InlineData("a.txt", "", "content/a.txt: is empty")]
    [InlineData("a,b.txt", "x", "content/a,b.txt: has a \",\"")]
    [InlineData("Other.txt", "x", "differs only in letter case from")]
    [InlineData("other.png", "x", "differs only in its extension from")]
    [InlineData("a.png", "no picture", "content/a.png: no picture")]
    [InlineData("startmovie/movie.mp4", "no movie", "content/startmovie/movie.mp4: cannot be played: ")]
    [InlineData("project.json", """{ "Scenes": ["Nowhere"] }""", "content/project.json: there is no scene \"Nowhere\"")]
    public void A_fault_is_told_with_file_and_place_and_nothing_is_written(string path, string text, string fault)
    {
        // Other.txt and other.png clash with this file; for the remaining rows it is a sound
        // neighbour, and still nothing is written.
        _sources.Write("other.txt", "x");
        _sources.Write(path, text);

        Assert.Contains(_sources.Build(), line => line.Contains(fault));
        Assert.False(Directory.Exists(_sources.Package));
    }

    // French and Spanish begin with the English table.
    [Theory]
    [InlineData("allprefabs/ui/panel.json", "{\n  \"name\": \"é\" }", "line 2")]
    [InlineData("others/bullet/arrow.json", "{ \"type\": \"BulletLib\",\n  \"é\": 1 }", "line 2")]
    [InlineData("scenes/meadow.json", "{ // é\n  \"nodes\": [] }", "line 1")]
    [InlineData("project.json", "{\n  \"Layers\": [\"é\"] }", "line 2")]
    [InlineData("lua/game/room.lua", "print(\n'é')", "line 2")]
    [InlineData("language/game/text_en.txt", "!IDTxt\tTxt\r\nint\tstring\r\nnotes\r\n1\tTea\r\n2\té\r\n", "text, line 5")]
    [InlineData("language/game/text_fr.txt", "!IDTxt\tTxt\r\nint\tstring\r\nnotes\r\n2\té\r\n", "text, line 4")]
    public void A_text_in_another_encoding_is_told_with_its_line_and_so_are_other_faults(string path, string text, string place)
    {
        _sources.Copy("font/game/font_latin_text.ttf");
        _sources.Write("project.json", """{ "Fonts": ["/font/game/font_latin_text"] }""");
        _sources.Write("language/game/text_en.txt", "!IDTxt\tTxt\r\nint\tstring\r\nnotes\r\n1\tTea\r\n2\tCoffee\r\n");
        _sources.Write("z.txt", "");

        // In Latin-1 é is the single byte E9, which in UTF-8 opens a sequence of three; the ASCII
        // character after it breaks that.
        _sources.Write(path, Encoding.Latin1.GetBytes(text));

        // The whole list is compared: the English text goes into the other languages' tables as
        // well, but its fault may be told just once.
        Assert.Equal([$"content/{path}: {place}: is not UTF-8", "content/z.txt: is empty"], _sources.Build());
    }

    [Fact]
    public void A_picture_too_wide_for_graphics_cards_is_refused()
    {
        // One pixel over the limit; a height of 1 leaves the width as the sole fault.
        using var picture = new SKBitmap(8193, 1);
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        _sources.Write("wide.png", png.ToArray());

        Assert.Equal("content/wide.png: is 8193 pixels wide, more than 8192", Assert.Single(_sources.Build()));
    }

    /// <summary>
    /// Needs a finished build, since the world reads the package, and the caller disposes of what
    /// it gets. The data folder lies beside the package.
    /// </summary>
    private World StartWorld() =>
        new(new WorldOptions(new HeadlessFront(), [], _sources.Package, Path.Combine(_sources.Package, "../data")));

    [Theory]
    [InlineData("lua/game/start.lua", "local x =\nreturn )", "lua/game/start.lua:2:")]
    [InlineData("lua/game/panel/init.lua", "-- a", "is the module \"game.panel\", just as content/lua/game/panel.lua")]
    [InlineData("exceldata/skin.txt", Skins + "1\ta\tb\t0\t-1\r\n", "skin, line 5: the key 1 is no int or comes twice")]
    public void Scripts_and_tables_that_the_game_would_drop_are_refused(string path, string text, string fault)
    {
        // Both panel.lua and panel/init.lua would be the module game.panel, so the second row
        // clashes with this file; in the others it does no harm.
        _sources.Write("lua/game/panel.lua", "-- b");
        _sources.Write(path, text);

        Assert.Contains(fault, Assert.Single(_sources.Build()));
    }
}
