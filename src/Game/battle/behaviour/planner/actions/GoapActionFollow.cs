namespace Meridel;

/// <summary>A hireling walks to its slot behind its master.</summary>
public sealed class GoapActionFollow(Agent agent) : WalkingAction(GoapActionType.Follow, agent)
{
    private protected override AgentActionGoTo.EFollwType Pace => Board.FollowType;

    private protected override void Begin() => WalkTo(Board.DesiredPosition);

    protected override void Update()
    {
        base.Update();
        if (!Hireling.DealFollowType(Agent))
        {
            Facts.SetWsProperty(PropKey.Follow, false);
            return;
        }

        Chase(Board.DesiredPosition);

        // Another pace needs no other path.
        if (_action.Command is AgentActionGoTo goTo)
            goTo.FollowType = Pace;
    }
}
