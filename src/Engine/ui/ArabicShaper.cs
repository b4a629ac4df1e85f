using System.Text;

namespace Engine;

/// <summary>
/// Turns Arabic text, which is stored in reading order, into the joined letters as they stand from left to right.
/// Numbers and words in other scripts keep their own direction.
/// </summary>
internal static class ArabicShaper
{
    private enum Side : byte { Neutral, Left, Right, Number }

    /// <summary>
    /// A letter with its shapes: alone, at the end, at the beginning and in the middle of a joined group, one after the
    /// other from <see cref="Alone"/> on. Letters with two shapes join only the letter before them.
    /// </summary>
    private readonly record struct Letter(char Plain, char Alone, int Shapes);

    private static readonly Letter[] Letters =
    [
        new('\u0621', '\uFE80', 1), new('\u0622', '\uFE81', 2), new('\u0623', '\uFE83', 2), new('\u0624', '\uFE85', 2),
        new('\u0625', '\uFE87', 2), new('\u0626', '\uFE89', 4), new('\u0627', '\uFE8D', 2), new('\u0628', '\uFE8F', 4),
        new('\u0629', '\uFE93', 2), new('\u062A', '\uFE95', 4), new('\u062B', '\uFE99', 4), new('\u062C', '\uFE9D', 4),
        new('\u062D', '\uFEA1', 4), new('\u062E', '\uFEA5', 4), new('\u062F', '\uFEA9', 2), new('\u0630', '\uFEAB', 2),
        new('\u0631', '\uFEAD', 2), new('\u0632', '\uFEAF', 2), new('\u0633', '\uFEB1', 4), new('\u0634', '\uFEB5', 4),
        new('\u0635', '\uFEB9', 4), new('\u0636', '\uFEBD', 4), new('\u0637', '\uFEC1', 4), new('\u0638', '\uFEC5', 4),
        new('\u0639', '\uFEC9', 4), new('\u063A', '\uFECD', 4), new('\u0641', '\uFED1', 4), new('\u0642', '\uFED5', 4),
        new('\u0643', '\uFED9', 4), new('\u0644', '\uFEDD', 4), new('\u0645', '\uFEE1', 4), new('\u0646', '\uFEE5', 4),
        new('\u0647', '\uFEE9', 4), new('\u0648', '\uFEED', 2), new('\u0649', '\uFEEF', 2), new('\u064A', '\uFEF1', 4),
        // Persian and Urdu
        new('\u0679', '\uFB66', 4), new('\u067E', '\uFB56', 4), new('\u0686', '\uFB7A', 4), new('\u0688', '\uFB88', 2),
        new('\u0691', '\uFB8C', 2), new('\u0698', '\uFB8A', 2), new('\u06A9', '\uFB8E', 4), new('\u06AF', '\uFB92', 4),
        new('\u06BA', '\uFB9E', 2), new('\u06BE', '\uFBAA', 4), new('\u06C1', '\uFBA6', 4), new('\u06CC', '\uFBFC', 4),
        new('\u06D2', '\uFBAE', 2),
    ];

    private const char Lam = '\u0644', Stretch = '\u0640';

    public static string Shape(string text, bool marks, bool hinduDigits)
    {
        var display = new StringBuilder(text.Length);
        var rest = text.AsSpan();
        while (true)
        {
            var end = rest.IndexOf('\n');
            ShapeLine(end < 0 ? rest : rest[..end], marks, hinduDigits, display);
            if (end < 0)
                return display.ToString();

            display.Append('\n');
            rest = rest[(end + 1)..];
        }
    }

    /// <summary>Only shaped text has the letters' own shapes in it.</summary>
    public static bool IsShaped(ReadOnlySpan<char> text)
    {
        // The library's search for a range makes garbage until it is fully compiled.
        foreach (var c in text)
        {
            if (c is >= '\uFE80' and <= '\uFEFC' or >= '\uFB56' and <= '\uFBFF')
                return true;
        }

        return false;
    }

    public static bool RunsFromLeft(char c) => SideOf(c) is Side.Left or Side.Number;

    private static void ShapeLine(ReadOnlySpan<char> source, bool marks, bool hinduDigits, StringBuilder display)
    {
        var line = Join(source, marks, hinduDigits);
        var sides = new Side[line.Length];
        if (FindSides(line, sides))
            AppendFromLeft(line, sides, display);
        else
            display.Append(line);
    }

    /// <summary>Gives each letter the shape that its neighbours ask for, still in reading order.</summary>
    private static ReadOnlySpan<char> Join(ReadOnlySpan<char> source, bool marks, bool hinduDigits)
    {
        var joined = new char[source.Length];
        var count = 0;
        var reaches = false; // the letter before stretches out to this one
        for (var i = 0; i < source.Length; i++)
        {
            var c = source[i];
            if (IsMark(c))
            {
                if (marks)
                    joined[count++] = c;

                continue;
            }

            if (Find(c) is not { } letter)
            {
                reaches = c == Stretch;
                joined[count++] = WithDigits(c, hinduDigits);
                continue;
            }

            var next = i + 1;
            while (next < source.Length && IsMark(source[next]))
                next++;

            var follower = next < source.Length ? source[next] : '\0';
            if (c == Lam && AlefWithLam(follower) is var pair and not '\0')
            {
                joined[count++] = (char)(pair + (reaches ? 1 : 0));
                for (var mark = i + 1; marks && mark < next; mark++)
                    joined[count++] = source[mark];

                i = next;
                reaches = false;
                continue;
            }

            var reachesOn = letter.Shapes == 4 && (follower == Stretch || Find(follower) is { Shapes: > 1 });
            var shape = (reaches && letter.Shapes > 1 ? 1 : 0) + (reachesOn ? 2 : 0);
            joined[count++] = (char)(letter.Alone + shape);
            reaches = reachesOn;
        }

        return joined.AsSpan(0, count);
    }

    /// <summary>Says to which side each character's text runs. False when the line has no Arabic.</summary>
    private static bool FindSides(ReadOnlySpan<char> line, Span<Side> sides)
    {
        var hasArabic = false;
        for (var i = 0; i < line.Length; i++)
        {
            sides[i] = IsMark(line[i]) && i > 0 ? sides[i - 1] : SideOf(line[i]);
            hasArabic |= sides[i] == Side.Right;
        }

        if (!hasArabic)
            return false;

        // Signs inside or beside a number belong to it: 1,250 12:30 50%
        for (var i = 0; i < line.Length; i++)
        {
            if (sides[i] != Side.Neutral)
                continue;

            var after = i > 0 && sides[i - 1] == Side.Number;
            var before = i + 1 < line.Length && sides[i + 1] == Side.Number;
            var isSeparator = line[i] is '.' or ',' or ':' or '/' or '+' or '-';
            var isUnit = line[i] is '%' or '$' or '€' or '#';
            if (isSeparator && after && before || isUnit && (after || before))
                sides[i] = Side.Number;
        }

        // A number after a word from the left is part of that text: "Lv 5".
        var strong = Side.Right;
        for (var i = 0; i < line.Length; i++)
        {
            if (sides[i] is Side.Left or Side.Right)
                strong = sides[i];
            else if (sides[i] == Side.Number && strong == Side.Left)
                sides[i] = Side.Left;
        }

        // What lies between two texts from the left belongs to them, all else to the Arabic.
        for (var i = 0; i < line.Length; i++)
        {
            if (sides[i] != Side.Neutral)
                continue;

            var end = i;
            while (end < line.Length && sides[end] == Side.Neutral)
                end++;

            var inside = i > 0 && sides[i - 1] == Side.Left && end < line.Length && sides[end] == Side.Left;
            sides[i..end].Fill(inside ? Side.Left : Side.Right);
            i = end - 1;
        }

        return true;
    }

    private static void AppendFromLeft(ReadOnlySpan<char> line, ReadOnlySpan<Side> sides, StringBuilder display)
    {
        for (var end = line.Length; end > 0;)
        {
            var start = end - 1;
            if (sides[start] == Side.Right)
            {
                while (start > 0 && IsMark(line[start]))
                    start--; // marks stay behind their letter

                display.Append(Mirrored(line[start])).Append(line[(start + 1)..end]);
            }
            else
            {
                while (start > 0 && sides[start - 1] != Side.Right)
                    start--;

                display.Append(line[start..end]);
            }

            end = start;
        }
    }

    private static Side SideOf(char c) => c switch
    {
        >= '0' and <= '9' or >= '\u0660' and <= '\u0669' => Side.Number,
        >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFC' => Side.Right,
        _ when char.IsLetter(c) || char.IsSurrogate(c) => Side.Left,
        _ => Side.Neutral,
    };

    private static Letter? Find(char c)
    {
        if (c is < '\u0621' or > '\u06D2')
            return null;

        foreach (var letter in Letters)
        {
            if (letter.Plain == c)
                return letter;
        }

        return null;
    }

    /// <summary>Lam and alef are one letter; the shape after it is the joined one.</summary>
    private static char AlefWithLam(char alef) => alef switch
    {
        '\u0622' => '\uFEF5',
        '\u0623' => '\uFEF7',
        '\u0625' => '\uFEF9',
        '\u0627' => '\uFEFB',
        _ => '\0',
    };

    private static bool IsMark(char c) =>
        c is (>= '\u0610' and <= '\u061A') or (>= '\u064B' and <= '\u065F') or '\u0670' or (>= '\u06D6' and <= '\u06DC')
            or (>= '\u06DF' and <= '\u06E4') or '\u06E7' or '\u06E8' or (>= '\u06EA' and <= '\u06ED');

    private static char WithDigits(char c, bool hindu) => c switch
    {
        >= '0' and <= '9' when hindu => (char)(c - '0' + '\u0660'),
        >= '\u0660' and <= '\u0669' when !hindu => (char)(c - '\u0660' + '0'),
        _ => c,
    };

    private static char Mirrored(char c) => c switch
    {
        '(' => ')',
        ')' => '(',
        '[' => ']',
        ']' => '[',
        '{' => '}',
        '}' => '{',
        '<' => '>',
        '>' => '<',
        '«' => '»',
        '»' => '«',
        _ => c,
    };
}
