/*
 * Restarts the flinch clip and sets the end time from its length: 0.5 s begun at 12 s gives 12.5
 * s.
 */
using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

public sealed class AnimStateInjury(Agent agent) : OneClipState(agent, ActionType.Injury)
{
    private protected override void Start(AgentAction command)
    {
        var clip = Clips.GetInjuryAnim();
        Restart(clip, QuickFade);
        _endOfStateTime = TsTime.timeSinceLevelLoad + Anim.GetAnimationLength(clip);
        Board.MotionType = MotionType.Injury;
    }
}
