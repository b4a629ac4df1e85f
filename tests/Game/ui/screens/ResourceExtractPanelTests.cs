/*
 * Checks the progress line of the extraction screen: the order of its two labels and its
 * percentage, with and without smoothing. Show builds the screen with both labels in place, then
 * activates it and runs a frame.
 */
namespace Game.Tests;

public sealed class ResourceExtractPanelTests : ScreenTest
{
    [Theory]
    [InlineData(Language.LanguageTypeCode.English, 0, 1)]
    [InlineData(Language.LanguageTypeCode.Arabic, 1, 0)]
    public void The_line_reads_in_the_direction_of_the_language(Language.LanguageTypeCode language, int tip, int percent)
    {
        var before = Language.LanguageType;
        Language.LanguageChange((int)language);
        var screen = Show();
        // The order is settled while the screen starts, so the language can be put back before the
        // checks.
        Language.LanguageChange(before);

        screen.SetProgressTip("tip", showProgress: true);
        screen.SetProgress(0.3f);
        Frame(30);

        Assert.True(screen.ProgressReached());
        Assert.Equal("30%", screen._progressText!.text);
        // The tip label is made first and has index 0; Arabic must swap the two.
        Assert.Equal((tip, percent), (screen._progressTip!.Node.Index, screen._progressText.Node.Index));
    }

    [Fact]
    public void Smoothing_can_be_switched_off_later()
    {
        var screen = Show();
        screen.smoothMode = false;

        screen.SetProgress(0.3f);

        // No frame has run since SetProgress, so without smoothing the value must arrive at once.
        Assert.Equal(("30%", true), (screen._progressText!.text, screen.ProgressReached()));
    }

    private ResourceExtractPanel Show()
    {
        var root = MakeRoot("Extract");
        var screen = root.Add<ResourceExtractPanel>();
        screen._progressTip = MakeLabel(root);
        screen._progressText = MakeLabel(root);
        root.Active = true;
        Frame();
        return screen;
    }
}
