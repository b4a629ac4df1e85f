using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

/// <summary>A state that lasts as long as one clip.</summary>
public abstract class OneClipState(Agent agent, ActionType commandType) : CommandState(agent, commandType)
{
    /// <summary>Battle time.</summary>
    private protected float _endOfStateTime;

    /// <summary>Without a fade. The state ends just before the clip does, and at once when the clip is missing.</summary>
    private protected void PlayThrough(string? clip)
    {
        _endOfStateTime = 0;
        if (!Anim.HasAnimationState(clip))
            return;

        Anim.CrossFade(clip, 0, enterQueue: false, bIsPlayNow: true);
        _endOfStateTime = TsTime.timeSinceLevelLoad + Anim.GetAnimationLength(clip) * 0.99f;
    }

    public override void Update()
    {
        if (HasCome(_endOfStateTime))
            Release();
    }

    public override void OnDeactivate()
    {
        Board.MotionType = MotionType.None;
        base.OnDeactivate();
    }
}
