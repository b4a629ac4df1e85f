/*
 * Pins how a world state stores facts under 18 keys, measures its distance from another state and
 * borrows its facts from a shared pool. Each test builds fresh states, writes through
 * SetWsProperty and reads back through the getters or the two counting methods. The pool belongs
 * to the static WorldStatePropFactory and outlives a test, so its size is compared only with a
 * count taken earlier in the same test.
 */
namespace Game.Tests;

public sealed class WorldStateTests : TestGame
{
    [Fact]
    public void A_unit_at_rest_has_every_key_and_only_stands_where_it_should()
    {
        var state = new WorldState();
        // Both facts set here must be gone afterwards: Initialize overwrites what a state already
        // holds and does not just fill the gaps.
        state.SetWsProperty(PropKey.InFrz, true);
        state.SetWsProperty(PropKey.EventType, GoapEventType.Died);

        state.Initialize();

        Assert.Equal(18, state.GetPropBitSet().Count(isSet => isSet));
        Assert.Equal([PropKey.AtTargetPos], Enumerable.Range(0, 18).Select(key => (PropKey)key).Where(state.Is));
        Assert.Equal(GoapEventType.None, state.GetWsProperty(PropKey.EventType)!.GetEvent());
        Assert.Equal(PropType.Order, state.GetWsPropertyType(PropKey.OrderType));
    }

    /// <summary>
    /// The condition wants InBorn to be false. A state without the key scores 2 unsatisfied, more
    /// than the 1 for the wrong value, while the difference count is 1 for both and the same from
    /// either side.
    /// </summary>
    [Theory]
    [InlineData(null, 2, 1)]
    [InlineData(true, 1, 1)]
    [InlineData(false, 0, 0)]
    public void A_missing_fact_counts_twice_as_a_condition_and_once_as_a_difference(bool? held, int unsatisfied, int differences)
    {
        var (condition, state) = (new WorldState(), new WorldState());
        condition.SetWsProperty(PropKey.InBorn, false);
        if (held is { } value)
            state.SetWsProperty(PropKey.InBorn, value);

        Assert.Equal(unsatisfied, condition.GetNumUnsatisfiedWorldStateProps(state));
        Assert.Equal(differences, condition.GetNumWorldStateDifferences(state));
        Assert.Equal(differences, state.GetNumWorldStateDifferences(condition));
    }

    [Fact]
    public void Facts_are_equal_by_type_and_value()
    {
        // The key takes no part in equality; only type and value do.
        Assert.True(WorldStatePropFactory.Create(PropKey.InBorn, true) == WorldStatePropFactory.Create(PropKey.Follow, true));
        // Vectors are compared with a tolerance that lets 1e-6 pass but not 1e-4, while plain
        // floats must match exactly.
        Assert.True(new WorldStateProp(Vector3.Zero) == new WorldStateProp(new Vector3(1e-6f, 0, 0)));
        Assert.True(new WorldStateProp(Vector3.Zero) != new WorldStateProp(new Vector3(1e-4f, 0, 0)));
        Assert.True(new WorldStateProp(0f) != new WorldStateProp(1e-6f));
        Assert.True(new WorldStateProp(0) != new WorldStateProp(GoapEventType.None));
        Assert.True(new WorldStateProp(false) != null);
    }

    [Fact]
    public void A_copy_has_facts_of_its_own_and_none_from_before()
    {
        var (state, copy) = (new WorldState(), new WorldState());
        state.SetWsProperty(PropKey.OrderType, AgentOrder.EOrderType.StopMove);
        state.SetWsProperty(PropKey.Idling, new Vector3(1, 2, 3));
        state.SetWsProperty(PropKey.InBlock, 7);
        state.SetWsProperty(PropKey.InDodge, 0.5f);
        copy.SetWsProperty(PropKey.Charge, true);

        copy.CopyWorldState(state);
        Assert.Equal(0, copy.GetNumWorldStateDifferences(state));
        // If the copy shared its fact objects with the source, this write would show up in the
        // copy as Goto.
        state.SetWsProperty(PropKey.OrderType, AgentOrder.EOrderType.Goto);

        Assert.Equal("StopMove", copy.GetWsProperty(PropKey.OrderType)!.PropertyValue);
        Assert.False(copy.IsWsPropertySet(PropKey.Charge));
    }

    [Fact]
    public void A_fact_goes_back_to_the_pool_once()
    {
        var state = new WorldState();
        state.SetWsProperty(PropKey.Charge, true);
        var (fact, unused) = (state.GetWsProperty(PropKey.Charge)!, WorldStatePropFactory.UnusedPropsCount);

        // Overwriting a set key leaves the pool at its size. Reset then gives back one fact, and
        // returning that same object again adds nothing; counted twice, it could be handed to two
        // owners.
        state.SetWsProperty(PropKey.Charge, false);
        Assert.Equal(unused, WorldStatePropFactory.UnusedPropsCount);
        state.Reset();
        WorldStatePropFactory.Return(fact);

        Assert.Equal(unused + 1, WorldStatePropFactory.UnusedPropsCount);
        Assert.Equal(PropKey.Invalid, fact.PropKey);
        Assert.False(state.IsWsPropertySet(PropKey.Charge));
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(18)]
    public void A_key_out_of_range_is_refused(int key)
    {
        var state = new WorldState();

        state.SetWsProperty((PropKey)key, true);
        Assert.Null(state.GetWsProperty((PropKey)key));

        // One line is expected for the write and one for the read.
        ExpectError($"{key} is no key");
        ExpectError($"{key} is no key");
        Assert.DoesNotContain(true, state.GetPropBitSet());
    }

    [Fact]
    public void A_fact_without_a_type_is_not_stored()
    {
        var state = new WorldState();

        // The constructor takes a bool, but the initializer runs after it and leaves the fact with
        // a key and no valid type.
        state.SetWsProperty(new WorldStateProp(true) { PropKey = PropKey.Follow, PropType = PropType.Invalid });

        ExpectError("Error in SetWSProperty Follow");
        Assert.False(state.IsWsPropertySet(PropKey.Follow));
    }
}
