using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

/// <summary>A state that lasts as long as one clip.</summary>
public abstract class OneClipState(Agent agent, ActionType commandType) : CommandState(agent, commandType)
{
    /// <summary>Battle time.</summary>
    private protected float EndOfStateTime;

    /// <summary>Without a fade. The state ends just before the clip does, and at once when the clip is missing.</summary>
    private protected void PlayThrough(string? clip)
    {
        EndOfStateTime = 0;
        if (!Anim.HasAnimationState(clip))
            return;

        Anim.CrossFade(clip, 0, enterQueue: false, bIsPlayNow: true);
        EndOfStateTime = TsTime.timeSinceLevelLoad + Anim.GetAnimationLength(clip) * 0.99f;
    }

    public override void Update()
    {
        if (HasCome(EndOfStateTime))
            Release();
    }

    public override void OnDeactivate()
    {
        Board.MotionType = MotionType.None;
        base.OnDeactivate();
    }
}
