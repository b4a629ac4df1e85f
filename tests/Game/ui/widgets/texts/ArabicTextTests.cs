/*
 * Follows one label through the component that joins its Arabic: the joined text stands in for the
 * given one within two frames, and the given one returns in the frame after joining is switched
 * off.
 */
namespace Game.Tests;

public sealed class ArabicTextTests : WidgetTest
{
    private const string Typed = "\u0628\u0627", Joined = "\uFE8E\uFE91";

    [Theory]
    [InlineData(Typed)]
    [InlineData(Joined)] // not turned round a second time
    public void A_label_shows_Arabic_joined_until_that_is_switched_off(string text)
    {
        var label = Element(Root, 0, 0, 100, 30).Add<Label>();
        label.Node.Add<ArabicText>();

        label.Text = text;
        Frame(2);
        Assert.Equal(Joined, label.Text);

        Utility.SetTextArabicEnable(label.Node, false);
        Frame();
        Assert.Equal(text, label.Text);
    }
}
