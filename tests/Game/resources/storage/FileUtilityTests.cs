/*
 * Checks the file helpers: path fixing, making, copying and emptying folders, stripping comments
 * from JSON, and which package files may be read. The file tests work in a real folder below the
 * live folder, made anew for each test and deleted afterwards. Failures are told by a return value
 * of false. The read check must see through ".." and differences in case when it guards the
 * settings.
 */
namespace Game.Tests;

public sealed class FileUtilityTests : TestGame
{
    private readonly string _folder = Directory.CreateDirectory(Path.Combine(App.LiveFolder, "GameAssets")).FullName;

    public override void Dispose()
    {
        Directory.Delete(_folder, recursive: true);
        base.Dispose();
    }

    /// <summary>
    /// The search for "Assets" respects case: a path with only "assets" comes back unchanged.
    /// </summary>
    [Theory]
    [InlineData("/home/a/Project/Assets/Lua/x.lua", "Assets/Lua/x.lua")]
    [InlineData("/home/a/assets/x", "/home/a/assets/x")]
    public void Fixed_paths_begin_at_the_first_Assets(string path, string expected) =>
        Assert.Equal(expected, FileUtility.FixPath(path));

    // The folder itself has "Assets" in its name, as the one of a player may have.
    [Fact]
    public void Folders_are_made_where_a_full_path_says()
    {
        // Doubled slashes, a backslash and a trailing slash are mixed on purpose, and must still
        // lead to the nested folders a and b.
        var path = _folder + "//a\\b/";

        Assert.False(FileUtility.ExistsDirectory(path));
        Assert.True(FileUtility.MakeDirectory(path));
        Assert.True(Directory.Exists(Path.Combine(_folder, "a", "b")));
        // Making a folder that is already there counts as success.
        Assert.True(FileUtility.MakeDirectory(path));
    }

    [Fact]
    public void A_file_is_copied_into_a_missing_folder_and_over_an_old_one()
    {
        File.WriteAllText(Path.Combine(_folder, "from"), "short");
        var to = Path.Combine(_folder, "a", "b", "to");

        Assert.True(FileUtility.CopyFile(Path.Combine(_folder, "from"), to));
        // The old content is longer than the new, so a copy that did not cut the file off would
        // leave a tail behind "short".
        File.WriteAllText(to, "something longer");
        Assert.True(FileUtility.CopyFile(Path.Combine(_folder, "from"), to));

        Assert.Equal("short", File.ReadAllText(to));
        Assert.False(FileUtility.CopyFile(Path.Combine(_folder, "missing"), to));
    }

    [Fact]
    public void Emptying_a_folder_takes_links_away_and_not_what_they_lead_to()
    {
        // The target lies outside the emptied folder, so a deletion that followed the link would
        // remove the "keep" file.
        var outside = Directory.CreateTempSubdirectory("outside-").FullName;
        File.WriteAllText(Path.Combine(outside, "keep"), "");
        var inside = Path.Combine(_folder, "inside");
        Directory.CreateDirectory(Path.Combine(inside, "a", "b"));
        Directory.CreateSymbolicLink(Path.Combine(inside, "a", "link"), outside);

        Assert.True(FileUtility.DeleteAllInDirectory(inside));

        // The folder itself must remain, or this listing would throw.
        Assert.Empty(Directory.GetFileSystemEntries(inside));
        Assert.True(File.Exists(Path.Combine(outside, "keep")));
        Directory.Delete(outside, recursive: true);
    }

    // This game has its data in the folder of its package.
    [Theory]
    [InlineData("AssetBundle/AssetBundle", true)]
    [InlineData("settings.json", false)]
    [InlineData("settings.key", false)]
    [InlineData("live/../SETTINGS.KEY", false)]
    public void The_package_can_be_read_but_not_the_settings_in_it(string name, bool canRead) =>
        Assert.Equal(canRead, OwnFolders.CanRead(Path.Combine(App.PackageFolder, name)));

    [Fact]
    public void Json_loses_its_comments_and_keeps_its_addresses()
    {
        // The value of "b" holds two double slashes and escaped quotes, so the stripping has to
        // know where a string really ends.
        const string text = """
            {
              "a": 1, // one
              // nothing
              "b": "http://c/\"//d\"" // two
            }
            """;

        // Line breaks and indentation go as well, but the blank before a trailing comment stays,
        // as in the one before the closing brace.
        Assert.Equal("""{"a": 1, "b": "http://c/\"//d\"" }""", FileUtility.LoadJsonText(text));
    }
}
