/*
 * Numbers the ways of falling from 0, so Count equals 4.
 */
namespace Meridel;

/// <summary>How a unit falls.</summary>
public enum DeathType
{
    [AliasName("Default")] Default,
    [AliasName("Blown away")] Blow,
    [AliasName("Suicide")] Suicide,
    [AliasName("Burnt")] Burn,
    [AliasName("Invalid")] Count,
}
