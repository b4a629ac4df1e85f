/*
 * Checks by reference, not by content, that Intern hands back the first instance it was given for
 * a text, and that Clear forgets just the removable ones.
 */
namespace Game.Tests;

public class UniqueStringTests
{
    // Made at run time: the runtime interns literals.
    private static string Text(int number) => $"effect/{number}";

    [Fact]
    public void Removable_texts_last_until_the_scene_changes_and_others_for_good()
    {
        var removable = Text(1);
        var lasting = UniqueString.Intern(Text(2), removable: false);
        Assert.Same(removable, UniqueString.Intern(removable, removable: true));
        Assert.Same(removable, UniqueString.Intern(Text(1), removable: true));

        UniqueString.Clear();

        var later = Text(1);
        Assert.Same(later, UniqueString.Intern(later, removable: true));
        // Asking with removable: true doesn't turn a lasting text into a removable one.
        Assert.Same(lasting, UniqueString.Intern(Text(2), removable: true));
    }
}
