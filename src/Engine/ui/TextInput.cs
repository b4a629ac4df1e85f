/*
 * Keeps a typed text with its caret and selection. ReadKeys, run after the pointer events, edits
 * only while this node is the router's selected one. Typed text, paste, cut and deletion all pass
 * through Insert, which replaces the selection and hands the result to the Text setter; that
 * cleans it, settles the caret and raises Changed. Show copies text and caret to the label, whose
 * layout in turn tells which character lies under the pointer or a line away. Leave closes an edit
 * and raises Ended.
 */
using System.Globalization;
using System.Text;

namespace Engine;

public enum InputKind { Plain, Integer, Password }

/// <summary>A text that the player types. It has the keys while it is the router's selected node.</summary>
public class TextInput : Control, IDragged
{
    private const int MostCharacters = 4096;
    private const float BlinkSeconds = 0.5f, FirstRepeat = 0.4f, NextRepeat = 0.04f;

    private string _text = "", _hidden = "";
    /// <summary>
    /// Both count chars of _text. Either may be the larger, so cutting out the selection needs Min
    /// and Max.
    /// </summary>
    private int _from, _to; // the selection; the caret is at its second end
    private float _blinkStart, _repeatAt;
    private Key _heldKey;
    private bool _isEditing;

    [Stored]
    public string Text
    {
        get => _text;
        set
        {
            // Cleaned before it is compared, so a text that differs just by refused characters
            // raises nothing.
            value = Cleaned(value ?? "", MostNow);
            if (value == _text || IsDestroyed)
                return;

            _text = value;
            // During an edit the caret stays where Insert put it, cut back if the text is shorter;
            // otherwise it goes to the end.
            _from = _to = _isEditing ? Math.Min(_to, value.Length) : value.Length;
            Changed.Raise(value);
        }
    }

    public Label? Label;

    /// <summary>Shows while the field is empty.</summary>
    public Label? Hint;

    /// <summary>In characters; 4,096 are the most.</summary>
    public int Limit = MostCharacters;
    public InputKind Kind;
    public bool ManyLines;

    public Signal<string> Changed { get; } = new();

    /// <summary>The player has left the field, or pressed Enter in a field of one line.</summary>
    public Signal<string> Ended { get; } = new();

    private int MostNow => Limit is > 0 and < MostCharacters ? Limit : MostCharacters;

    private bool HasSelection => _from != _to;

    // Many keyboards type with Control and Alt together.
    private static bool IsCommandHeld =>
        (Input.Held(Key.LeftControl) || Input.Held(Key.RightControl) || Input.Held(Key.LeftSuper) || Input.Held(Key.RightSuper))
        && !Input.Held(Key.LeftAlt) && !Input.Held(Key.RightAlt);

    private static bool IsShiftHeld => Input.Held(Key.LeftShift) || Input.Held(Key.RightShift);

    /// <summary>
    /// Moves the caret end alone, so the selection stretches from the character that was pressed.
    /// </summary>
    void IDragged.Dragged(PointerData p) => _to = CharacterAt(p);

    internal override void PressedAt(PointerData p)
    {
        _from = _to = CharacterAt(p);
        _blinkStart = Clock.RealNow;
    }

    internal override void Left()
    {
        base.Left();
        Leave();
    }

    /// <summary>After the pointer events: takes the keys if it is selected.</summary>
    internal void ReadKeys()
    {
        var isSelected = PointerRouter.Current?.Selected == Node && CanBeUsed;
        if (!isSelected)
        {
            Leave();
            return;
        }

        _isEditing = true;
        if (Input.Typed.Length > 0 && !IsCommandHeld)
            Insert(Input.Typed);

        if (IsCommandHeld)
            ReadCommands();

        if (Pressed(Key.Enter) || Pressed(Key.KeypadEnter))
        {
            if (ManyLines)
                Insert("\n");
            else
                Deselect();
        }
        else if (Pressed(Key.Escape))
        {
            Input.Take(Key.Escape);
            Deselect();
        }

        ReadMoves();
    }

    internal override void Show()
    {
        base.Show();
        if (Hint.Exists())
            Hint.Enabled = _text.Length == 0;

        if (!Label.Exists())
            return;

        // What is typed shows as typed, at its own size.
        var style = Label.Style;
        if (style.Rich || style.BestFit || style.CutBelow || style.Wrap != ManyLines)
            Label.Style = style with { Rich = false, BestFit = false, CutBelow = false, Wrap = ManyLines };

        // One asterisk for each char, so caret and selection fit the shown text as they fit the
        // real one.
        Label.Text = Kind == InputKind.Password ? Hidden(_text.Length) : _text;
        // Lit in even half seconds since _blinkStart: 0.3 s gives 0 and shows the caret, 0.7 s
        // gives 1 and hides it.
        if (_isEditing)
            Label.ShowCaret(_from, _to, (int)((Clock.RealNow - _blinkStart) / BlinkSeconds) % 2 == 0);
        else
            Label.HideCaret();
    }

    private void Leave()
    {
        if (!_isEditing)
            return;

        // Cleared before Ended is raised, so a listener that leads back here does not raise it
        // twice.
        _isEditing = false;
        _from = _to;
        Ended.Raise(_text);
    }

    private void Deselect()
    {
        // Current is not null here: ReadKeys, the only caller, has found this node selected in it.
        PointerRouter.Current!.Selected = null;
        Leave();
    }

    private void ReadCommands()
    {
        if (Pressed(Key.A))
            (_from, _to) = (0, _text.Length);

        // Read without repeat, so a held key cuts once.
        var cuts = Input.Pressed(Key.X);
        if (HasSelection && Kind != InputKind.Password && (cuts || Input.Pressed(Key.C)))
        {
            App.Front!.Clipboard = _text[Math.Min(_from, _to)..Math.Max(_from, _to)];
            if (cuts)
                Insert("");
        }

        if (Pressed(Key.V))
            Insert(App.Front!.Clipboard);
    }

    private void ReadMoves()
    {
        // One key acts per call, the first that matches. Without Shift, Left and Right close a
        // selection at its near end instead of stepping. In "ab\ncd" from 4, Home finds the line
        // feed at 2 and goes to 3; End finds none and goes to 5. Caret 0 is asked apart, as no
        // search can start at -1.
        if (Pressed(Key.Backspace))
            Delete(Before(_to));
        else if (Pressed(Key.Delete))
            Delete(After(_to));
        else if (Pressed(Key.Left))
            MoveTo(HasSelection && !IsShiftHeld ? Math.Min(_from, _to) : Before(_to));
        else if (Pressed(Key.Right))
            MoveTo(HasSelection && !IsShiftHeld ? Math.Max(_from, _to) : After(_to));
        else if (Pressed(Key.Home))
            MoveTo(_to == 0 ? 0 : _text.LastIndexOf('\n', _to - 1) + 1);
        else if (Pressed(Key.End))
            MoveTo(_text.IndexOf('\n', _to) is >= 0 and var end ? end : _text.Length);
        else if (Pressed(Key.Up))
            MoveLines(1);
        else if (Pressed(Key.Down))
            MoveLines(-1);
    }

    /// <summary>Pressed in this frame, or held so long that it repeats.</summary>
    private bool Pressed(Key key)
    {
        if (Input.Pressed(key))
        {
            _heldKey = key;
            _repeatAt = Clock.RealNow + FirstRepeat;
            return true;
        }

        if (_heldKey != key || !Input.Held(key) || Clock.RealNow < _repeatAt)
            return false;

        // Counted from now, not from when it was due, so a slow frame gives one repeat and no
        // burst.
        _repeatAt = Clock.RealNow + NextRepeat;
        return true;
    }

    private void MoveTo(int place)
    {
        _to = place;
        if (!IsShiftHeld)
            _from = place;

        _blinkStart = Clock.RealNow;
    }

    /// <summary>
    /// Up is 1, as Y grows upward. The column is kept by distance, not by a count of characters.
    /// </summary>
    private void MoveLines(int up)
    {
        if (!Label.Exists() || !ManyLines)
            return;

        var place = Label.PlaceOf(_to);
        place.Y += up * Label.LineStep;
        MoveTo(Label.CharacterAt(place));
    }

    /// <summary>
    /// A selection is deleted as it is, and upTo is ignored. Otherwise the span between upTo and
    /// the caret is selected first; it is empty at the ends of the text.
    /// </summary>
    private void Delete(int upTo)
    {
        if (!HasSelection)
            _from = upTo;

        Insert("");
    }

    /// <summary>Puts a text in place of the selection, as far as there is room.</summary>
    private void Insert(string added)
    {
        var (low, high) = (Math.Min(_from, _to), Math.Max(_from, _to));
        var (before, after) = (_text[..low], _text[high..]);
        added = Cleaned(added, Math.Max(0, MostNow - before.Length - after.Length));

        _blinkStart = Clock.RealNow;
        // Set before Text, whose setter keeps the caret during an edit. With 1 to 3 of "hello"
        // selected, "XY" gives "h" + "XY" + "lo" and a caret at 3.
        _from = _to = low + added.Length;
        Text = before + added + after;
    }

    private int CharacterAt(PointerData p)
    {
        if (!Label.Exists() || Label.Node.Get<UiRect>() is not { } rect || !rect.ToPlane(p.Position, p.Camera, out var world))
            return _text.Length;

        var point = Label.Node.ToLocal(world);
        // Until the next Show the label may still hold an older, longer text.
        return Math.Min(_text.Length, Label.CharacterAt(new Vector2(point.X, point.Y)));
    }

    // A letter with its marks, or an emoji, is one step.
    private int After(int place) =>
        place < _text.Length ? place + StringInfo.GetNextTextElementLength(_text.AsSpan(place)) : place;

    /// <summary>
    /// Steps can be measured forward only, so this walks from the start. With "a", then "e" and a
    /// separate accent, 3 gives 1; 0 gives 0.
    /// </summary>
    private int Before(int place)
    {
        var before = 0;
        for (var next = After(0); next < place; next = After(next))
            before = next;

        return before;
    }

    private string Hidden(int length)
    {
        if (_hidden.Length != length)
            _hidden = new string('*', length);

        return _hidden;
    }

    /// <summary>What of a text this field takes, at most so many characters.</summary>
    private string Cleaned(string text, int most)
    {
        // This pass only counts, so a text with nothing to drop comes back without a copy.
        var count = 0;
        var isClean = text.Length <= most;
        foreach (var c in text)
        {
            if (Takes(c, count))
                count++;
            else
                isClean = false;
        }

        if (isClean)
            return text;

        var taken = new StringBuilder(Math.Min(count, most));
        foreach (var c in text)
        {
            if (taken.Length < most && Takes(c, taken.Length))
                taken.Append(c);
        }

        if (taken.Length > 0 && char.IsHighSurrogate(taken[^1]))
            taken.Length--; // the limit fell between the halves of a character

        return taken.ToString();
    }

    /// <summary>
    /// The place counts characters taken so far, not those read: for Integer, "a-5" gives "-5" and
    /// "1-2" gives "12".
    /// </summary>
    private bool Takes(char c, int place) => Kind switch
    {
        InputKind.Integer => char.IsAsciiDigit(c) || (c == '-' && place == 0),
        _ => !char.IsControl(c) || (c == '\n' && ManyLines),
    };
}
