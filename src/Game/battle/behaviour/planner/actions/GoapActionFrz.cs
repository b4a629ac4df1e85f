/*
 * Sends the Frz command and clears InFrz when the step ends.
 */
namespace Meridel;

public sealed class GoapActionFrz(Agent agent) : TableAction(GoapActionType.Frz, agent);
