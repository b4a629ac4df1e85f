namespace Meridel;

/// <summary>Names the fonts of each language; those without an entry use the English ones.</summary>
public sealed class FontSetting : DataAsset
{
    public FontNameNode?
        m_English, m_Chinese, m_ChineseTraditional, m_Korean, m_Japanese, m_Thai, m_Spanish, m_Portuguese, m_Russian,
        m_French, m_German, m_Arabic, m_Vietnamese;
}

/// <summary>The four fonts of a language.</summary>
public sealed class FontNameNode
{
    public string m_Font_NO1 = "Font_1", m_Font_NO2 = "Font_2", m_Font_NO3 = "Font_3", m_Font_NO4 = "Font_4";
}
