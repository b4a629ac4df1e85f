/*
 * Stores one value with its type, its key and the time of its last write, as WorldState keeps it
 * for each key. Set writes the value's field and As then records the type, both in place, so that
 * one object can serve many writes. Equality looks at type and value, and WorldState builds on it
 * to count differences and unmet conditions.
 */
using System.Globalization;

namespace Meridel;

/// <summary>One fact. Only the field that its type names means anything.</summary>
public sealed class WorldStateProp
{
    /// <summary>
    /// Squared, so vectors less than 0.00001 apart count as equal.
    /// </summary>
    private const float SameVectorSqr = 1e-10f;

    /// <summary>Invalid while the fact lies in the pool.</summary>
    public PropKey PropKey;
    /// <summary>
    /// Changes along with the value in Set. Writing a value field directly leaves the type as it
    /// was.
    /// </summary>
    public PropType PropType;

    /// <summary>Battle time of the last write.</summary>
    public float Time;
    public bool Bool;
    public int Int;
    public float Float;
    public Vector3 Vector;
    /// <summary>
    /// WorldState clears this before it writes the key again, so that an overwritten fact does not
    /// keep an old agent in memory.
    /// </summary>
    public Agent? Agent;
    public GoapEventType Event;
    public AgentOrder.EOrderType Order;

    /// <summary>
    /// The constructors leave PropKey at its default, which is Idling, and Time at 0; whoever
    /// creates the fact has to set them.
    /// </summary>
    public WorldStateProp(bool value) => Set(value);
    /// <summary>
    /// PropKey is still Idling at this point, so the type becomes Int even if the key is set to
    /// EventType or OrderType afterwards.
    /// </summary>
    public WorldStateProp(int value) => Set(value);
    public WorldStateProp(float value) => Set(value);
    public WorldStateProp(Vector3 value) => Set(value);
    public WorldStateProp(Agent? value) => Set(value);
    public WorldStateProp(GoapEventType value) => Set(value);
    public WorldStateProp(AgentOrder.EOrderType value) => Set(value);

    /// <summary>
    /// The getters do not check the type: one that does not match PropType returns whatever its
    /// field last held, or the default.
    /// </summary>
    public bool GetBool() => Bool;
    public int GetInt() => Int;
    public float GetFloat() => Float;
    public Vector3 GetVector() => Vector;
    public Agent? GetAgent() => Agent;
    public GoapEventType GetEvent() => Event;
    public AgentOrder.EOrderType GetOrder() => Order;

    public string PropertyName => PropKey.ToString();

    /// <summary>
    /// A missing agent and an invalid type both give empty text.
    /// </summary>
    public string PropertyValue => PropType switch
    {
        PropType.Bool => Bool.ToString(),
        PropType.Int => Int.ToString(CultureInfo.InvariantCulture),
        PropType.Float => Float.ToString(CultureInfo.InvariantCulture),
        PropType.Vector => Vector.ToString(null, CultureInfo.InvariantCulture),
        PropType.Agent => Agent?.Name ?? "",
        PropType.Event => Event.ToString(),
        PropType.Order => Order.ToString(),
        _ => "",
    };

    /// <summary>Type and value count; key and time do not.</summary>
    public override bool Equals(object? obj) => obj is WorldStateProp other && other.PropType == PropType && PropType switch
    {
        PropType.Bool => Bool == other.Bool,
        PropType.Int => Int == other.Int,
        PropType.Float => Float == other.Float,
        PropType.Vector => Vector3.DistanceSquared(Vector, other.Vector) < SameVectorSqr,
        PropType.Agent => Agent.OrNull() == other.Agent.OrNull(),
        PropType.Event => Event == other.Event,
        PropType.Order => Order == other.Order,
        _ => false,
    };

    // Vectors that are nearly the same are equal, so the value can have no share in it.
    public override int GetHashCode() => (int)PropType;

    /// <summary>
    /// Two nulls are equal, and a null on one side only is unequal without a call on it.
    /// </summary>
    public static bool operator ==(WorldStateProp? left, WorldStateProp? right) =>
        ReferenceEquals(left, right) || left is not null && left.Equals(right);

    public static bool operator !=(WorldStateProp? left, WorldStateProp? right) => !(left == right);

    /// <summary>
    /// Each overload overwrites only its own field. After Set(true) and then Set(2.5f), Bool is
    /// still true, but Equals and PropertyValue go by Float.
    /// </summary>
    internal WorldStateProp Set(bool value) { Bool = value; return As(PropType.Bool); }
    internal WorldStateProp Set(float value) { Float = value; return As(PropType.Float); }
    internal WorldStateProp Set(Vector3 value) { Vector = value; return As(PropType.Vector); }
    internal WorldStateProp Set(Agent? value) { Agent = value; return As(PropType.Agent); }
    internal WorldStateProp Set(GoapEventType value) { Event = value; return As(PropType.Event); }
    internal WorldStateProp Set(AgentOrder.EOrderType value) { Order = value; return As(PropType.Order); }

    // To scripts the members of an enumeration are numbers.
    internal WorldStateProp Set(int value)
    {
        Int = value;
        // The key must be set before the number is written, as it decides the type: under
        // EventType, 3 is stored as the event Knockback, and under Charge as the Int 3. The casts
        // do not check that the number names a member.
        return PropKey switch
        {
            PropKey.EventType => Set((GoapEventType)value),
            PropKey.OrderType => Set((AgentOrder.EOrderType)value),
            _ => As(PropType.Int),
        };
    }

    /// <summary>
    /// Returns the fact itself, so that a Set can be used as an expression.
    /// </summary>
    private WorldStateProp As(PropType type)
    {
        PropType = type;
        return this;
    }
}
