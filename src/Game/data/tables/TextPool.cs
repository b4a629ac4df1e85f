namespace Meridel;

/// <summary>
/// Lets equal cells share one text. A new text takes the place of another now and then, so the pool
/// never grows, and texts that occur once cost next to nothing.
/// </summary>
internal static class TextPool
{
    private static readonly (int Hash, string Text)[] Recent = new (int, string)[4096];

    /// <summary>The text without the blanks around it.</summary>
    public static string Share(ReadOnlySpan<char> text)
    {
        text = text.Trim();
        if (text.IsEmpty)
            return "";

        // The hash beside the text saves a look into memory that has long left the cache.
        var hash = string.GetHashCode(text);
        ref var place = ref Recent[hash & (Recent.Length - 1)];
        var known = place;
        if (known.Hash != hash || !text.SequenceEqual(known.Text))
            place = known = (hash, text.ToString());
        return known.Text;
    }
}
