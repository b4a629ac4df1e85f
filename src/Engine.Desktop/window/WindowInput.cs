using System.Text;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>
/// Gathers input between frames. A frame sees each key and button change once at most, so that no tap between two
/// frames is lost and quick ones do not run together; and what went up after a press comes in the next frame, so that
/// Control is still down when its letter is.
/// </summary>
internal sealed class WindowInput
{
    private static readonly MouseButton[] MouseButtons = [MouseButton.Left, MouseButton.Right, MouseButton.Middle];
    private static readonly Key[] KeyNames = MakeKeyNames();

    // Keys by the library's number, then the buttons.
    private readonly bool[] _isDown = new bool[KeyNames.Length + MouseButtons.Length];
    private readonly bool[] _isShownDown = new bool[KeyNames.Length + MouseButtons.Length];
    private readonly int[] _changedIn = new int[KeyNames.Length + MouseButtons.Length];
    private readonly Queue<Change> _changes = new(); // that no frame has seen
    private readonly StringBuilder _typed = new();
    private int _frame;
    private float _wheel;
    private bool _closeAsked;

    /// <summary>Each call empties the library's own queues, so call it often.</summary>
    public void Poll()
    {
        Raylib.PollInputEvents();

        // The library lists keys that went down, also those that are up again.
        for (int key; (key = Raylib.GetKeyPressed()) != 0;)
        {
            if (key >= KeyNames.Length || KeyNames[key] == Key.None)
                continue;

            Follow(key, false);
            Follow(key, true);
        }

        for (var key = 0; key < KeyNames.Length; key++)
            if (KeyNames[key] != Key.None)
                Follow(key, Raylib.IsKeyDown((KeyboardKey)key));
        FollowButtons();

        for (int character; (character = Raylib.GetCharPressed()) != 0;)
            if (Rune.TryCreate(character, out var rune))
                _typed.Append(rune.ToString());
        _wheel += Raylib.GetMouseWheelMove();
        _closeAsked |= Raylib.WindowShouldClose();
    }

    /// <summary>Hands over what came since the last call.</summary>
    public void Read(InputState into, Vector2 screen)
    {
        Poll();
        var mouse = Raylib.GetMousePosition();
        var hasPress = false;
        _frame++;
        while (_changes.TryPeek(out var change) && _changedIn[change.Switch] != _frame && (change.IsDown || !hasPress))
        {
            _changes.Dequeue();
            hasPress |= change.IsDown;
            _changedIn[change.Switch] = _frame;
            _isShownDown[change.Switch] = change.IsDown;
            if (change.Switch == KeyNames.Length)
                mouse = change.Mouse; // a click counts where it was made, even if the mouse has moved on
        }

        for (var key = 0; key < KeyNames.Length; key++)
            into.Keys[(int)KeyNames[key]] = _isShownDown[key];
        _isShownDown.AsSpan(KeyNames.Length).CopyTo(into.Buttons);

        // The mouse moves in the window's points, which on a dense display are several pixels each.
        if (new Vector2(Raylib.GetScreenWidth(), Raylib.GetScreenHeight()) is { X: > 0, Y: > 0 } points)
            mouse *= screen / points;

        into.Mouse = new(mouse.X, screen.Y - mouse.Y);
        into.Typed = _typed.Length == 0 ? "" : _typed.ToString();
        into.Wheel = _wheel;
        into.Focused = Raylib.IsWindowFocused();
        into.CloseAsked = _closeAsked;
        _typed.Clear();
        _wheel = 0;
        _closeAsked = false;
    }

    private void FollowButtons()
    {
        if ((X11Buttons.Changes ?? WindowsButtons.Changes) is not { } heard)
        {
            for (var i = 0; i < MouseButtons.Length; i++)
                Follow(KeyNames.Length + i, Raylib.IsMouseButtonDown(MouseButtons[i]));

            return;
        }

        while (heard.TryDequeue(out var change))
            Follow(KeyNames.Length + Array.IndexOf(MouseButtons, change.Button), change.IsDown, change.Mouse);
    }

    private void Follow(int index, bool isDown, Vector2? mouse = null)
    {
        if (isDown == _isDown[index])
            return;

        _isDown[index] = isDown;
        _changes.Enqueue(new(index, isDown, mouse ?? Raylib.GetMousePosition()));
    }

    private static Key[] MakeKeyNames()
    {
        var names = new Key[(int)KeyboardKey.KeyboardMenu + 1];
        void Row(KeyboardKey first, Key ours, int count)
        {
            for (var i = 0; i < count; i++)
                names[(int)first + i] = ours + i;
        }

        Row(KeyboardKey.A, Key.A, 26);
        Row(KeyboardKey.Zero, Key.D0, 10);
        Row(KeyboardKey.F1, Key.F1, 12);
        Row(KeyboardKey.Kp0, Key.Keypad0, 10);
        names[(int)KeyboardKey.Space] = Key.Space;
        names[(int)KeyboardKey.Enter] = Key.Enter;
        names[(int)KeyboardKey.Escape] = Key.Escape;
        names[(int)KeyboardKey.Tab] = Key.Tab;
        names[(int)KeyboardKey.Backspace] = Key.Backspace;
        names[(int)KeyboardKey.Insert] = Key.Insert;
        names[(int)KeyboardKey.Delete] = Key.Delete;
        names[(int)KeyboardKey.Home] = Key.Home;
        names[(int)KeyboardKey.End] = Key.End;
        names[(int)KeyboardKey.PageUp] = Key.PageUp;
        names[(int)KeyboardKey.PageDown] = Key.PageDown;
        names[(int)KeyboardKey.Left] = Key.Left;
        names[(int)KeyboardKey.Right] = Key.Right;
        names[(int)KeyboardKey.Up] = Key.Up;
        names[(int)KeyboardKey.Down] = Key.Down;
        names[(int)KeyboardKey.LeftShift] = Key.LeftShift;
        names[(int)KeyboardKey.RightShift] = Key.RightShift;
        names[(int)KeyboardKey.LeftControl] = Key.LeftControl;
        names[(int)KeyboardKey.RightControl] = Key.RightControl;
        names[(int)KeyboardKey.LeftAlt] = Key.LeftAlt;
        names[(int)KeyboardKey.RightAlt] = Key.RightAlt;
        names[(int)KeyboardKey.LeftSuper] = Key.LeftSuper;
        names[(int)KeyboardKey.RightSuper] = Key.RightSuper;
        names[(int)KeyboardKey.Minus] = Key.Minus;
        names[(int)KeyboardKey.Equal] = Key.Equal;
        names[(int)KeyboardKey.LeftBracket] = Key.LeftBracket;
        names[(int)KeyboardKey.RightBracket] = Key.RightBracket;
        names[(int)KeyboardKey.Backslash] = Key.Backslash;
        names[(int)KeyboardKey.Semicolon] = Key.Semicolon;
        names[(int)KeyboardKey.Apostrophe] = Key.Apostrophe;
        names[(int)KeyboardKey.Grave] = Key.Grave;
        names[(int)KeyboardKey.Comma] = Key.Comma;
        names[(int)KeyboardKey.Period] = Key.Period;
        names[(int)KeyboardKey.Slash] = Key.Slash;
        names[(int)KeyboardKey.KpAdd] = Key.KeypadAdd;
        names[(int)KeyboardKey.KpSubtract] = Key.KeypadSubtract;
        names[(int)KeyboardKey.KpMultiply] = Key.KeypadMultiply;
        names[(int)KeyboardKey.KpDivide] = Key.KeypadDivide;
        names[(int)KeyboardKey.KpDecimal] = Key.KeypadDecimal;
        names[(int)KeyboardKey.KpEnter] = Key.KeypadEnter;
        return names;
    }

    /// <summary>A key or button went down or up while the mouse was there.</summary>
    private readonly record struct Change(int Switch, bool IsDown, Vector2 Mouse);
}
