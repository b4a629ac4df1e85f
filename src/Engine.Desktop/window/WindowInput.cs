using System.Text;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>
/// Gathers input between frames. A key or button that goes down and up again within one frame
/// is still down in the next one, else quick taps would be lost.
/// </summary>
internal sealed class WindowInput
{
    private static readonly MouseButton[] MouseButtons = [MouseButton.Left, MouseButton.Right, MouseButton.Middle];
    private static readonly Key[] KeyNames = MakeKeyNames();

    private readonly bool[] _buttons = new bool[MouseButtons.Length];
    private readonly bool[] _keys = new bool[(int)Key.Count];
    private readonly StringBuilder _typed = new();
    private float _wheel;
    private bool _closeAsked;

    /// <summary>Each call empties the library's own queues, so call it often.</summary>
    public void Poll()
    {
        Raylib.PollInputEvents();
        for (var i = 0; i < _buttons.Length; i++)
            _buttons[i] |= Raylib.IsMouseButtonDown(MouseButtons[i]);
        for (int key; (key = Raylib.GetKeyPressed()) != 0;)
            if (key < KeyNames.Length)
                _keys[(int)KeyNames[key]] = true;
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
        for (var i = 0; i < _buttons.Length; i++)
        {
            into.Buttons[i] = _buttons[i];
            _buttons[i] = false;
        }

        for (var key = 0; key < KeyNames.Length; key++)
            if (KeyNames[key] != Key.None)
                into.Keys[(int)KeyNames[key]] = _keys[(int)KeyNames[key]] || Raylib.IsKeyDown((KeyboardKey)key);
        Array.Clear(_keys);

        var mouse = Raylib.GetMousePosition();
        into.Mouse = new(mouse.X, screen.Y - mouse.Y);
        into.Typed = _typed.Length == 0 ? "" : _typed.ToString();
        into.Wheel = _wheel;
        into.Focused = Raylib.IsWindowFocused();
        into.CloseAsked = _closeAsked;
        _typed.Clear();
        _wheel = 0;
        _closeAsked = false;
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
}
