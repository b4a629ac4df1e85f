/*
 * Checks how UITimer shows time as a text or on a slider, and when it stops. The helper Timer
 * builds one whose label is found by its path, and Shown reads that label. StartCount takes the
 * starting time and the total, and frames of about 0.033 seconds then move the count.
 */
namespace Game.Tests;

public class UITimerTests : WidgetTest
{
    private UITimer Timer(UITimer.MaxTimeType largest = UITimer.MaxTimeType.SECOND)
    {
        var timer = Element(Root, 0, 0, 100, 20).Add<UITimer>();
        timer.maxTimeType = largest;
        new Node("Time", timer.Node).Add<Label>();
        timer._path = "Time";
        return timer;
    }

    private static string Shown(UITimer timer) => timer.Node.Find("Time")!.Get<Label>()!.Text;

    [Fact]
    public void Counting_down_shows_seconds_that_have_begun()
    {
        var timer = Timer();
        timer._isCountdown = true;
        var (shown, ends) = (new List<string>(), 0);
        timer.FinishHandler = () => ends++;

        timer.StartCount(3, 3);
        // 100 frames are 3.3 seconds, enough for a count of 3 to run out. Only changes of the text
        // are noted.
        for (var i = 0; i < 100; i++)
        {
            if (shown.Count == 0 || shown[^1] != Shown(timer))
                shown.Add(Shown(timer));

            Frame();
        }

        // A second counts as begun, so exactly 3 reads 4; 0 appears at the end, and the handler is
        // called once.
        Assert.Equal(["4", "3", "2", "1", "0"], shown);
        Assert.Equal((1, false), (ends, timer.IsStart));
    }

    /// <summary>
    /// Units above the largest are dropped: 75 seconds read 15, and 3725, which is 1 hour, 2
    /// minutes and 5 seconds, reads 02:05 in minutes. Seconds alone get no leading zero.
    /// </summary>
    [Theory]
    [InlineData(UITimer.MaxTimeType.SECOND, 75, "15")]
    [InlineData(UITimer.MaxTimeType.SECOND, 5, "5")]
    [InlineData(UITimer.MaxTimeType.MINUTE, 3725, "02:05")]
    [InlineData(UITimer.MaxTimeType.HOUR, 3725, "01:02:05")]
    public void A_time_has_the_form_of_its_largest_unit(UITimer.MaxTimeType largest, float time, string expected)
    {
        var timer = Timer(largest);
        timer.SetTime(time);
        Assert.Equal(expected, Shown(timer));
    }

    [Fact]
    public void A_slider_shows_the_share_of_the_total()
    {
        var slider = Element(Root, 0, 0, 100, 20).Add<Slider>();
        var timer = slider.Node.Add<UITimer>();
        (timer.countDown, timer.isUseMinuteSecond, timer.intervalTime) = (UITimer.CountDown.SLIDER, false, 0);

        timer.StartCount(0, 3.3f);
        Frame(50);
        // 50 frames are 1.65 seconds, half of 3.3.
        Assert.Equal(0.5f, slider.Value, 0.001f);

        timer.PauseCount();
        Frame(10);
        Assert.Equal(0.5f, slider.Value, 0.001f);
        timer.ResumeCount();
        Frame(60);
        // 110 counted frames are 3.63 seconds, past the total, so the slider stops at 1 and the
        // timer with it.
        Assert.Equal((1, false), (slider.Value, timer.IsStart));

        timer.SetSliderValue(-2);
        Assert.Equal(0, slider.Value);
        timer.StartCount(1, 0); // without a total it counts on and shows nothing
        Frame(10);
        Assert.Equal((0, true), (slider.Value, timer.IsStart));
    }
}
