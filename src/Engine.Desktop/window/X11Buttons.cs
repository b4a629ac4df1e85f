using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>
/// Hears every press and release as the window system reads it. The window library only tells how the buttons are now, so
/// a touchpad's tap, down and up between two looks, would leave no trace.
/// </summary>
internal static unsafe class X11Buttons
{
    private const int ButtonPress = 4, ButtonRelease = 5; // kinds of events
    private const int ButtonAt = 1, MouseXAt = 24, MouseYAt = 26; // bytes into an event as it comes over the wire

    private static readonly MouseButton[] Buttons = [MouseButton.Left, MouseButton.Middle, MouseButton.Right]; // numbered from 1
    private static delegate* unmanaged<nint, nint, byte*, int> _usualReader;

    /// <summary>Null under another window system.</summary>
    public static Queue<(MouseButton Button, bool IsDown, Vector2 Mouse)>? Changes { get; private set; }

    /// <summary>Once the window is open.</summary>
    public static void Listen()
    {
        var display = OperatingSystem.IsLinux() ? glXGetCurrentDisplay() : 0;
        if (display == 0)
            return;

        Changes = new();
        _usualReader = XESetWireToEvent(display, ButtonPress, &Read);
        XESetWireToEvent(display, ButtonRelease, &Read);
    }

    public static void Forget() => Changes = null;

    [UnmanagedCallersOnly]
    private static int Read(nint display, nint into, byte* wire)
    {
        if (wire[ButtonAt] - 1 is >= 0 and < 3 and var button)
        {
            var mouse = new Vector2(*(short*)(wire + MouseXAt), *(short*)(wire + MouseYAt));
            Changes?.Enqueue((Buttons[button], (wire[0] & 0x7f) == ButtonPress, mouse));
        }

        return _usualReader(display, into, wire);
    }

    [DllImport("libGL.so.1")]
    private static extern nint glXGetCurrentDisplay();

    [DllImport("libX11.so.6")]
    private static extern delegate* unmanaged<nint, nint, byte*, int> XESetWireToEvent(
        nint display, int kind, delegate* unmanaged<nint, nint, byte*, int> reader);
}
