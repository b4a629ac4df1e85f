/*
 * Checks what the engine does around the game itself: work posted to the main thread, window size,
 * quitting, links, the system's language and the log. Tests that need a running engine make their
 * own TestWorld, change the outside through its Front and let Frame carry the change in. Errors
 * that a test provokes on purpose are named with ExpectError.
 */
namespace Engine.Tests;

public sealed class AppTests
{
    [Fact]
    public void Posted_work_runs_in_order_at_the_next_frame()
    {
        using var world = new TestWorld();
        var calls = new List<string>();
        MainThread.Post(() =>
        {
            calls.Add("first");
            // Work posted by running work waits for the next frame, so work that posts itself
            // again can't hold up a frame for ever.
            MainThread.Post(() => calls.Add("later"));
        });
        // The exception must be logged and must not keep the work behind it from running.
        MainThread.Post(() => throw new InvalidOperationException("broken"));
        // IsCurrent is read when the work runs, not when it is posted, so True shows that it has
        // changed threads.
        var other = new Thread(() => MainThread.Post(() => calls.Add($"other thread, {MainThread.IsCurrent}")));
        other.Start();
        // Waiting for the thread makes sure that its work is queued before the frame.
        other.Join();

        Assert.Empty(calls);
        world.Frame();
        Assert.Equal(["first", "other thread, True"], calls);
        world.ExpectError("broken");

        world.Frame();
        Assert.Equal("later", calls[^1]);
    }

    [Fact]
    public void A_new_window_size_is_told_once()
    {
        using var world = new TestWorld();
        var sizes = new List<Vector2>();
        App.Resized += () => sizes.Add(App.ScreenSize);
        // A frame with an unchanged size comes first and must raise nothing.
        world.Frame();

        world.Front.ScreenSize = new Vector2(800, 600);
        world.Frame(2);

        Assert.Equal([new Vector2(800, 600)], sizes);
    }

    [Fact]
    public void Quitting_ends_with_the_running_frame()
    {
        using var world = new TestWorld();
        Assert.True(world.World.Frame(0));

        world.Front.Input.CloseAsked = true;
        // Frame returns whether to go on, and already says no in the frame that sees the request.
        Assert.False(world.World.Frame(0));
    }

    [Theory]
    [InlineData("https://example.org/help?id=1", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("help", false)]
    public void Only_web_addresses_open(string address, bool opens)
    {
        using var world = new TestWorld();

        App.OpenLink(address);

        Assert.Equal(opens ? address : null, world.Front.LastLink?.ToString());
        // A refused address is not just ignored but logged with its text.
        if (!opens)
            world.ExpectError(address);
    }

    /// <summary>
    /// Language and region are picked out whichever separator is used; a script such as Hant, an
    /// encoding and a part after @ are dropped. "C" and an empty text name no language and give
    /// English without a region.
    /// </summary>
    [Theory]
    [InlineData("zh_TW.UTF-8", "zh", "TW")]
    [InlineData("zh-Hant-TW", "zh", "TW")]
    [InlineData("de", "de", "")]
    [InlineData("sr_RS@latin", "sr", "RS")]
    [InlineData("C.UTF-8", "en", "")]
    [InlineData("", "en", "")]
    public void The_language_is_read_from_the_system(string locale, string language, string region) =>
        Assert.Equal((language, region), Device.ReadLocale(locale));

    [Fact]
    public void A_failing_listener_of_the_log_stops_nobody()
    {
        var texts = new List<string>();
        Action<LogKind, string, string> note = (_, text, _) => texts.Add(text);
        Action<LogKind, string, string> fail = (_, _, _) => throw new InvalidOperationException("broken");
        EngineLog.Written += note;
        EngineLog.Written += fail;

        EngineLog.Write(LogKind.Info, "one");
        // The event is static and outlives the test, so both listeners must go.
        EngineLog.Written -= fail;
        EngineLog.Written -= note;

        // One entry only: the failure of the other listener is not sent round as a new message.
        Assert.Equal(["one"], texts);
    }
}
