using static Meridel.Language.LanguageTypeCode;

namespace Meridel;

/// <summary>The player's language and its texts.</summary>
public static class Language
{
    public enum LanguageTypeCode
    {
        Chinese, ChineseTraditional, English, Korean, Japanese, Thai, Spanish,
        Portuguese, Russian, French, German, Arabic, Vietnamese,
    }

    public delegate void LoadedCallBack();

    /// <summary>Every text before the table is there. Labels know it, and ask again once it is.</summary>
    public const string emptyStr = "文本数据表尚未加载，无法在此UI元素中使用文本ID!";

    private const string SettingKey = "LanguageType";

    // By code. The name is a text of its own; the system's language counts at the first start.
    private static readonly (LanguageTypeCode Code, string Tag, string File, int Name, string System)[] Languages =
    [
        (Chinese, "ZH-CN", "text_zh", 13496, "zh"),
        (ChineseTraditional, "ZH-TW", "text_zht", 13497, ""),
        (English, "EN", "text_en", 13498, "en"),
        (Korean, "KO", "text_ko", 13499, "ko"),
        (Japanese, "JA", "text_jp", 13500, "ja"),
        (Thai, "TH", "text_tha", 13501, "th"),
        (Spanish, "ES", "text_sp", 13502, "es"),
        (Portuguese, "PT", "text_pt", 13503, "pt"),
        (Russian, "RU", "text_ru", 13504, "ru"),
        (French, "FR", "text_fr", 13505, "fr"),
        (German, "DE", "text_ge", 13506, "de"),
        (Arabic, "AR", "text_ar", 13507, "ar"),
        (Vietnamese, "VIT", "text_vi", 13635, "vi"),
    ];

    private static Dictionary<int, Row>? _dictionary;

    /// <summary>Raised whenever the texts are new.</summary>
    public static event LoadedCallBack? onLanguageLoaded;

    /// <summary>By language: the text that names it, and the file that has its texts.</summary>
    public static List<int> LanguageTypeName { get; } = [.. Array.ConvertAll(Languages, l => l.Name)];
    public static List<string> LanguageFileName { get; } = [.. Array.ConvertAll(Languages, l => l.File)];

    /// <summary>A LanguageTypeCode.</summary>
    public static int LANG_VER { get; private set; }
    public static int LanguageType => LANG_VER;
    public static int LanguageTypeServer => LANG_VER;

    /// <summary>The language as servers know it.</summary>
    public static string LanguageToSimpleStr => Languages[LANG_VER].Tag;
    public static string CurrentLanguageFileName => Languages[LANG_VER].File;

    public static bool IsArabic() => LANG_VER == (int)Arabic;

    /// <summary>The text of this id; empty when the language lacks it.</summary>
    public static string String(int nId)
    {
        if (_dictionary is null)
            return emptyStr;

        return _dictionary.TryGetValue(nId, out var row) && row.GetStructData() is SLanguageData text ? text.Txt : "";
    }

    /// <summary>Takes the player's choice; at the first start the system's language becomes it.</summary>
    public static void ReadLanguageSetting()
    {
        LANG_VER = ChosenLanguage();
        if (!Settings.Has(SettingKey))
            Settings.Set(SettingKey, LANG_VER);
    }

    /// <summary>Texts and fonts stay: whoever changes the language loads them.</summary>
    public static void LanguageChange(int type)
    {
        LANG_VER = Known(type);
        Settings.Set(SettingKey, LANG_VER);
    }

    /// <summary>Reads the texts of the language anew. They are there when this returns.</summary>
    public static void ReloadLanguage()
    {
        ResourceLoadManager.Instance.LoadLanguage().MoveNext();
        InitData();
    }

    /// <summary>Takes over the loaded texts.</summary>
    public static void InitData()
    {
        _dictionary = CTableDataMng.GetData(ENUM_TABLE_TYPE.ENUM_TABLE_LANGUAGE);
        onLanguageLoaded?.Invoke();
    }

    /// <summary>The text as it is displayed. Shaped always, or, with the second argument, in an Arabic game alone.</summary>
    public static string ForceChangeArabic(string txt, bool IsInArabic) =>
        IsInArabic && !IsArabic() ? txt : Typography.ShapeArabic(txt, marks: false, hinduDigits: false);

    public static string GetTimeZone()
    {
        try
        {
            return TimeZoneInfo.Local.StandardName;
        }
        catch (Exception)
        {
            return "";
        }
    }

    /// <summary>The player's choice, or what suits the system.</summary>
    internal static int ChosenLanguage() => Known(Settings.Get(SettingKey, SystemLanguage()));

    private static int Known(int type) => (uint)type < (uint)Languages.Length ? type : (int)English;

    private static int SystemLanguage()
    {
        if (Device.Language == "zh" && Device.Region is "TW" or "HK" or "MO")
            return (int)ChineseTraditional;

        return Known(Array.FindIndex(Languages, l => l.System == Device.Language));
    }
}
