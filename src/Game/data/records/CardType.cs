/*
 * Names the numbers found in a card's CardType; Count is one past the last kind, not a kind.
 */
namespace Meridel;

/// <summary>The kinds of card.</summary>
public static class CardType
{
    public const int Invalid = -1;
    public const int Human = 0;
    public const int Machine = 1;
    public const int Animal = 2;
    public const int Building = 3;
    public const int Skill = 4;
    public const int Buff = 5;
    public const int Count = 6;
}
