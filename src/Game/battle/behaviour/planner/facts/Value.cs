/*
 * Gives each kind of fact value a small mutable class of its own. The common base has no members,
 * so a holder of a Value must test for the concrete class to read it. ToString gives the bare
 * value, and numbers and vectors do not depend on the system's culture.
 */
using System.Globalization;

namespace Meridel;

/// <summary>A value of a fact in a box of its own, for scripts.</summary>
public class Value;

public sealed class ValueAgent(Agent? agent) : Value
{
    public Agent? Agent = agent;

    /// <summary>
    /// No agent and an agent without a name both give empty text.
    /// </summary>
    public override string ToString() => Agent?.Name ?? "";
}

public sealed class ValueBool(bool value) : Value
{
    public bool Bool = value;

    public override string ToString() => Bool.ToString();
}

public sealed class ValueEvent(GoapEventType value) : Value
{
    public GoapEventType GoapEvent = value;

    public override string ToString() => GoapEvent.ToString();
}

public sealed class ValueFloat(float value) : Value
{
    public float Float = value;

    /// <summary>
    /// 1.5 becomes "1.5" even where the system's culture writes a decimal comma.
    /// </summary>
    public override string ToString() => Float.ToString(CultureInfo.InvariantCulture);
}

public sealed class ValueInt(int value) : Value
{
    public int Int = value;

    public override string ToString() => Int.ToString(CultureInfo.InvariantCulture);
}

public sealed class ValueOrder(AgentOrder.EOrderType value) : Value
{
    public AgentOrder.EOrderType Order = value;

    public override string ToString() => Order.ToString();
}

public sealed class ValueVector(Vector3 value) : Value
{
    public Vector3 Vector = value;

    /// <summary>
    /// The null format keeps the default number format; only the culture is fixed.
    /// </summary>
    public override string ToString() => Vector.ToString(null, CultureInfo.InvariantCulture);
}
