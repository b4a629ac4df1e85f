/*
 * Checks which fonts fill the slots of the font manager as the language changes. The settings
 * given to Start name four fonts for each of two languages, and ReloadFontResource must follow a
 * LanguageChange before the slots show the new choice. The Fonts property turns the slots into one
 * line of text to compare.
 */
using static Meridel.ResourceFontManager;

namespace Game.Tests;

public sealed class FontTests : BundleTest
{
    /// <summary>
    /// The language is static state, so the value found at construction is put back in Dispose.
    /// </summary>
    private readonly int _language = Language.LanguageType;

    public override void Dispose()
    {
        Language.LanguageChange(_language);
        base.Dispose();
    }

    private static string Fonts =>
        string.Join(" ", from slot in Enum.GetValues<FontType>() select Instance.GetFontByType(slot)?.Name ?? "none");

    [Fact]
    public void Each_language_has_its_fonts()
    {
        foreach (var font in new[] { "latin_bold", "latin_title", "latin_digits", "thai_text", "thai_bold" })
            Add($"font/game/font_{font}.ttf", ContentFile($"font/game/font_{font}.ttf"));

        Language.LanguageChange(2);
        Start("""
            { "type": "FontSetting",
              "m_English": { "m_Font_NO1": "Font_Latin_Text", "m_Font_NO2": "font_latin_bold",
                             "m_Font_NO3": "font_latin_title", "m_Font_NO4": "font_latin_digits" },
              "m_Thai": { "m_Font_NO1": "font_thai_text", "m_Font_NO2": "font_thai_bold",
                          "m_Font_NO3": "font_thai_bold", "m_Font_NO4": "font_missing" } }
            """);
        // The settings name four fonts, so the fifth slot stays empty and reads "none".
        Assert.Equal("font_latin_text font_latin_bold font_latin_title font_latin_digits none", Fonts);

        Language.LanguageChange(5);
        Manager.ReloadFontResource();
        ExpectError("Can not load font resource: font/game/font_missing.bundle");
        Assert.Equal("font_thai_text font_thai_bold font_thai_bold none none", Fonts);
        // Two slots share the bold font and so one bundle; the Latin bundles of the former
        // language are closed.
        Assert.Equal(["font/game/font_thai_bold.bundle", "font/game/font_thai_text.bundle"], OpenBundles);

        Language.LanguageChange(3); // it has none of its own
        Manager.ReloadFontResource();
        Assert.StartsWith("font_latin_text font_latin_bold", Fonts);
    }
}
