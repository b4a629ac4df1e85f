/*
 * Take turns a share into a number of letters, and Begin cuts the text there, working through the
 * tags found by the constructor. The last result is kept, so a new string is built only when the
 * number changes.
 */
using System.Text;
using System.Text.RegularExpressions;

namespace Meridel;

/// <summary>A text that appears letter by letter. Its tags are not typed: they come whole, and an open one is closed.</summary>
internal sealed partial class TypedText
{
    private readonly string _text;
    private readonly MatchCollection _tags;
    private readonly int _letters;
    private int _taken = -1;
    private string _shown = "";

    public TypedText(string text)
    {
        _text = text;
        _tags = Tags().Matches(text);
        _letters = text.Length;
        foreach (Match tag in _tags)
            _letters -= tag.Length;
    }

    /// <param name="share">Of the letters.</param>
    public string Take(float share)
    {
        // The small addition keeps a rounding error from costing a letter: 2.9995 counts as 3. The
        // clamp covers shares outside 0 to 1.
        var count = Math.Clamp((int)(_letters * share + 0.001f), 0, _letters);
        if (count != _taken)
        {
            _taken = count;
            _shown = count == _letters ? _text : Begin(count);
        }

        return _shown;
    }

    private string Begin(int letters)
    {
        var begin = new StringBuilder();
        // Enumerates from the newest name, so nested tags are closed from the inside out.
        var open = new Stack<string>();
        var at = 0;
        foreach (Match tag in _tags)
        {
            // A tag directly behind the last letter still comes along, as the distance then equals
            // the letters left.
            if (tag.Index - at > letters)
                break;

            letters -= tag.Index - at;
            begin.Append(_text, at, tag.Index + tag.Length - at);
            at = tag.Index + tag.Length;
            if (tag.Value[1] != '/')
                open.Push(tag.Groups[1].Value);
            else
                open.TryPop(out _);
        }

        begin.Append(_text, at, letters);
        foreach (var name in open)
            begin.Append($"</{name}>");

        return begin.ToString();
    }

    /// <summary>
    /// Other angle brackets count as letters. Group 1 is the bare name without its value, as the
    /// closing tag needs it.
    /// </summary>
    [GeneratedRegex("</?(b|i|size|color)(?:=[^>]*)?>")]
    private static partial Regex Tags();
}
