namespace Meridel;

/// <summary>What a script tells a unit's planner to do: to go somewhere, or to stop.</summary>
public sealed class AgentOrder(AgentOrder.EOrderType type)
{
    public enum EOrderType { None, Goto, StopMove }

    public EOrderType Type = type;
    public Vector3 Position;
    public Vector3 Direction;

    public AgentOrder() : this(EOrderType.None) { }
}
