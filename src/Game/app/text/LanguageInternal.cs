/*
 * Looks up texts by id in a small table whose rows hold one column per language. InitData fixes
 * the language and loads the table, and has to run before String; ReleaseData drops the table
 * again. A language chosen later shows in these texts only after another InitData.
 */
namespace Meridel;

/// <summary>The texts of the first screens, which need them before any bundle can be opened.</summary>
public static class LanguageInternal
{
    /// <summary>
    /// Null before a successful InitData and after ReleaseData; String takes that as not loaded.
    /// </summary>
    private static Dictionary<int, Row>? m_TextDict;
    private static int m_CurLanguageCode = (int)Language.LanguageTypeCode.English;

    public static void InitData(byte[]? languageData)
    {
        if (languageData is null)
        {
            Repo.LogError("Internal language data is null!");
            return;
        }

        // Set before the table is created, so it holds the new language even when the loading
        // fails and m_TextDict stays as it was.
        m_CurLanguageCode = ReadLanguageSetting();
        if (DataTableManager.Instance.CreateTableByData("TextInternal", typeof(SLanguageInternalData), languageData) is { } table)
            m_TextDict = table.GetData();
        else
            Repo.LogError("Can not load internal language data table!");
    }

    /// <summary>Stores nothing.</summary>
    public static int ReadLanguageSetting() => Language.ChosenLanguage();

    public static string String(int nId)
    {
        if (m_TextDict is null)
        {
            Repo.LogError("Internal language text is not loaded yet!");
            return "";
        }

        // An unknown id gives an empty text without a log entry; only a missing table is logged.
        return m_TextDict.TryGetValue(nId, out var row) && row.GetStructData() is SLanguageInternalData text ? InLanguage(text) : "";
    }

    public static void ReleaseData() => m_TextDict = null;

    /// <summary>
    /// English has no case of its own: it takes the last one, as would any code not listed.
    /// </summary>
    private static string InLanguage(SLanguageInternalData text) => (Language.LanguageTypeCode)m_CurLanguageCode switch
    {
        Language.LanguageTypeCode.Chinese => text.ZhTxt,
        Language.LanguageTypeCode.ChineseTraditional => text.ZhtTxt,
        Language.LanguageTypeCode.Korean => text.KoTxt,
        Language.LanguageTypeCode.Japanese => text.JpTxt,
        Language.LanguageTypeCode.Thai => text.ThaTxt,
        Language.LanguageTypeCode.Spanish => text.SpTxt,
        Language.LanguageTypeCode.Portuguese => text.PtTxt,
        Language.LanguageTypeCode.Russian => text.RuTxt,
        Language.LanguageTypeCode.French => text.FrTxt,
        Language.LanguageTypeCode.German => text.GeTxt,
        Language.LanguageTypeCode.Arabic => text.ArTxt,
        Language.LanguageTypeCode.Vietnamese => text.ViTxt,
        _ => text.EnTxt,
    };
}
