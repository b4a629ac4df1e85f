/*
 * Carries one row of "effecttooltips"; SuffixText and PrefixText are numbers, not the words
 * themselves, and three switches accompany them.
 */
namespace Meridel;

/// <summary>How the screens describe an effect.</summary>
public sealed class SEffectTooltips
{
    public int IDEffect { get; set; }
    public int SuffixText { get; set; }
    public int PrefixText { get; set; }
    public bool Formula { get; set; }
    public bool IgnoreSign { get; set; }
    public bool ShowNumber { get; set; }
    public int ShowDataType { get; set; }
}
