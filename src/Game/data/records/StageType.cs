/*
 * Names the numbers that SStageData.StageType holds, as plain int constants that compare with it
 * without a cast. The values skip 10 and 11, so a loop over the range would meet numbers without a
 * name.
 */
namespace Meridel;

/// <summary>The kinds of stage and battle.</summary>
public static class StageType
{
    public const int Invalid = -1;
    public const int Sports = 0;
    public const int PastimePVP = 1;
    public const int PastimePVE = 2;
    public const int Sports2V2 = 3;
    public const int Encounter = 4;
    public const int Championship = 5;
    public const int Story = 6;
    public const int Challenge = 7;
    public const int Duel = 8;
    public const int TwelveWins = 9;
    public const int FriendBattle = 12;
    public const int ArmyGroupBattle = 13;
}
