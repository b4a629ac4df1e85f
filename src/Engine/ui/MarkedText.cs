/*
 * Splits a marked-up string into plain characters and a list of looks, each of which holds until
 * the next one starts. Read empties its lists, lets FindTags collect and pair the tags, then walks
 * them once, copying the text between paired ones and adding a look at each. TryReadTag and
 * TryReadColor decide what counts as a tag; what they refuse stays ordinary text. The working list
 * of tags is static, so calls of Read must not overlap, not even on different instances.
 */
using System.Globalization;

namespace Engine;

/// <summary>How the characters from <see cref="Start"/> on look.</summary>
internal struct TextLook
{
    public int Start;
    public bool Bold, Italic;

    /// <summary>0: the label's own.</summary>
    public int Size;

    /// <summary>Its own opacity multiplies with the label's.</summary>
    public Color? Color;
}

/// <summary>
/// The characters of a text without the tags b, i, size and color, and what these say. Players write such texts,
/// so whatever is unknown, left open or nested too deep shows as typed.
/// </summary>
internal sealed class MarkedText
{
    /// <summary>
    /// Text past MaxLength is cut off before tags are sought, so an opening tag whose partner lies
    /// beyond it shows as typed. MaxDepth sizes the stacks of both FindTags and Read.
    /// </summary>
    private const int MaxLength = 16384, MaxDepth = 16;
    /// <summary>
    /// The least size is 1 because 0 in a look means the label's own.
    /// </summary>
    private const int MinSize = 1, MaxSize = 200;

    private enum Kind { Bold, Italic, Size, Color }

    private struct Tag
    {
        public int Start, End; // the character after ">"
        public Kind Kind;
        public bool Closes, HasPartner;
        public int Size;
        public Color Color;
    }

    private static readonly GrowingArray<Tag> Tags = new();

    public readonly GrowingArray<char> Characters = new();

    /// <summary>In order of their start, the first at 0.</summary>
    public readonly GrowingArray<TextLook> Looks = new();

    public void Read(string text, bool rich)
    {
        Characters.Count = Looks.Count = Tags.Count = 0;
        Looks.Add() = default;

        var source = text.AsSpan(0, Math.Min(text.Length, MaxLength));
        if (rich)
            FindTags(source);

        Span<TextLook> outer = stackalloc TextLook[MaxDepth];
        var depth = 0;
        var from = 0;
        foreach (ref var tag in Tags.Span)
        {
            // Skipping the tag without moving "from" leaves its characters in the next stretch to
            // be appended.
            if (!tag.HasPartner)
                continue;

            Append(source[from..tag.Start]);
            from = tag.End;

            // Starting from the latest look makes nested tags add up: an i inside a b gives bold
            // italic.
            var look = Looks[Looks.Count - 1];
            if (tag.Closes)
            {
                // FindTags pairs tags only when they nest, so the stack is never empty here.
                look = outer[--depth];
            }
            else
            {
                outer[depth++] = look;
                switch (tag.Kind)
                {
                    case Kind.Bold:
                        look.Bold = true;
                        break;
                    case Kind.Italic:
                        look.Italic = true;
                        break;
                    case Kind.Size:
                        look.Size = tag.Size;
                        break;
                    case Kind.Color:
                        look.Color = tag.Color;
                        break;
                }
            }

            // Counted after Append, so this is an index into Characters, not into the source. A
            // plain "a" followed by a bold "xy" gives looks at 0, 1 and 3. Adjacent tags give
            // looks with the same start, of which the last one holds.
            look.Start = Characters.Count;
            Looks.Add() = look;
        }

        Append(source[from..]);
    }

    private void Append(ReadOnlySpan<char> characters)
    {
        foreach (var c in characters)
        {
            if (c != '\r')
                Characters.Add() = c;
        }
    }

    private static void FindTags(ReadOnlySpan<char> source)
    {
        Span<int> open = stackalloc int[MaxDepth]; // tags that wait for their partner
        var depth = 0;
        // After a refused "<" the search goes on one character later, so a real tag right behind a
        // stray bracket is still found.
        for (var at = source.IndexOf('<'); at >= 0 && at < source.Length; at++)
        {
            if (source[at] != '<' || !TryReadTag(source[at..], out var tag))
                continue;

            tag.Start = at;
            tag.End += at;
            // The loop's own step then lands on the character after the tag.
            at = tag.End - 1;
            if (!tag.Closes)
            {
                if (depth == MaxDepth)
                    continue;

                open[depth++] = Tags.Count;
            }
            else
            {
                var partner = depth - 1;
                // The stack holds indices into Tags, the innermost last. With b and i open, a
                // closing b moves partner from 1 to 0; depth becomes 0 and the i stays text.
                while (partner >= 0 && Tags[open[partner]].Kind != tag.Kind)
                    partner--;

                if (partner < 0)
                    continue;

                // Those opened since then stay without a partner.
                depth = partner;
                // The opening tag is changed inside the list, while this one is copied into it
                // below and needs its flag before that.
                Tags[open[partner]].HasPartner = tag.HasPartner = true;
            }

            Tags.Add() = tag;
        }
    }

    private static bool TryReadTag(ReadOnlySpan<char> source, out Tag tag)
    {
        const int LongestTag = 32;
        tag = default;
        // A ">" beyond the first 32 characters does not count, which also keeps a stray "<" from
        // searching all the remaining text.
        var end = source[..Math.Min(source.Length, LongestTag)].IndexOf('>');
        if (end < 0)
            return false;

        tag.End = end + 1;
        var name = source[1..end];
        tag.Closes = name.StartsWith('/');
        if (tag.Closes)
            name = name[1..];

        var equals = name.IndexOf('=');
        // Without "=" the value is empty, which size and color refuse further down.
        var value = equals < 0 ? default : name[(equals + 1)..].Trim("\"' ");
        if (equals >= 0)
            name = name[..equals];

        tag.Kind = name switch
        {
            "b" or "B" => Kind.Bold,
            "i" or "I" => Kind.Italic,
            _ when name.Equals("size", StringComparison.OrdinalIgnoreCase) => Kind.Size,
            _ when name.Equals("color", StringComparison.OrdinalIgnoreCase) => Kind.Color,
            _ => (Kind)(-1),
        };

        if (tag.Kind < 0)
            return false;

        if (tag.Closes || tag.Kind is Kind.Bold or Kind.Italic)
            return equals < 0;

        if (tag.Kind == Kind.Color)
            return TryReadColor(value, out tag.Color);

        // Fractions and numbers too large for an int are refused, but whole ones out of range are
        // clamped: 500 becomes 200 and -5 becomes 1.
        if (!int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out var size))
            return false;

        tag.Size = Math.Clamp(size, MinSize, MaxSize);
        return true;
    }

    /// <summary>"#rgb", "#rrggbb", "#rrggbbaa" or a common name.</summary>
    private static bool TryReadColor(ReadOnlySpan<char> text, out Color color)
    {
        color = default;
        if (!text.StartsWith('#'))
        {
            foreach (var (name, value) in NamedColors)
            {
                if (text.Equals(name, StringComparison.OrdinalIgnoreCase))
                {
                    color = FromBytes(value);
                    return true;
                }
            }

            return false;
        }

        text = text[1..];
        if (!uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var digits))
            return false;

        switch (text.Length)
        {
            case 3:
                // Doubles each digit: F80 is spread to 0F0800, times hexadecimal 11 gives FF8800,
                // and full opacity goes behind it.
                color = FromBytes((((digits & 0xF00) << 8 | (digits & 0xF0) << 4 | digits & 0xF) * 0x11) << 8 | 0xFF);
                return true;
            case 6:
                color = FromBytes(digits << 8 | 0xFF);
                return true;
            case 8:
                color = FromBytes(digits);
                return true;
            default:
                return false;
        }
    }

    private static Color FromBytes(uint rgba) =>
        new((rgba >> 24) / 255f, (rgba >> 16 & 255) / 255f, (rgba >> 8 & 255) / 255f, (rgba & 255) / 255f);

    /// <summary>
    /// One byte each for red, green, blue and opacity, in the order FromBytes unpacks them.
    /// </summary>
    private static readonly (string Name, uint Value)[] NamedColors =
    [
        ("white", 0xFFFFFFFF), ("black", 0x000000FF), ("grey", 0x808080FF), ("gray", 0x808080FF), ("silver", 0xC0C0C0FF),
        ("red", 0xFF0000FF), ("maroon", 0x800000FF), ("orange", 0xFFA500FF), ("brown", 0xA52A2AFF),
        ("yellow", 0xFFFF00FF), ("olive", 0x808000FF), ("lime", 0x00FF00FF), ("green", 0x008000FF),
        ("cyan", 0x00FFFFFF), ("teal", 0x008080FF), ("lightblue", 0xADD8E6FF), ("blue", 0x0000FFFF), ("navy", 0x000080FF),
        ("magenta", 0xFF00FFFF), ("purple", 0x800080FF),
    ];
}
