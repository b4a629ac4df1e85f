/*
 * Checks how StagedFiles swaps a set of new files for old ones, and how Recover ends a swap that
 * was interrupted. The constructor puts an "old" file and a staged "new" one beside it for each
 * name; the tests then break off at some point and look at what Recover leaves.
 */
namespace Game.Tests;

public sealed class StagedFilesTests : TestGame
{
    private static readonly string[] Names = ["a", "folder/b", "c"];

    private readonly string _folder = Directory.CreateDirectory(Path.Combine(App.LiveFolder, "staged")).FullName;

    public StagedFilesTests()
    {
        Directory.CreateDirectory(PathOf("folder"));
        foreach (var name in Names)
        {
            File.WriteAllText(PathOf(name), "old");
            File.WriteAllText(StagedFiles.PathOf(PathOf(name)), "new");
        }
    }

    public override void Dispose()
    {
        Directory.Delete(_folder, recursive: true);
        base.Dispose();
    }

    /// <summary>
    /// With moved = 1, a folder stands where "folder/b" should go: "a" has moved, the staged files
    /// of "folder/b" and "c" remain, and Recover moves these two. With 3 nothing is in the way, and
    /// Recover must change nothing.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Cut_off_between_two_files_the_rest_follows_at_the_next_start(int moved)
    {
        // A folder in the way of a file stops it and all behind it.
        if (moved < Names.Length)
        {
            File.Delete(PathOf(Names[moved]));
            Directory.CreateDirectory(PathOf(Names[moved]));
            Assert.ThrowsAny<Exception>(() => StagedFiles.TakePlaces(_folder, Names));
            Directory.Delete(PathOf(Names[moved]));
            Assert.Equal(moved, Names.Count(n => !File.Exists(StagedFiles.PathOf(PathOf(n)))));
        }
        else
        {
            StagedFiles.TakePlaces(_folder, Names);
        }

        StagedFiles.Recover(_folder);

        Assert.Equal("new new new", Contents());
        // Three files in all means that no staged file is left over.
        Assert.Equal(3, Directory.GetFiles(_folder, "*", SearchOption.AllDirectories).Length);
    }

    [Fact]
    public void What_never_got_ready_is_deleted()
    {
        // One ".part" file shows that staging was not completed, so Recover drops the finished
        // staged files too and keeps the old set whole.
        File.WriteAllText(PathOf("folder/b.part"), "half");

        StagedFiles.Recover(_folder);

        Assert.Equal("old old old", Contents());
        Assert.Equal(3, Directory.GetFiles(_folder, "*", SearchOption.AllDirectories).Length);
    }

    private string Contents() => string.Join(' ', Names.Select(n => File.ReadAllText(PathOf(n))));

    private string PathOf(string name) => Path.Combine(_folder, name);
}
