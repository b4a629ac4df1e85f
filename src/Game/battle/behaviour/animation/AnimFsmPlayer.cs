namespace Meridel;

/// <summary>For a unit that a script steers by direction: it also takes move commands.</summary>
public sealed class AnimFsmPlayer(Agent agent) : AnimFsm(agent)
{
    private protected override AnimState[] MakeStates(Agent unit) =>
        [.. AnimFsmMonster.StatesOfEveryUnit(unit), new AnimStateMove(unit)];
}
