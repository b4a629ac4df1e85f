/*
 * Makes a unit's state machine, which has no states until Initialize runs.
 */
namespace Meridel;

public static class AnimFsmFactory
{
    public static AnimFsm Create(Agent agent) => new AnimFsmMonster(agent);
}
