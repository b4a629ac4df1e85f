using System.Text;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>Gathers input between frames.</summary>
internal sealed class WindowInput
{
    private static readonly MouseButton[] MouseButtons = [MouseButton.Left, MouseButton.Right, MouseButton.Middle];
    private static readonly Key[] KeyNames = MakeKeyNames();

    private readonly Switch[] _buttons = new Switch[MouseButtons.Length];
    private readonly Switch[] _keys = new Switch[KeyNames.Length];
    private readonly Queue<Vector2> _places = new(); // of the mouse, at each change of the left button
    private readonly StringBuilder _typed = new();
    private float _wheel;
    private bool _closeAsked;

    /// <summary>Each call empties the library's own queues, so call it often.</summary>
    public void Poll()
    {
        Raylib.PollInputEvents();
        for (var i = 0; i < _buttons.Length; i++)
            if (_buttons[i].Follow(Raylib.IsMouseButtonDown(MouseButtons[i])) && MouseButtons[i] == MouseButton.Left)
                _places.Enqueue(Raylib.GetMousePosition());

        for (var key = 0; key < _keys.Length; key++)
            if (KeyNames[key] != Key.None)
                _keys[key].Follow(Raylib.IsKeyDown((KeyboardKey)key));
        for (int key; (key = Raylib.GetKeyPressed()) != 0;)
            if (key < _keys.Length)
                _keys[key].Tap();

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
            into.Buttons[i] = _buttons[i].NextFrame();
        for (var key = 0; key < _keys.Length; key++)
            if (KeyNames[key] != Key.None)
                into.Keys[(int)KeyNames[key]] = _keys[key].NextFrame();

        // A click counts where it was made, even if the mouse has moved on.
        var mouse = _places.TryDequeue(out var place) ? place : Raylib.GetMousePosition();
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
