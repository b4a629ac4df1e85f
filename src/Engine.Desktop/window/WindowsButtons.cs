using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>What <see cref="X11Buttons"/> does, for Windows: here each press and release is a message to the window.</summary>
internal static unsafe class WindowsButtons
{
    private const int Procedure = -4; // index of the function that a window's messages go to

    private static nint _usualProcedure;

    /// <summary>Null under another window system.</summary>
    public static Queue<(MouseButton Button, bool IsDown, Vector2 Mouse)>? Changes { get; private set; }

    /// <summary>Once the window is open.</summary>
    public static void Listen()
    {
        if (!OperatingSystem.IsWindows())
            return;

        Changes = new();
        delegate* unmanaged<nint, uint, nint, nint, nint> reader = &Read;
        _usualProcedure = SetWindowLongPtrW((nint)Raylib.GetWindowHandle(), Procedure, (nint)reader);
    }

    public static void Forget() => Changes = null;

    [UnmanagedCallersOnly]
    private static nint Read(nint window, uint message, nint wide, nint @long)
    {
        switch (message)
        {
            case 0x201 or 0x202:
                Note(MouseButton.Left, isDown: message == 0x201);
                break;
            case 0x204 or 0x205:
                Note(MouseButton.Right, isDown: message == 0x204);
                break;
            case 0x207 or 0x208:
                Note(MouseButton.Middle, isDown: message == 0x207);
                break;
            case 0x215: // another window has the mouse now and hears the release
                Note(MouseButton.Left, isDown: false);
                Note(MouseButton.Right, isDown: false);
                Note(MouseButton.Middle, isDown: false);
                break;
        }

        return CallWindowProcW(_usualProcedure, window, message, wide, @long);
    }

    // Each move came as a message, too, so the library knows it.
    private static void Note(MouseButton button, bool isDown) => Changes?.Enqueue((button, isDown, Raylib.GetMousePosition()));

    [DllImport("user32.dll")]
    private static extern nint SetWindowLongPtrW(nint window, int index, nint value);

    [DllImport("user32.dll")]
    private static extern nint CallWindowProcW(nint procedure, nint window, uint message, nint wide, nint @long);
}
