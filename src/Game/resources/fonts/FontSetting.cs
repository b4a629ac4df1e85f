namespace Meridel;

/// <summary>Names the fonts of each language.</summary>
public sealed class FontSetting : DataAsset
{
    public FontNameNode
        m_English = new(), m_Chinese = new(), m_ChineseTraditional = new(), m_Korean = new(), m_Japanese = new(),
        m_Thai = new(), m_Spanish = new(), m_Portuguese = new(), m_Russian = new(), m_French = new(), m_German = new(),
        m_Arabic = new(), m_Vietnamese = new();
}

/// <summary>The four fonts of a language.</summary>
public sealed class FontNameNode
{
    public string m_Font_NO1 = "Font_1", m_Font_NO2 = "Font_2", m_Font_NO3 = "Font_3", m_Font_NO4 = "Font_4";
}
