/*
 * Checks that the first GlobalObjectCreator becomes Instance, that a second is gone after a frame,
 * and that none takes over once the first is destroyed.
 */
namespace Game.Tests;

public sealed class GlobalObjectCreatorTests : TestGame
{
    // One test, since a process has one of them.
    [Fact]
    public void The_first_one_makes_the_shared_objects_and_has_no_successor()
    {
        var first = Make();
        var second = Make();
        Frame();
        Assert.Same(first, GlobalObjectCreator.Instance);
        Assert.False(second.Exists());

        first._globalPrefab = [null, new Node("Shared")];
        first.CreateObject();
        // The node in the slot is destroyed, so the "Shared" found next must be another one, made
        // by CreateObject.
        var made = first._globalPrefab[1]!;
        made.DestroyNow();
        Assert.Equal("Shared", Scenes.Find("Shared")?.Name);

        Scenes.Find("Shared")!.DestroyNow();
        first.Node.DestroyNow();
        Make();
        Frame();
        Assert.Null(GlobalObjectCreator.Instance);
    }

    private static GlobalObjectCreator Make() => new Node("Creator").Add<GlobalObjectCreator>();
}
