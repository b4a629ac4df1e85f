/*
 * Checks how labels take text, font, side and size from their settings and the current language,
 * and how an input drops emoji. The constructor writes one small table per language before it
 * loads English, so the tests start from the same texts. They build labels with Text, switch the
 * language or the text, and read what is shown. The chosen language outlives a test, which is why
 * Dispose sets it back.
 */
using System.Text;
using FontSlot = Meridel.ResourceFontManager.FontType;

namespace Game.Tests;

public class UILabelTests : BundleTest
{
    private const int English = 2, German = 10, Arabic = 11;

    private readonly Node _root = new("Panel");

    public UILabelTests()
    {
        Start();
        SetTexts("en", "7\tOpen", "8\t<b>one</b>");
        SetTexts("ge", "7\tÖffnen", "8\t<b>eins</b>");
        SetTexts("ar", "7\t\u0627\u0628", "8\t<b>\u0627\u0628</b>");
        Language.LanguageChange(English);
        Language.ReloadLanguage();
    }

    public override void Dispose()
    {
        _root.DestroyNow();
        Language.LanguageChange(English);
        base.Dispose();
    }

    private static void SetTexts(string language, params string[] rows) => Write(
        $"language/game/text_{language}.bundle",
        ($"text_{language}.txt", Encoding.UTF8.GetBytes($"!IDTxt\tTxt\r\nint\tstring\r\n-\r\n{string.Join("\r\n", rows)}")));

    /// <summary>
    /// The node stays inactive until the id, the font slot and whatever prepare adds are in place,
    /// so the label first becomes active with its settings complete.
    /// </summary>
    private Label Text(int id, FontSlot slot, Action<UILabel>? prepare = null)
    {
        var node = new Node("Text", _root) { Active = false };
        var text = node.Add<Label>();
        var label = node.Add<UILabel>();
        (label.textID, label._fontType) = (id, slot);
        prepare?.Invoke(label);
        node.Active = true;
        return text;
    }

    [Fact]
    public void Labels_follow_the_language_with_text_and_font()
    {
        var tied = Text(7, FontSlot.NO1);
        var free = Text(7, FontSlot.NO1);
        free.Node.Get<UILabel>()!.text = "Bob";
        var kept = Text(7, FontSlot.Default);
        Assert.Equal(("Open", "Bob", "Open"), (tied.Text, free.Text, kept.Text));
        Assert.Same(ResourceFontManager.Instance.GetFontByType(FontSlot.NO1), tied.Style.Font);

        // Only the first label changes: text set by hand unties the second from id 7, and the
        // third, with the Default slot, keeps its English.
        LanguageChangeClass.Instance.LanguageChange(German);

        Assert.Equal(("Öffnen", "Bob", "Open"), (tied.Text, free.Text, kept.Text));
    }

    [Fact]
    public void Arabic_texts_are_joined_and_stand_on_the_right()
    {
        var text = Text(8, FontSlot.NO1);
        var side = text.Node.Add<AdapterLanguageText>();
        (side.leftObj, side.rightObj) = (new Node("left", _root), new Node("right", _root));
        text.Style = text.Style with { Align = TextAlign.Bottom };
        side.GetTextAnchor();

        LanguageChangeClass.Instance.LanguageChange(Arabic);
        Assert.Equal(Typography.ShapeArabic("\u0627\u0628", false, false), text.Text); // without its tags
        Assert.Equal((TextAlign.BottomRight, true, false), (text.Style.Align, side.rightObj.Active, side.leftObj.Active));

        // The way back does not restore the centred Bottom of before. The vertical part is kept
        // and the side follows the language, so it ends as BottomLeft, and the tags are shown
        // again.
        LanguageChangeClass.Instance.LanguageChange(English);
        Assert.Equal(("<b>one</b>", TextAlign.BottomLeft, true), (text.Text, text.Style.Align, side.leftObj.Active));
    }

    [Fact]
    public void A_long_text_gets_the_font_size_of_the_first_limit_that_holds_it()
    {
        AdapterUIText adapter = null!;
        var text = Text(0, FontSlot.NO1, label =>
        {
            label.Node.Get<Label>()!.Style = new TextStyle { Size = 40 };
            adapter = label.Node.Add<AdapterUIText>();
            adapter.isUsing = true;
        });
        // The cast cuts the fraction: a width of 85.4 would give limits of 85 and 86, of which
        // only the second holds the text. The longer text fits neither and has 30, the size of the
        // first limit and also the one that "Some" left behind.
        var width = (int)adapter.GetTextWidth("Some text");
        adapter.limitList = [new() { limitWidth = width, fontSize = 30 }, new() { limitWidth = width + 1, fontSize = 24 }];

        Assert.Equal((24, 30, 30), (SizeOf("Some text"), SizeOf("Some"), SizeOf("A longer text")));

        int SizeOf(string value)
        {
            text.Node.Get<UILabel>()!.text = value;
            return text.Style.Size;
        }
    }

    [Fact]
    public void Emoji_vanish_from_an_input()
    {
        var input = new Node("Input", _root).Add<TextInput>();
        input.Node.Add<FilterEmoji>();
        Frame();

        // This emoji takes two chars in a string, and both must go, or half a pair would remain
        // between the letters.
        input.Text = "a\U0001F600b";

        Assert.Equal("ab", input.Text);
    }
}
