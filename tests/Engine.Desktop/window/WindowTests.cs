/*
 * Checks a real window with real input: clicks, shortcuts, typing, resizing, the clipboard and the
 * driver's name. Tests with input add a Player to the world, let its Begin start xdotool, and then
 * call Front.Run, which goes on until the Player quits the app. Begin has to come before Run,
 * because the Player asks in each frame whether that process has ended. The test then compares
 * what the Player wrote down.
 */
using System.Diagnostics;

namespace Engine.Desktop.Tests;

/// <summary>What a player does with the window, by way of the screen's own input.</summary>
[Collection(nameof(WindowThread))]
public class WindowTests(WindowThread windows)
{
    // Asked only once in each of these long frames, the window would miss four of five presses.
    [Fact]
    public void Quick_clicks_and_keys_between_two_frames_are_noticed() => windows.Run(() =>
    {
        using var window = new TestWindow();
        // A frame lasts 0.2 seconds and the clicks come at least 0.25 apart, so no two of them
        // share a frame.
        App.FrameRate = 5;
        var player = new Node("Player").Add<Player>();
        string[] click = ["click", "1", "sleep", "0.25"]; // down and up at once, as a touchpad taps
        // In xdotool, %1 stands for the first window that the search in Begin has found.
        player.Begin(["mousemove", "--window", "%1", "100", "50", .. click, .. click, .. click, .. click, .. click,
            "key", "Escape", "sleep", "0.25", "key", "Left"]);

        window.Front.Run(window.World);

        Assert.Equal(5, player.Clicks);
        Assert.Equal([Key.Escape, Key.Left], player.Keys);
        // xdotool counts y from the top and the game from the bottom, so 50 arrives as 310.
        Assert.Equal(new(100, 360 - 50), player.Place);
    });

    // Control is up again before the next frame comes.
    [Fact]
    public void Quick_shortcuts_stay_together() => windows.Run(() =>
    {
        using var window = new TestWindow();
        // A frame lasts 0.1 seconds and the shortcuts come 0.27 apart, so each falls into a frame
        // of its own.
        App.FrameRate = 10;
        var player = new Node("Player").Add<Player>();
        string[] copy = ["key", "ctrl+c", "sleep", "0.27"];
        player.Begin(["mousemove", "--window", "%1", "100", "50", .. copy, .. copy, .. copy, .. copy, .. copy]);

        window.Front.Run(window.World);

        Assert.Equal(5, player.Copies);
    });

    [Fact]
    public void Typed_text_arrives_in_full() => windows.Run(() =>
    {
        using var window = new TestWindow();
        var player = new Node("Player").Add<Player>();
        // With only 5 milliseconds between letters, several can arrive within one frame, and all
        // of them have to be kept in order.
        player.Begin("mousemove", "--window", "%1", "100", "50", "type", "--delay", "5", "Hello, World 7!");
        window.Front.Run(window.World);
        Assert.Equal("Hello, World 7!", player.Typed);
    });

    [Fact]
    public void Resized_window_tells_the_game_and_fills_the_new_area() => windows.Run(() =>
    {
        using var window = new TestWindow();
        window.Frame();
        var told = Vector2.Zero;
        App.Resized += () => told = App.ScreenSize;
        var player = new Node("Player").Add<Player>();
        // With --sync, xdotool waits until the window has really changed its size, so the Player
        // does not quit before that.
        player.Begin("windowsize", "--sync", "800", "500");

        window.Front.Run(window.World);
        // Picture reads what the last frame drew, so one more is drawn at the new size.
        window.Frame();

        Assert.Equal(new(800, 500), told);
        Assert.Equal(1.6f, window.Camera.Aspect);
        var sky = window.Camera.Background;
        // The outermost pixel lies beyond the old 640 by 360, so it shows the sky only if the
        // drawn area has grown too.
        Assert.Equal(sky.B, window.Picture().Get(799, 499).B, 0.01f);
    });

    [Fact]
    public void Driver_tells_its_name_and_version() => windows.Run(() =>
    {
        using var window = new TestWindow();

        Assert.NotEmpty(Device.GpuName);
        Assert.Matches(@"^\d+\.\d", Device.GpuVersion);
    });

    [Fact]
    public void Clipboard_is_shared_with_other_programs() => windows.Run(() =>
    {
        using var window = new TestWindow();

        window.Front.Clipboard = "Grüße 你好";

        Assert.Equal("Grüße 你好", window.Front.Clipboard);
    });

    /// <summary>Moves mouse and keys by another program, and writes down what arrives.</summary>
    private sealed class Player : Component, IEveryFrame
    {
        private Process? _hand;
        private bool _wasHeld;
        private int _rest = 5;     // frames after the last input
        private int _patience = 300; // frames, in case nothing comes

        public int Clicks { get; private set; }
        public int Copies { get; private set; }
        public List<Key> Keys { get; } = [];
        public string Typed { get; private set; } = "";
        public Vector2 Place { get; private set; }

        /// <summary>
        /// The pattern matches the title that TestWindow gives its window, and --sync waits until
        /// that window is there. The given input follows as further commands of the same call.
        /// </summary>
        public void Begin(params string[] input) =>
            _hand = Process.Start("xdotool", ["search", "--sync", "--onlyvisible", "--name", "^Test$", .. input]);

        public void EveryFrame()
        {
            // A click counts when the state changes from up to down, so a button held over several
            // frames counts once.
            if (Input.IsHeld && !_wasHeld)
                Clicks++;
            _wasHeld = Input.IsHeld;
            if (Input.Held(Key.LeftControl) && Input.Pressed(Key.C))
                Copies++;
            for (var key = Key.A; key < Key.Count; key++)
                if (Input.Pressed(key))
                    Keys.Add(key);
            Typed += Input.Typed;
            Place = Input.Pointer;
            // _rest goes down only once xdotool has ended, which leaves a few frames for its last
            // input to arrive. Otherwise _patience ends the run after 300 frames, a minute at 5
            // frames per second, and the test fails on what is missing instead of hanging.
            if ((_hand!.HasExited && --_rest == 0) || --_patience == 0)
                App.Quit();
        }
    }
}
