/*
 * Carries one row of "stagedata" as plain values, from the files that make up the battle to its
 * texts and rewards.
 */
namespace Meridel;

/// <summary>The place and rules of a battle.</summary>
public sealed class SStageData
{
    public int StageId { get; set; }
    /// <summary>
    /// The property hides the class of the same name inside this one, so code added here has to
    /// write Meridel.StageType to reach the constants.
    /// </summary>
    public int StageType { get; set; } // see the class StageType
    public string SceneFile { get; set; } // also names the play area
    public string DataFile { get; set; } // names the layout
    public string ScriptFile { get; set; }
    public int NameId { get; set; }
    public int DescId { get; set; }
    public int TipsId { get; set; }
    public int RuleId { get; set; }
    public int Difficulty { get; set; }
    public int MiniLevel { get; set; }
    /// <summary>
    /// Experience has a column for each outcome, win, loss and draw, while the card, diamond and
    /// gold rewards have no such split.
    /// </summary>
    public int WinRewardExp { get; set; }
    public int FailedRewardExp { get; set; }
    public int DrawRewardExp { get; set; }
    public int RewardCardId { get; set; }
    public int RewardCardCount { get; set; }
    public int RewardDiamond { get; set; }
    public int RewardGold { get; set; }
    public int PrevStage { get; set; }
    public string BGImage { get; set; }
    public int IsUseCardGroup { get; set; }
    public string NStartCondition { get; set; }
    public int ChapterType { get; set; }
}
