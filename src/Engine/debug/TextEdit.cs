using System.Globalization;

namespace Engine;

/// <summary>The line in a text field of the debug GUI. Which keys copy and paste is for the tool to say.</summary>
public sealed class TextEdit
{
    internal TextEdit(int id, string text)
    {
        Id = id;
        Text = text;
        From = To = text.Length;
    }

    public int Id { get; }

    public string Text { get; private set; }

    // The selection; the caret is at its second end.
    internal int From { get; private set; }
    internal int To { get; private set; }

    private int Low => Math.Min(From, To);
    private int High => Math.Max(From, To);

    // A letter with its marks, or an emoji, is one step.
    private int After => To + StringInfo.GetNextTextElementLength(Text.AsSpan(To));
    private int Before => To == 0 ? 0 : StringInfo.ParseCombiningCharacters(Text[..To])[^1];

    public void Copy()
    {
        if (From != To)
            App.Front!.Clipboard = Text[Low..High];
    }

    public void Paste() => Insert(App.Front!.Clipboard.ReplaceLineEndings(" "));

    public void SelectAll() => (From, To) = (0, Text.Length);

    /// <summary>Takes the text that the tool shows now, and returns what this frame's keys make of it.</summary>
    internal string ReadKeys(string text)
    {
        Text = text;
        From = Math.Min(From, text.Length);
        To = Math.Min(To, text.Length);

        if (Input.Typed.Length > 0)
            Insert(Input.Typed);

        if (Input.Pressed(Key.Backspace))
            Delete(Before);
        else if (Input.Pressed(Key.Delete))
            Delete(After);
        else if (Input.Pressed(Key.Left))
            From = To = Before;
        else if (Input.Pressed(Key.Right))
            From = To = After;

        return Text;
    }

    private void Delete(int upTo)
    {
        if (From == To)
            From = upTo;

        Insert("");
    }

    private void Insert(string added)
    {
        Text = Text[..Low] + added + Text[High..];
        From = To = Low + added.Length;
    }
}
