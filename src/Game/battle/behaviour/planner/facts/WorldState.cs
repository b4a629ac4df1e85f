namespace Meridel;

/// <summary>Up to one fact for each key: what holds for a unit, or what an action or a step of the search asks for.</summary>
public sealed class WorldState
{
    internal const int KeyCount = (int)PropKey.Count;

    private readonly bool[] _propBitSet = new bool[KeyCount];

    /// <summary>By key. Only this class writes here.</summary>
    internal readonly WorldStateProp?[] _propState = new WorldStateProp?[KeyCount];

    /// <summary>What has hit the unit.</summary>
    internal GoapEventType Event => _propState[(int)PropKey.EventType]?.Event ?? GoapEventType.None;

    /// <summary>Whether a flag is set and true.</summary>
    internal bool Is(PropKey key) => _propState[(int)key] is { Bool: true };

    /// <summary>A unit at rest: it is where it should be, and nothing is going on.</summary>
    public void Initialize()
    {
        for (PropKey key = 0; key < PropKey.Count; key++)
            SetWsProperty(key, key == PropKey.AtTargetPos);

        SetWsProperty(PropKey.OrderType, AgentOrder.EOrderType.None);
        SetWsProperty(PropKey.EventType, GoapEventType.None);
    }

    public void SetWsProperty(PropKey key, bool value) => ForWriting(key)?.Set(value);
    public void SetWsProperty(PropKey key, int value) => ForWriting(key)?.Set(value);
    public void SetWsProperty(PropKey key, float value) => ForWriting(key)?.Set(value);
    public void SetWsProperty(PropKey key, Vector3 value) => ForWriting(key)?.Set(value);
    public void SetWsProperty(PropKey key, Agent? value) => ForWriting(key)?.Set(value);
    public void SetWsProperty(PropKey key, GoapEventType value) => ForWriting(key)?.Set(value);
    public void SetWsProperty(PropKey key, AgentOrder.EOrderType value) => ForWriting(key)?.Set(value);

    /// <summary>Stores a copy under the fact's own key.</summary>
    public void SetWsProperty(WorldStateProp? other)
    {
        if (other is null)
            return;

        var key = other.PropKey;
        switch (other.PropType)
        {
            case PropType.Bool: SetWsProperty(key, other.Bool); break;
            case PropType.Int: SetWsProperty(key, other.Int); break;
            case PropType.Float: SetWsProperty(key, other.Float); break;
            case PropType.Vector: SetWsProperty(key, other.Vector); break;
            case PropType.Agent: SetWsProperty(key, other.Agent); break;
            case PropType.Event: SetWsProperty(key, other.Event); break;
            case PropType.Order: SetWsProperty(key, other.Order); break;
            default: Repo.LogError($"Error in SetWSProperty {other.PropertyName}"); break;
        }
    }

    /// <summary>Lent until the key is written again.</summary>
    public WorldStateProp? GetWsProperty(PropKey key) => IsKey(key) ? _propState[(int)key] : null;

    /// <summary>Invalid for a key without a fact.</summary>
    public PropType GetWsPropertyType(PropKey key) => GetWsProperty(key)?.PropType ?? PropType.Invalid;

    public bool IsWsPropertySet(PropKey key) => IsKey(key) && _propBitSet[(int)key];

    /// <summary>By key: whether it has a fact. No copy.</summary>
    public bool[] GetPropBitSet() => _propBitSet;

    public void ResetWsProperty(PropKey key)
    {
        if (!IsKey(key))
            return;

        WorldStatePropFactory.Return(_propState[(int)key]);
        _propState[(int)key] = null;
        _propBitSet[(int)key] = false;
    }

    public void Reset()
    {
        for (var key = 0; key < KeyCount; key++)
        {
            if (_propState[key] is not null)
                ResetWsProperty((PropKey)key);
        }
    }

    public void CopyWorldState(WorldState otherState)
    {
        if (otherState == this)
            return;

        Reset();
        SetAll(otherState);
    }

    /// <summary>Takes over every fact of the other state and keeps the rest.</summary>
    internal void SetAll(WorldState other)
    {
        foreach (var prop in other._propState)
        {
            if (prop is not null)
                SetWsProperty(prop);
        }
    }

    /// <summary>Keys that only one of the two has, or with unequal values.</summary>
    public int GetNumWorldStateDifferences(WorldState otherState)
    {
        var count = 0;
        for (var key = 0; key < KeyCount; key++)
        {
            var theirs = otherState._propState[key];
            if (_propState[key] is { } ours ? !ours.Equals(theirs) : theirs is not null)
                count++;
        }

        return count;
    }

    /// <summary>Our facts as conditions: one that the other has with another value counts 1, one that it lacks 2.</summary>
    public int GetNumUnsatisfiedWorldStateProps(WorldState otherState)
    {
        var count = 0;
        for (var key = 0; key < KeyCount; key++)
        {
            if (_propState[key] is not { } condition)
                continue;

            if (otherState._propState[key] is not { } theirs)
                count += 2;
            else if (!condition.Equals(theirs))
                count++;
        }

        return count;
    }

    // Units write facts on every step, so a key keeps its object.
    private WorldStateProp? ForWriting(PropKey key)
    {
        if (!IsKey(key))
            return null;

        _propBitSet[(int)key] = true;
        if (_propState[(int)key] is not { } prop)
            return _propState[(int)key] = WorldStatePropFactory.Take(key);

        prop.Agent = null;
        prop.Time = TsTime.timeSinceLevelLoad;
        return prop;
    }

    private static bool IsKey(PropKey key)
    {
        if ((uint)key < KeyCount)
            return true;

        Repo.LogError($"World state not used: {(int)key} is no key");
        return false;
    }
}
