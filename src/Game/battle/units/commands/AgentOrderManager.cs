using static Meridel.AgentOrder;

namespace Meridel;

/// <summary>Turns orders into the facts and wishes that a unit's goals read.</summary>
public sealed class AgentOrderManager(Agent agent)
{
    private const float Stretch = 5; // metres

    private Agent? _agent = agent;

    /// <summary>Some metres along that direction, from where the unit stands.</summary>
    public void CreateOrderGoto(Vector3 dir)
    {
        var order = AgentOrderFactory.Create(EOrderType.Goto);
        order.Direction = dir;
        if (_agent is not null)
            order.Position = Mathfx.NodicalPos(_agent.Position, _agent.Position + dir, Stretch);

        OrderAdd(order);
    }

    public void CreateOrderStop() => OrderAdd(AgentOrderFactory.Create(EOrderType.StopMove));

    /// <summary>The order is back in the factory afterwards.</summary>
    public void OrderAdd(AgentOrder order)
    {
        if (order.Type is not (EOrderType.Goto or EOrderType.StopMove))
            Repo.LogError("Invalid order type.");
        else if (_agent is not null)
            Apply(order, _agent);

        AgentOrderFactory.Return(order);
    }

    /// <summary>The manager is not used afterwards.</summary>
    public void Release() => _agent = null;

    private static void Apply(AgentOrder order, Agent unit)
    {
        // A building would never arrive, and not shoot again.
        if (order.Type == EOrderType.Goto && !unit.MoveableObject)
            return;

        if (order.Type == EOrderType.StopMove)
        {
            unit.WorldState.SetWsProperty(PropKey.AtTargetPos, true);
            unit.BlackBoard.DesiredPosition = unit.Position;
        }
        else
        {
            unit.WorldState.SetWsProperty(PropKey.AtTargetPos, false);
            unit.BlackBoard.DesiredPosition = order.Position;
            unit.BlackBoard.DesiredDirection = order.Direction;
        }

        unit.WorldState.SetWsProperty(PropKey.OrderType, order.Type);
    }
}
