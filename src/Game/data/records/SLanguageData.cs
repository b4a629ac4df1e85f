namespace Meridel;

/// <summary>A text of the current language.</summary>
public sealed class SLanguageData
{
    public int IDTxt { get; private set; }
    public string Txt { get; private set; }
}
