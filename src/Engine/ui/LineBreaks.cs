namespace Engine;

/// <summary>Where a line of text may end.</summary>
internal static class LineBreaks
{
    private const string NeverFirst = "!%),.:;?]}¢°·’”‰′″›℃、。々〉》」』】〕〗〟ぁぃぅぇぉっゃゅょァィゥェォッャュョー！％），．：；？］｝～…—";
    private const string NeverLast = "([{£¥‘“‹〈《「『【〔〖（［｛＄￥";

    public static bool IsSpace(char c) =>
        c is ' ' or '\t' or '\u3000' or '\u200B' or (>= '\u2000' and <= '\u2006') or (>= '\u2008' and <= '\u200A');

    /// <summary>Whether a line may end after one character and the next begin with the other.</summary>
    public static bool Allows(char last, char first)
    {
        if (IsSpace(first))
            return false; // it hangs over the end

        if (IsSpace(last))
            return true;

        if (last is '-' or '\u2010' or '\u2013' or '\u00AD')
            return char.IsLetter(first);

        // Thai writes no spaces between words; a vowel that stands before its consonant opens a syllable at least.
        if (IsThai(last) && IsThai(first))
            return (IsThaiLeadingVowel(first) && !IsThaiLeadingVowel(last)) || last is 'ๆ' or 'ฯ';

        return (IsIdeograph(last) || IsIdeograph(first)) && !NeverFirst.Contains(first) && !NeverLast.Contains(last);
    }

    /// <summary>For a word longer than a line: whether it may be cut here.</summary>
    public static bool AllowsCut(char last, char first) =>
        !IsThaiLeadingVowel(last) && first is not ((>= '\u0E30' and <= '\u0E3A') or (>= '\u0E45' and <= '\u0E4E'));

    private static bool IsThai(char c) => c is >= '\u0E01' and <= '\u0E5B';

    private static bool IsThaiLeadingVowel(char c) => c is >= '\u0E40' and <= '\u0E44';

    private static bool IsIdeograph(char c) =>
        c is (>= '\u2E80' and <= '\uA4CF') or (>= '\uF900' and <= '\uFAFF') or (>= '\uFF00' and <= '\uFF60');
}
