/*
 * Gives each player a virtual X display and acts on it from outside the game. Xvfb runs for as
 * long as the Screen lives, and xdotool and import are started anew for each action, with DISPLAY
 * set to this screen. Only closing a window goes through Xlib directly. A tool that fails, fails
 * the test.
 */
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Play.Tests;

/// <summary>Pixels from the upper left corner.</summary>
internal readonly record struct Place(int X, int Y)
{
    /// <summary>
    /// Exactly two parts are accepted: "640 606" becomes (640, 606), while a text such as "nil"
    /// throws.
    /// </summary>
    public static Place Parse(string text) => text.Split(' ') is [var x, var y]
        ? new Place(int.Parse(x), int.Parse(y))
        : throw new FormatException($"No place: {text}");
}

/// <summary>A screen that nobody sees, of 1280 x 720, with the hand that moves mouse and keys there.</summary>
internal sealed class Screen : IDisposable
{
    private const int ClientMessage = 33; // kind of a message between programs

    private readonly Process _screen;

    public Screen()
    {
        // With -displayfd 1 Xvfb picks a free display and writes its number to standard output. As
        // each tool is a client that soon leaves, -noreset keeps the display from being reset
        // after the last one.
        string[] options = ["-displayfd", "1", "-screen", "0", "1280x720x24", "-nolisten", "tcp", "-noreset"];
        _screen = Process.Start(new ProcessStartInfo("Xvfb", options)
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        // Blocks until Xvfb has written its number, so the display can be used from here on; "99"
        // gives ":99".
        Name = ":" + _screen.StandardOutput.ReadLine();
    }

    public string Name { get; }

    public void Click(Place place) => Run("xdotool", ["mousemove", $"{place.X}", $"{place.Y}", "click", "1"]);

    /// <summary>
    /// The button stays down after xdotool has ended, until LetGo.
    /// </summary>
    public void Hold(Place place) => Run("xdotool", ["mousemove", $"{place.X}", $"{place.Y}", "mousedown", "1"]);

    public void Move(Place place) => Run("xdotool", ["mousemove", $"{place.X}", $"{place.Y}"]);

    public void LetGo() => Run("xdotool", ["mouseup", "1"]);

    public void Press(string key) => Run("xdotool", ["key", key]);

    /// <summary>Keeps what is on the screen as a picture.</summary>
    public void Save(string file) => Run("import", ["-silent", "-window", "root", "-quality", "10", file]);

    /// <summary>What the cross in a window's frame does; here no window has a frame.</summary>
    public void CloseWindow(string title)
    {
        // Exactly one window may match: with none xdotool fails, and two lines of output would not
        // parse.
        var window = nint.Parse(Run("xdotool", ["search", "--onlyvisible", "--name", $"^{title}$"]));
        var display = XOpenDisplay(Name);
        // An XClientMessageEvent laid out in 64-bit words: type, serial, send flag, display,
        // window, message type, format, then the data. The 8 values and 16 zeros make up the 24
        // words of an XEvent, which Xlib may read in full.
        nint[] message =
        [
            ClientMessage, 0, 0, 0, window, XInternAtom(display, "WM_PROTOCOLS", false), 32,
            XInternAtom(display, "WM_DELETE_WINDOW", false), .. new nint[16],
        ];
        XSendEvent(display, window, false, 0, message);
        // Also flushes the event, which might otherwise stay in Xlib's buffer.
        XCloseDisplay(display);
    }

    public void Dispose()
    {
        _screen.Kill();
        _screen.WaitForExit();
        _screen.Dispose();
    }

    private string Run(string program, string[] arguments)
    {
        using var process = Start(program, arguments);
        // Read to the end before waiting, since a program that fills the pipe would never exit.
        var said = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        Assert.True(process.ExitCode == 0, $"{program} {string.Join(' ', arguments)} failed");
        return said;
    }

    private Process Start(string program, string[] arguments) => Process.Start(new ProcessStartInfo(program, arguments)
    {
        RedirectStandardOutput = true,
        Environment = { ["DISPLAY"] = Name },
    })!;

    [DllImport("libX11.so.6")]
    private static extern nint XOpenDisplay(string name);

    [DllImport("libX11.so.6")]
    private static extern nint XInternAtom(nint display, string name, bool onlyIfExists);

    [DllImport("libX11.so.6")]
    private static extern int XSendEvent(nint display, nint window, bool propagate, nint mask, nint[] message);

    [DllImport("libX11.so.6")]
    private static extern int XCloseDisplay(nint display);
}
