/*
 * Carries one row of "guiddata", where a step names another by id in NextGuideID, so the sequence
 * is set by the data and not by this class.
 */
namespace Meridel;

/// <summary>A step of the tutorial.</summary>
public sealed class SGuideData
{
    public int IDGuide { get; private set; }
    public int SpriteType { get; private set; }
    public int IDtext { get; private set; }
    public int GuideType { get; private set; }
    public string Window { get; private set; }
    public string Control { get; private set; }
    public int Parameter0 { get; private set; }
    public int Parameter1 { get; private set; }
    public int Parameter2 { get; private set; }
    public int NextGuideID { get; private set; }
}
