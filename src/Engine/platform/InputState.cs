/*
 * A front fills this in ReadInput, and Input.Read turns it into the touches, pointer and keys that
 * the game asks for in that frame.
 */
namespace Engine;

/// <summary>What a front read since the frame before. Origin bottom left, pixels.</summary>
public sealed class InputState
{
    /// <summary>
    /// Order counts: Input takes the first finger as its pointer, ahead of the mouse.
    /// </summary>
    public readonly List<Touch> Fingers = [];
    public Vector2 Mouse;
    public float Wheel;
    /// <summary>
    /// Input plays the mouse's touch from index 0.
    /// </summary>
    public readonly bool[] Buttons = new bool[3];
    public readonly bool[] Keys = new bool[(int)Key.Count];
    public string Typed = "";
    public bool Focused = true;
    public bool CloseAsked;
}

public enum TouchPhase { Began, Moved, Still, Ended }

public record struct Touch(int Id, Vector2 Position, Vector2 Delta, TouchPhase Phase);

/// <summary>One name per key of a keyboard.</summary>
public enum Key
{
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Space, Enter, Escape, Tab, Backspace, Insert, Delete, Home, End, PageUp, PageDown,
    Left, Right, Up, Down,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt, LeftSuper, RightSuper,
    Minus, Equal, LeftBracket, RightBracket, Backslash, Semicolon, Apostrophe, Grave, Comma, Period, Slash,
    Keypad0, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
    KeypadAdd, KeypadSubtract, KeypadMultiply, KeypadDivide, KeypadDecimal, KeypadEnter,
    /// <summary>
    /// Stays last: its number is the length of the key arrays, and a key placed after it would lie
    /// outside them.
    /// </summary>
    Count,
}
