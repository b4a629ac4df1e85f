/*
 * Holds one text id with a column for each of thirteen languages, where SLanguageData has a single
 * text per id. CTableDataMng ties no table to this class, so its BuildRow does not make these
 * records, and a further language would need a property of its own here.
 */
namespace Meridel;

/// <summary>A built-in text in every language. It is there before the tables are.</summary>
public sealed class SLanguageInternalData
{
    public int IDTxt { get; private set; }
    public string ZhTxt { get; private set; }
    public string ZhtTxt { get; private set; }
    public string EnTxt { get; private set; }
    public string KoTxt { get; private set; }
    public string JpTxt { get; private set; }
    public string ThaTxt { get; private set; }
    public string SpTxt { get; private set; }
    public string PtTxt { get; private set; }
    public string RuTxt { get; private set; }
    public string FrTxt { get; private set; }
    public string GeTxt { get; private set; }
    public string ArTxt { get; private set; }
    public string ViTxt { get; private set; }
}
