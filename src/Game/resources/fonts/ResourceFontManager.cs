/*
 * Keeps two things apart: which font names each language has, and the fonts now loaded into the
 * slots. ResourceBundleManager hands over the names with InitializeFontSetting, looks up those of
 * the current language and brings each font with AddFontByType. On a change of language it calls
 * ReleaseFont first; the names survive that, so they need not be read again.
 */
using static Meridel.Language.LanguageTypeCode;

namespace Meridel;

/// <summary>The fonts of the current language: four slots, of which each label names one.</summary>
public sealed class ResourceFontManager
{
    public enum FontType
    {
        /// <summary>
        /// The values serve as indexes into m_Fonts, 0 to 3.
        /// </summary>
        NO1, NO2, NO3, NO4,

        /// <summary>No slot: the label keeps its own font.</summary>
        Default,
    }

    private readonly Dictionary<int, FontNameNode> m_FontSettings = [];
    /// <summary>
    /// Default is 4 and so gives the length. A new slot must stand before it, or it would have no
    /// place in the array.
    /// </summary>
    private readonly Font?[] m_Fonts = new Font?[(int)FontType.Default];

    public static ResourceFontManager Instance { get; } = new();

    public int FontTypeCount => m_Fonts.Length;

    public FontNameNode? DefaultFontSetting => GetFontSettingByLanguageTypeCode((int)English);

    /// <summary>The bundle manager brings the fonts.</summary>
    public void StartUp() { }

    public void ShutDown()
    {
        ReleaseFontSetting();
        ReleaseFont();
    }

    public bool InitializeFontSetting(FontSetting fontSetting)
    {
        // Without this a second call would throw, since Add does not accept a language that is
        // already there.
        ReleaseFontSetting();
        Add(Chinese, fontSetting.m_Chinese);
        Add(ChineseTraditional, fontSetting.m_ChineseTraditional);
        Add(English, fontSetting.m_English);
        Add(Korean, fontSetting.m_Korean);
        Add(Japanese, fontSetting.m_Japanese);
        Add(Thai, fontSetting.m_Thai);
        Add(Spanish, fontSetting.m_Spanish);
        Add(Portuguese, fontSetting.m_Portuguese);
        Add(Russian, fontSetting.m_Russian);
        Add(French, fontSetting.m_French);
        Add(German, fontSetting.m_German);
        Add(Arabic, fontSetting.m_Arabic);
        Add(Vietnamese, fontSetting.m_Vietnamese);
        return true;
    }

    public void ReleaseFontSetting() => m_FontSettings.Clear();

    /// <summary>
    /// Null for a language without an entry; ReloadFontResource then turns to DefaultFontSetting,
    /// which is null too when English has none.
    /// </summary>
    public FontNameNode? GetFontSettingByLanguageTypeCode(int code) => m_FontSettings.GetValueOrDefault(code);

    /// <summary>Fills an empty slot.</summary>
    public bool AddFontByType(FontType type, Font font)
    {
        if (type >= FontType.Default)
        {
            Repo.LogError("Can not add default font!");
            return false;
        }

        // A filled slot keeps its font and the new one is turned down, so whoever wants to replace
        // a font empties the slot first.
        if (m_Fonts[(int)type] is not null)
        {
            Repo.LogError("Font already exist by type: " + type);
            return false;
        }

        m_Fonts[(int)type] = font;
        return true;
    }

    /// <summary>
    /// Null means either Default or a slot that is still empty, for instance after its font failed
    /// to load.
    /// </summary>
    public Font? GetFontByType(FontType type) => type < FontType.Default ? m_Fonts[(int)type] : null;

    /// <summary>The engine frees the font once no label shows it.</summary>
    public bool RemoveFontByType(FontType type)
    {
        if (type >= FontType.Default)
        {
            Repo.LogError("No default font to remove!");
            return false;
        }

        var wasFilled = m_Fonts[(int)type] is not null;
        m_Fonts[(int)type] = null;
        return wasFilled;
    }

    public void ReleaseFont() => Array.Clear(m_Fonts);

    private void Add(Language.LanguageTypeCode language, FontNameNode? fonts)
    {
        // A language left out of the setting gets no entry rather than an empty one, which is what
        // lets the lookup fall back to English.
        if (fonts is not null)
            m_FontSettings.Add((int)language, fonts);
    }
}
