using System.Text;

namespace Meridel.Content;

/// <summary>Each language must have fonts that can show its texts.</summary>
internal sealed class LanguageCheck(SourceAssets assets, Sources sources, Tables tables, Font[] defaultFonts, Faults faults)
{
    private const string Texts = "language/game/";

    private readonly ResourceFontManager _fonts = new();

    public void Run()
    {
        if (assets.Get<FontSetting>(sources.Find("font/game/fontsetting")) is { } setting)
            _fonts.InitializeFontSetting(setting);

        for (var language = 0; language < Language.LanguageFileName.Count; language++)
        {
            // The built-in texts have a column for each language. They are shown before its own fonts are there.
            CheckLetters("language/internal", 1 + language, language, []);

            CheckLetters(Texts + Language.LanguageFileName[language], 1, language, FontsOf(language));
        }
    }

    private void CheckLetters(string path, int column, int language, Font[] fonts)
    {
        if (fonts.Length + defaultFonts.Length == 0 || sources.Find(path) is not { } file)
            return;

        foreach (var (id, row) in tables.Find(file.Stem)?.GetData() ?? [])
        {
            var text = (string?)row.GetColData(column) ?? "";
            if (language == (int)Language.LanguageTypeCode.Arabic)
                text = Typography.ShapeArabic(text, marks: false, hinduDigits: false);

            var missing = string.Concat(
                text.EnumerateRunes().Where(letter => !Rune.IsControl(letter) && !CanShow(letter.Value, fonts)).Distinct());
            if (missing.Length > 0)
                faults.Add(OwnerOf(file, id, text), $"row {id}: no font has \"{missing}\" (the command \"content make font\" adds letters)");
        }
    }

    // A text that was taken from English is mended there.
    private SourceFile OwnerOf(SourceFile file, int id, string text)
    {
        var isGameText = file.Asset.StartsWith(Texts, StringComparison.Ordinal);
        var isEnglish = isGameText && tables.Find(Kind.Text.Place)?.GetRow(id)?.GetColData(1) as string == text;
        return isEnglish ? sources.Find(Texts + Kind.Text.Place)! : file;
    }

    // What a font lacks is taken from the default fonts.
    private bool CanShow(int letter, Font[] fonts) =>
        fonts.Length > 0 && Array.TrueForAll(fonts, font => font.Has(letter)) || Array.Exists(defaultFonts, font => font.Has(letter));

    // The fourth font is for digits alone.
    private Font[] FontsOf(int language) =>
        (_fonts.GetFontSettingByLanguageTypeCode(language) ?? _fonts.DefaultFontSetting) is { } names
            ? [.. new[] { names.m_Font_NO1, names.m_Font_NO2, names.m_Font_NO3 }
                .Select(name => assets.Get<Font>(sources.Find($"font/game/{name}")))
                .OfType<Font>()]
            : [];
}
