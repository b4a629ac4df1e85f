/*
 * Runs the frame rate display until its statistics are full, then checks the text in both labels.
 */
using System.Globalization;

namespace Game.Tests;

public sealed class DisplayGameFpsTests : WidgetTest
{
    [Fact]
    public void The_labels_that_are_there_show_the_rate()
    {
        var display = Root.Add<DisplayGameFps>();
        var (rate, low) = (Element(Root, 0, 0, 200, 30).Add<Label>(), Element(Root, 0, 30, 200, 30).Add<Label>());
        (display.m_FpsDisplayText, display.m_LowFpsRate) = (rate, low);

        Frame(30 * 45); // longer than the statistics look back

        // Parsed without the prefix and with the invariant culture, so the decimal point is read
        // alike on every machine.
        Assert.InRange(float.Parse(rate.Text["FPS: ".Length..], CultureInfo.InvariantCulture), 29, 31);
        Assert.Equal("0.0%", low.Text);
    }
}
