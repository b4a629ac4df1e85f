/*
 * Carries a commander's numbers and strings as plain data, which code outside the class can read
 * but not assign.
 */
namespace Meridel;

/// <summary>A commander.</summary>
public sealed class CCommanderInfo
{
    public int IDCommander { get; private set; }
    public int NameId { get; private set; }
    public int InfoId { get; private set; }
    public int PrologueId { get; private set; }
    public string AudioFile { get; private set; }
    public string WholeIcon { get; private set; }
    public string Icon { get; private set; }
}
