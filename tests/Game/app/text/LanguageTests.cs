/*
 * Checks which language is chosen, how texts are looked up by number and how they are shaped for
 * display. The tests write a setting or load a small table made in memory, call the matching read
 * or init method, and compare what the static Language classes then return. Language is shared by
 * the tests, so Dispose sets language 2 again and a test that subscribes to its event also
 * unsubscribes.
 */
using System.Text;

namespace Game.Tests;

public sealed class LanguageTests : IDisposable
{
    private const string Alef = "\u0627\u0628"; // two letters that join

    private readonly TestWorld _world = new();

    public void Dispose()
    {
        Language.LanguageChange(2);
        _world.Dispose();
    }

    /// <summary>
    /// Builds a tab-separated table with a row of names, a row of types and a separator row before
    /// the data. Loading alone isn't enough for the tests: Language.InitData follows each time.
    /// </summary>
    private static void Load(params string[] rows)
    {
        var table = $"!IDTxt\tTxt\r\nint\tstring\r\n-\r\n{string.Join("\r\n", rows)}";
        DataTableManager.Instance.LoadTable("text", Encoding.UTF8.GetBytes(table));
    }

    [Theory]
    [InlineData(7, "PT", "text_pt")]
    [InlineData(12, "VIT", "text_vi")]
    [InlineData(99, "EN", "text_en")]
    [InlineData(-1, "EN", "text_en")]
    public void The_stored_choice_holds_and_an_unknown_one_is_English(int stored, string tag, string file)
    {
        // The fallback affects the running game but not the setting: 99 gives English and is still
        // stored as 99.
        Settings.Set("LanguageType", stored);

        Language.ReadLanguageSetting();

        Assert.Equal((tag, file), (Language.LanguageToSimpleStr, Language.CurrentLanguageFileName));
        Assert.Equal(stored, Settings.Get("LanguageType", 0));
    }

    [Fact]
    public void The_first_start_keeps_the_language_of_the_system()
    {
        Language.ReadLanguageSetting();

        // With nothing stored, Get would return -1, so equality shows that the detected language
        // was written.
        Assert.Equal(Language.LanguageType, Settings.Get("LanguageType", -1));
    }

    [Fact]
    public void Labels_are_asked_again_when_the_texts_are_new()
    {
        string? shown = null;
        void Show() => shown = Language.String(7);
        Language.onLanguageLoaded += Show;

        Load("7\tOpen", "8\tClose");
        // InitData raises the event, and the handler asks again for text 7. A number without a
        // row, such as 9, gives an empty text.
        Language.InitData();
        Assert.Equal("Open", shown);
        Assert.Equal("", Language.String(9));

        Load("7\tÖffnen");
        Language.InitData();
        Assert.Equal("Öffnen", shown);
        Language.onLanguageLoaded -= Show;
    }

    [Fact]
    public void Arabic_is_joined_always_or_in_an_Arabic_game()
    {
        Language.LanguageChange(2);
        // IsInArabic: false joins the letters in any language; true does so when the game itself
        // runs in Arabic, which is number 11.
        Assert.NotEqual(Alef, Language.ForceChangeArabic(Alef, IsInArabic: false));
        Assert.Equal(Alef, Language.ForceChangeArabic(Alef, IsInArabic: true));

        Language.LanguageChange(11);
        Assert.NotEqual(Alef, Language.ForceChangeArabic(Alef, IsInArabic: true));
    }

    [Theory]
    [InlineData(0, "ended")]
    [InlineData(59, "#59s")]
    [InlineData(60, "#1m")]
    [InlineData(3725, "#1h#2m#5s")]
    [InlineData(86400, "#1d")]
    public void A_remaining_time_names_the_units_that_it_has(int seconds, string expected)
    {
        // The unit names are texts too, so they must be loaded first. Units of zero are left out:
        // 3725 is 3600 + 120 + 5, but 86400 shows just the day.
        Load("10007\td", "10008\th", "10009\tm", "10010\ts", "10011\tended");
        Language.InitData();

        Assert.Equal(expected, GlobalFun.FormatRemainingTime(seconds, "#", ""));
    }

    [Fact]
    public void The_first_screens_have_texts_of_their_own()
    {
        const string columns = "ZhTxt ZhtTxt EnTxt KoTxt JpTxt ThaTxt SpTxt PtTxt RuTxt FrTxt GeTxt ArTxt ViTxt";
        var types = string.Join('\t', Enumerable.Repeat("string", 13));
        // Each text is its column name plus "!", so the result tells which column was read.
        // Counting from 0, language 10 is GeTxt.
        var texts = string.Join('\t', columns.Split(' ').Select(name => name + "!"));
        Settings.Set("LanguageType", 10);

        LanguageInternal.InitData(Encoding.UTF8.GetBytes($"!IDTxt\t{columns.Replace(' ', '\t')}\r\nint\t{types}\r\n-\r\n10008\t{texts}"));
        Assert.Equal("GeTxt!", LanguageInternal.String(10008));
        Assert.Equal("", LanguageInternal.String(1));

        // After the release a lookup gives an empty text and logs an error, whereas the unknown
        // number 1 above gave one without an error.
        LanguageInternal.ReleaseData();
        Assert.Equal("", LanguageInternal.String(10008));
        _world.ExpectError("Internal language text is not loaded yet!");
    }
}
