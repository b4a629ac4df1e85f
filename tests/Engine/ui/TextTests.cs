/*
 * Checks how text is marked up, shaped, measured and broken into lines. The layout tests give a
 * text to TextLayout.SetText, then a style and a rectangle to Fit, and read the lines, glyphs or
 * size that come out; LinesOf turns the lines back into strings. Limits are mostly measured with
 * Typography.Width, so that the cases hold no widths of the font. Whatever measures or lays out
 * text first creates a TestUi, which puts the font into the project; the tests of markup and of
 * Arabic shaping alone work without it.
 */
namespace Engine.Tests;

public class TextTests
{
    /// <summary>
    /// Shared by the tests, which change it through with and so work on a copy.
    /// </summary>
    private static readonly TextStyle Plain = new() { Size = 20 };

    [Theory]
    [InlineData("one two three", "one two", "one two |three")]
    [InlineData("mm    mm", "mm", "mm    |mm")]                // spaces hang over the end
    [InlineData("mmmmmmmm", "mmm", "mmm|mmm|mm")]              // a word longer than the line
    [InlineData("mm-mm", "mm-", "mm-|mm")]
    [InlineData("first\n\nlast", "first", "first\n|\n|last")]
    [InlineData("战斗开始，请选", "战斗开始", "战斗开|始，请选")]  // no line begins with a comma
    [InlineData("มีผู้เล่นใหม่", "มีผู้เล่น", "มีผู้เล่น|ใหม่")] // a new syllable begins with its vowel
    public void Lines_end_where_the_script_allows_it(string text, string widest, string expected)
    {
        // Not used by name, but its constructor sets the project's font, so it has to come before
        // the measuring below.
        using var ui = new TestUi();
        var layout = new TextLayout();
        layout.SetText(text, Plain);
        // The limit is the width of the text that must just fit. In the first case "one two" fits,
        // and the space after it stays on that line without counting. The height of 0 drops no
        // line here.
        layout.Fit(Plain with { Wrap = true }, new Vector2(Typography.Width(widest, Plain), 0));

        // A line break belongs to the line it ends, so "first\n\nlast" gives three lines, the
        // middle one being only the break.
        Assert.Equal(expected, string.Join("|", LinesOf(layout)));
    }

    // Lines are given in reading order, as they are typed.
    [Theory]
    [InlineData("باب دار نور", "باب دار", "باب دار|نور")]
    [InlineData("باب دار نور", "باب", "باب|دار|نور")]
    [InlineData("باب باب\nab cd ab\nباب دار", "ab cd", "باب|باب|ab cd|ab|باب|دار")]
    [InlineData("باب Oak Keep دار", "باب Oak Kee", "باب|Oak Keep|دار")] // words from the left stay together
    [InlineData("ددددد", "دد", "دد|دد|د")]
    public void Arabic_begins_on_the_first_line(string text, string widest, string expected)
    {
        using var ui = new TestUi();
        var layout = new TextLayout();
        // The layout gets text that is already in display order, where the words typed first stand
        // last. It must still fill the first line with those: with room for two of three words,
        // the third one typed goes below.
        layout.SetText(Shaped(text), Plain);
        layout.Fit(Plain with { Wrap = true }, new Vector2(Typography.Width(Shaped(widest), Plain), 0));

        // Expected lines are shaped one by one, as the layout's lines are cut from a text shaped
        // as a whole. Trimming removes the space at a break, which may lie on either end of the
        // line.
        Assert.Equal(expected.Split('|').Select(Shaped), LinesOf(layout).Select(line => line.Trim()));

        static string Shaped(string typed) => Typography.ShapeArabic(typed, marks: false, hinduDigits: false);
    }

    /// <summary>
    /// The last column lists the looks as Describe writes them: the index in the shown text where a
    /// look begins, then b, i, size and colour. "0 2b 3" is plain from 0, bold from 2 and plain
    /// again from 3. Two looks may begin at the same index, as in "0 0b", when a tag opens before
    /// any character has been shown.
    /// </summary>
    [Theory]
    [InlineData("a <b>b</b> c", "a b c", "0 2b 3")]
    [InlineData("<B><i>x</i></B>", "x", "0 0b 0bi 1b 1")]
    [InlineData("<size=30>big</size>", "big", "0 0 30 3")]
    [InlineData("<size=999>x</size><size=-5>y</size>", "xy", "0 0 200 1 1 1 2")] // held to 1..200
    [InlineData("<color=#f80>x</color>", "x", "0 0 #FF8800 1")]
    [InlineData("<color=\"red\">x</color>", "x", "0 0 #FF0000 1")]
    [InlineData("<b>open", "<b>open", "0")]
    [InlineData("close</b>", "close</b>", "0")]
    [InlineData("<u>x</u> 1 < 2 <>", "<u>x</u> 1 < 2 <>", "0")]
    [InlineData("<b><i>x</b></i>", "<i>x</i>", "0 0b 4")] // wrongly nested: the inner one is open
    [InlineData("<color=nope>x</color>", "<color=nope>x</color>", "0")]
    [InlineData("<size=>x</size>", "<size=>x</size>", "0")]
    public void Rich_text_shows_what_it_does_not_understand(string source, string shown, string looks)
    {
        var text = new MarkedText();
        text.Read(source, rich: true);

        Assert.Equal(shown, text.Characters.Span.ToString());
        Assert.Equal(looks, string.Join(" ", text.Looks.Span.ToArray().Select(Describe)));

        static string Describe(TextLook look) =>
            $"{look.Start}{(look.Bold ? "b" : "")}{(look.Italic ? "i" : "")}{(look.Size > 0 ? $" {look.Size}" : "")}"
            + (look.Color is { } c ? $" #{(int)(c.R * 255):X2}{(int)(c.G * 255):X2}{(int)(c.B * 255):X2}" : "");
    }

    [Fact]
    public void Hostile_texts_are_cut_and_nested_only_so_deep()
    {
        var text = new MarkedText();
        // Of 17 nested tags 16 are understood. The one that goes too deep is shown as text,
        // together with one closing tag, which leaves "<b>x</b>".
        var deep = string.Concat(Enumerable.Repeat("<b>", 17)) + "x" + string.Concat(Enumerable.Repeat("</b>", 17));
        text.Read(deep, rich: true);
        Assert.Equal("<b>x</b>", text.Characters.Span.ToString());

        text.Read(new string('<', 100_000), rich: true);
        Assert.Equal(16384, text.Characters.Count);
    }

    [Fact]
    public void A_font_size_runs_from_ascent_to_descent()
    {
        using var ui = new TestUi();
        var label = TestUi.Element<Label>(ui.Root, 0, 0, 500, 10);
        label.Text = "A\nB\nC";
        label.Style = new TextStyle { Size = 20, LineSpacing = 1.5f, Wrap = true, Rich = true };
        Assert.Equal(80, label.PreferredSize.Y); // 20 and twice 30

        label.Text = "A <size=40>B</size>";
        // The largest run sets the height of its line, so 40 counts and not the 20 around it. A
        // single line takes no spacing, or this would be 60.
        Assert.Equal(40, label.PreferredSize.Y);
    }

    [Fact]
    public void Width_is_that_of_the_widest_line_and_grows_with_the_size()
    {
        using var ui = new TestUi();
        var m = Typography.Width("m", Plain);

        // The middle line is the widest, and the two spaces at its end do not count.
        Assert.Equal(3 * m, Typography.Width("m\nmmm  \nmm", Plain), 0.001f);
        Assert.Equal(6 * m, Typography.Width("mmm", Plain with { Size = 40 }), 0.001f);
        // The pair is set closer together than its two letters measured alone, so widths of single
        // letters cannot simply be added up.
        Assert.True(Typography.Width("AV", Plain) < Typography.Width("A", Plain) + Typography.Width("V", Plain));
    }

    [Theory]
    [InlineData(1000, 25, 25)]
    [InlineData(1000, 90, 40)] // the largest allowed
    [InlineData(10, 10, 12)]   // the smallest allowed
    public void Best_fit_takes_the_largest_size_that_lies_inside(float width, float height, float expected)
    {
        // The width of 1000 leaves the height to decide, and a single line is as high as its font
        // size: 25 gives 25. In the last case 12 is kept although it does not fit into 10.
        using var ui = new TestUi();
        var layout = new TextLayout();
        layout.SetText("Some words", Plain);

        layout.Fit(Plain with { BestFit = true, MinSize = 12, MaxSize = 40 }, new Vector2(width, height));

        Assert.Equal(expected, layout.FontSize);
    }

    [Theory]
    [InlineData("Incomprehensibilities")]
    [InlineData("\uFEE1\uFEFC\uFEB3\uFEE1\uFEFC\uFEB3\uFEE1\uFEFC\uFEB3")]
    public void Best_fit_makes_a_long_word_smaller_rather_than_cut_it(string word)
    {
        using var ui = new TestUi();
        var layout = new TextLayout();
        layout.SetText(word, Plain);
        var fitting = Plain with { BestFit = true, Wrap = true, MinSize = 12, MaxSize = 40 };

        // The width fits the word at size 20 with 1 to spare, while size 21 would need a twentieth
        // more. The height of 200 would allow larger letters on several lines, so the result shows
        // that the word is not broken to gain size.
        layout.Fit(fitting, new Vector2(Typography.Width(word, Plain) + 1, 200));

        Assert.Equal((20, 1), (layout.FontSize, layout.Lines.Length));
    }

    [Fact]
    public void Lines_below_the_rectangle_are_left_out()
    {
        using var ui = new TestUi();
        var layout = new TextLayout();
        layout.SetText("a\nb\nc", Plain);

        // Two lines take 40 of the 45, and a third would need 60.
        layout.Fit(Plain with { CutBelow = true }, new Vector2(100, 45));
        Assert.Equal(["a\n", "b\n"], LinesOf(layout));
        Assert.Equal(40, layout.Size.Y);

        layout.Fit(Plain with { CutBelow = true }, new Vector2(100, 5));
        Assert.Equal(["a\n"], LinesOf(layout)); // something always shows
    }

    /// <summary>
    /// Expected strings hold the joined letter forms in the order seen from left to right, so the
    /// letter read first comes last. Numbers and Latin words keep their own direction inside that:
    /// "12:30" is not reversed, but moves to the left of the word typed before it. Lines are turned
    /// one by one and keep their order.
    /// </summary>
    [Theory]
    [InlineData("سلام", "\uFEE1\uFEFC\uFEB3")]                       // seen, lam with alef, meem from the right
    [InlineData("باب", "\uFE8F\uFE8E\uFE91")]                         // alef does not join the next letter
    [InlineData("بَ", "\uFE8F")]                                      // without marks
    [InlineData("في 12:30", "12:30 \uFEF2\uFED3")]
    [InlineData("٣ (ب)", "(\uFE8F) 3")]                               // western digits, mirrored brackets
    [InlineData("ب Lv 5 ب", "\uFE8F Lv 5 \uFE8F")]
    [InlineData("Only Latin (1)", "Only Latin (1)")]
    [InlineData("ب\nا", "\uFE8F\n\uFE8D")]
    public void Arabic_is_joined_and_put_in_display_order(string logical, string display) =>
        Assert.Equal(display, Typography.ShapeArabic(logical, marks: false, hinduDigits: false));

    [Fact]
    public void Arabic_marks_stay_behind_their_letter_and_digits_can_be_hindu()
    {
        // The two letters change places, yet in the string the marks still follow the letter they
        // were typed after.
        Assert.Equal("\uFE8E\u064F\uFE91\u064E", Typography.ShapeArabic("ب\u064Eا\u064F", marks: true, hinduDigits: false));
        Assert.Equal("٢٠ \uFE8F", Typography.ShapeArabic("ب 20", marks: false, hinduDigits: true));
    }

    [Fact]
    public void A_missing_glyph_is_a_hollow_box()
    {
        using var ui = new TestUi();
        var layout = new TextLayout();

        layout.SetText("a\uE000\u200Bb", Plain);

        // The pairs tell whether a glyph has a font and whether it is the box. The character
        // without a glyph becomes the box, while the zero width space has neither font nor box but
        // keeps its entry, so glyphs and characters stay in step.
        Assert.Equal(
            [(true, false), (false, true), (false, false), (true, false)],
            layout.Glyphs.ToArray().Select(g => (g.Font is not null, g.Font is null && g.Number == ShapedGlyph.Box)));
    }

    [Fact]
    public void A_damaged_font_file_is_refused_by_name()
    {
        // Assert.Throws accepts exactly this exception type and no derived one, so the reader has
        // to turn whatever goes wrong into InvalidDataException.
        var error = Assert.Throws<InvalidDataException>(() => Font.FromFile("broken.ttf", [0, 1, 0, 0, 0, 200, 1, 2, 3]));
        Assert.Contains("broken.ttf", error.Message);
    }

    /// <summary>
    /// Gets the text of the lines back from their glyphs: it runs from the character of a line's
    /// first glyph to that of the first glyph after the line. This needs glyphs in the order of the
    /// characters, and at least one glyph in a line, which a lone line break provides.
    /// </summary>
    private static List<string> LinesOf(TextLayout layout)
    {
        var lines = new List<string>();
        for (var i = 0; i < layout.Lines.Length; i++)
        {
            var from = layout.Glyphs[layout.Lines[i].First].Character;
            var next = layout.Lines[i].First + layout.Lines[i].Count;
            // Only a line that holds the last glyph runs to the end of the text. When lines were
            // cut below, the next glyph still exists and ends the last line, so "b\n" does not
            // take in the "c".
            var to = next < layout.Glyphs.Length ? layout.Glyphs[next].Character : layout.Characters.Length;
            lines.Add(layout.Characters[from..to].ToString());
        }

        return lines;
    }
}
