/*
 * Checks the ways in which the debug console opens, by taps on the screen, by touches with
 * changing numbers of fingers and by settings, and that it counts network traffic correctly. Start
 * writes the code into the settings and then adds the DebugManager; the tests feed it input frame
 * by frame and look at DebugOption.useHotKey or other switches. These switches are static and
 * outlive the world, so Dispose puts them back after each case.
 */
namespace Game.Tests;

public sealed class ConsoleOpeningTests : IDisposable
{
    /// <summary>
    /// The first group is the order of the taps and the second the number of fingers at each touch.
    /// </summary>
    private const string Code = "179317 12121 112211";

    private readonly TestWorld _world = new();

    public void Dispose()
    {
        DebugOption.useHotKey = DebugOption.showAllLog = false;
        DebugOption.isBigWindow = true;
        DebugOption.infoMode = 0;
        DebugOption.Code = null;
        Repo.Release();
        _world.Dispose();
    }

    /// <summary>
    /// Taps are 0.5 seconds apart except after the third, where the gap of the row applies: 0.25 is
    /// too short and 4.5 too long. A wrong tap between the right ones spoils the try, but wrong
    /// ones before it do not.
    /// </summary>
    [Theory]
    [InlineData(Code, "179317", 0.5f, true)]
    [InlineData(Code, "179317", 0.25f, false)]
    [InlineData(Code, "179317", 4.5f, false)]
    [InlineData(Code, "179317179317", 0.25f, true)] // the second try is in time
    [InlineData(Code, "1795317", 0.5f, false)]
    [InlineData(Code, "55179317", 0.5f, true)]
    [InlineData(null, "179317", 0.5f, false)]
    public void Six_taps_in_the_places_of_the_code_open_it(string? code, string taps, float secondGap, bool opens)
    {
        Start(code);

        for (var i = 0; i < taps.Length; i++)
            Tap(taps[i] - '0', after: i == 2 ? secondGap : 0.5f);

        Assert.Equal(opens, DebugOption.useHotKey);
    }

    /// <summary>
    /// The last two codes differ from the valid one in a single digit: a 0 among the taps, a 6
    /// among the touches.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("179317")]
    [InlineData("179310 12121 112211")]
    [InlineData("179317 12126 112211")]
    public void A_code_that_cannot_be_read_opens_nothing(string code)
    {
        Start(code);

        foreach (var digit in "179317")
            Tap(digit - '0', after: 0.5f);

        _world.ExpectError("No gesture opens the console");
        Assert.False(DebugOption.useHotKey);
    }

    [Theory]
    [InlineData(Code, "12121", 0.3f, true)]
    [InlineData(Code, "12121", 0.09f, false)]
    [InlineData(Code, "12321", 0.3f, false)]
    [InlineData(Code, "12312121", 0.3f, true)]
    [InlineData(null, "12121", 0.3f, false)]
    public void Five_touches_with_the_fingers_of_the_code_open_it(string? code, string fingers, float gap, bool opens)
    {
        Start(code);
        // This extra touch comes before those of the row, so "12121" arrives as 1, 1, 2, 1, 2, 1
        // and must be recognised at its end.
        DebugOption.OnTouch(1);

        foreach (var count in fingers)
        {
            _world.Frame(seconds: gap);
            DebugOption.OnTouch(count - '0');
        }

        Assert.Equal(opens, DebugOption.useHotKey);
    }

    [Fact]
    public void The_setting_opens_it_as_an_overlay_of_the_log()
    {
        // Both settings are written before Start, so they are there when the manager is added.
        Settings.Set("UseLog", 1);
        Settings.Set("ShowAllLog", 1);

        Start(code: null);

        Assert.True(DebugOption.isInfoMode(DebugInfoMode.Log));
        Assert.False(DebugOption.isBigWindow);
        Assert.True(Repo.IsFight);
    }

    [Fact]
    public void Traffic_is_counted_from_many_threads()
    {
        Start(code: null);
        var console = DebugManager.I!;

        Parallel.For(0, 1000, i => console.AddNetTraffic(i % 2 == 0 ? "even" : "odd", new ByteBuffer(new byte[6])));
        console.AddNetTraffic("odd", null);

        // A call counts 14 bytes besides the buffer, and null counts as an empty one. So "odd" has
        // 500 * 20 + 14 = 10014 bytes, and both names together 1000 * 20 + 14 = 20014. A lost
        // update from any thread would lower these sums.
        Assert.Equal((501, 10014), (console.NetTraffics["odd"].times, console.NetTraffics["odd"].totalBytes));
        Assert.Equal(20014, console.totalTraffic);
    }

    private static void Start(string? code)
    {
        // Null leaves the setting unwritten, which is not the same as an empty code: that one is
        // reported as an error.
        if (code is not null)
            Settings.Set("ConsoleCode", code);

        new Node("Game").Add<DebugManager>();
    }

    // The mouse counts from the bottom, as the number pad does.
    private void Tap(int ninth, float after)
    {
        var input = _world.Front.Input;
        // Places 1 to 9 become a column and a row from 0 to 2. Place 7 has column 0 and row 2, so
        // the mouse goes to (200, 600).
        input.Mouse = new Vector2(200 + (ninth - 1) % 3 * 430, 100 + (ninth - 1) / 3 * 250);
        input.Buttons[0] = true;
        // Half of the time passes with the button down and half with it up, so the next press
        // comes the full time after this one.
        _world.Frame(seconds: after / 2);
        input.Buttons[0] = false;
        _world.Frame(seconds: after / 2);
    }
}
