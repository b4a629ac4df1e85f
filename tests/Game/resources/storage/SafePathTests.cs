/*
 * Checks which names SafePath.TryResolve accepts below a temporary root. Names with empty parts,
 * dot parts, a backslash, a colon or control characters are refused, and so is a way through a
 * symbolic link.
 */
namespace Game.Tests;

public sealed class SafePathTests : IDisposable
{
    private readonly string _root = Directory.CreateTempSubdirectory("paths").FullName;

    public void Dispose() => Directory.Delete(_root, recursive: true);

    [Theory]
    [InlineData("Rec/one.rec", true)]
    [InlineData("..a/b..", true)]
    [InlineData("", false)]
    [InlineData("/", false)]
    [InlineData("/etc/passwd", false)]
    [InlineData("Rec//one.rec", false)]
    [InlineData("Rec/", false)]
    [InlineData("./one.rec", false)]
    [InlineData("Rec/../../one.rec", false)]
    [InlineData("..", false)]
    [InlineData(@"..\one.rec", false)]
    [InlineData("C:one.rec", false)]
    [InlineData("one\0.rec", false)]
    [InlineData("one\n.rec", false)]
    public void Only_plain_names_below_the_root_become_paths(string name, bool isSafe)
    {
        Assert.Equal(isSafe, SafePath.TryResolve(_root, name, out var full));
        // A refused name must also leave the out value empty; an accepted one is joined with a
        // forward slash.
        Assert.Equal(isSafe ? $"{_root}/{name}" : "", full);
    }

    [Fact]
    public void A_link_below_the_root_leads_nowhere()
    {
        // Each part of "link/one.rec" is a plain name, so the refusal comes from the link itself.
        Directory.CreateSymbolicLink(Path.Combine(_root, "link"), Path.GetTempPath());

        Assert.False(SafePath.TryResolve(_root, "link/one.rec", out _));
    }
}
