namespace Meridel;

/// <summary>Hands out orders and takes them back, the longest unused first.</summary>
public static class AgentOrderFactory
{
    public static readonly List<AgentOrder> InAction = [];
    public static readonly Queue<AgentOrder> UnusedOrders = new();

    public static AgentOrder Create(AgentOrder.EOrderType type)
    {
        var order = UnusedOrders.TryDequeue(out var spare) ? spare : new AgentOrder();
        order.Type = type;
        order.Position = Vector3.Zero;
        order.Direction = Vector3.Zero;
        InAction.Add(order);
        return order;
    }

    /// <summary>One that a script made itself, or gives a second time, stays the script's.</summary>
    public static void Return(AgentOrder order)
    {
        if (InAction.Remove(order))
            UnusedOrders.Enqueue(order);
    }
}
