/*
 * Checks in which order the update dialog shows its questions and which answers it calls.
 * Questions are asked through static methods, with or without a dialog, and the tests press
 * buttons by raising their Clicked event. _answers collects what the callbacks report, and Shown
 * reads the message of the one face that is visible.
 */
namespace Game.Tests;

public sealed class ResourceUpdateDialogBoxTests : ScreenTest
{
    private readonly List<string> _answers = [];

    [Fact]
    public void Questions_asked_before_there_is_a_dialog_come_one_after_the_other()
    {
        ResourceUpdateDialogBox.ShowDialogBoxOK("first", "OK", "title", Answer("first"));
        ResourceUpdateDialogBox.ShowUpdateTipsPanel("second", "no", "yes", Answer("no"), Answer("yes"));
        var box = MakeDialog();
        // A dialog exists by now, but "second" still waits, so this one queues behind it instead
        // of replacing "first".
        ResourceUpdateDialogBox.ShowAnnounceDialogBoxPanel("third", "OK", Answer("third"));

        Assert.Equal("first", Shown(box));
        box.m_dialogBoxGroup2OkBtn!.Clicked.Raise(box.m_dialogBoxGroup2OkBtn);
        Assert.Equal("second", Shown(box));
        // The cancel button calls the first of the two callbacks, here "no".
        box.m_updateTipsCancelBtn!.Clicked.Raise(box.m_updateTipsCancelBtn);
        Assert.Equal("third", Shown(box));
        box.m_dialogBoxOkBtn!.Clicked.Raise(box.m_dialogBoxOkBtn);

        Assert.False(box.Node.Active);
        Assert.Equal(["first", "no", "third"], _answers);
    }

    [Fact]
    public void A_new_question_takes_the_place_of_the_one_on_show()
    {
        var box = MakeDialog();
        ResourceUpdateDialogBox.ShowDialogBoxYesNo("old", "no", "yes", "title", Answer("old no"), Answer("old yes"));
        ResourceUpdateDialogBox.ShowDialogBoxOK("new", "OK", "title", Answer("new"));

        Assert.Equal("new", Shown(box));
        // The group with two buttons must give way to the one with a single button, as both belong
        // to the same face.
        Assert.False(box.m_dialogBoxGroup1!.Active);
        box.m_dialogBoxGroup2OkBtn!.Clicked.Raise(box.m_dialogBoxGroup2OkBtn);

        Assert.False(box.Node.Active);
        // The replaced question gets neither of its answers.
        Assert.Equal(["new"], _answers);
    }

    private Action Answer(string text) => () => _answers.Add(text);

    /// <summary>The message of the face on show.</summary>
    private static string Shown(ResourceUpdateDialogBox box)
    {
        (Node?, UILabel?)[] faces =
        [
            (box.m_dialogBoxPanel, box.m_dialogBoxMessage),
            (box.m_updateTipsPanel, box.m_updateTipsMsg),
            (box.m_announceDialogBoxPanel, box.m_announceMessage),
        ];
        // Single also fails when no face or more than one is visible.
        return Assert.Single(faces, face => face.Item1!.ActiveInTree).Item2!.text;
    }
}
