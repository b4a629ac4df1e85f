/*
 * Carries one row of "commandergroup", with the commanders as five separate id columns, so code
 * that wants them all has to name each property.
 */
namespace Meridel;

/// <summary>Five commanders that belong together.</summary>
public sealed class SCommanderGroup
{
    public int GroupId { get; private set; }
    public string Icon { get; private set; }
    public int NameId { get; private set; }
    public int CommanderId1 { get; private set; }
    public int CommanderId2 { get; private set; }
    public int CommanderId3 { get; private set; }
    public int CommanderId4 { get; private set; }
    public int CommanderId5 { get; private set; }
}
