/*
 * Checks how a unit walks toward `BlackBoard.Destination`: how long its searched stretches are,
 * and what it does when they fail or its way is shut. The constructor wraps
 * `PathfindingAgent.SetDestination` in a script that adds the offset from the unit to each
 * requested point to `_asked`, then calls the original, so walking itself is unchanged. Tests
 * place obstacles, set a destination and advance the battle, then read `_asked`, the position or
 * the animation states.
 */
namespace Whole.Tests;

public sealed class GoToTests : UnitBehaviour
{
    /// <summary>From the unit to the end of each stretch that it has asked for.</summary>
    private readonly List<Vector3> _asked = [];

    public GoToTests()
    {
        LuaManager.SharedEnv["noteStretch"] = ScriptValue.From<Action<Vector3>>(_asked.Add);
        Own.Run("""
            ScriptOverrides.Set('PathfindingAgent.SetDestination', function(path, to)
              G.noteStretch(to - path.Node.Position)
              ScriptOverrides.Original('PathfindingAgent.SetDestination', path, to)
            end)
            """);
    }

    [Fact]
    public void A_long_way_is_searched_five_metres_at_a_time()
    {
        var unit = Stand(0, Pikeman, 0, 15);

        unit.BlackBoard.Destination = new Vector3(0, 0, -15);
        Run(5.5f); // 11 m, and a stretch every 3 m

        // The first stretch is asked for at the start and the next after 3, 6 and 9 m, which makes
        // four, with room for one more.
        Assert.InRange(_asked.Count, 4, 5);
        Assert.All(_asked, stretch => Assert.Equal(5, stretch.Length(), 0.001f));
    }

    [Theory]
    [InlineData(new float[0], 0)]
    [InlineData(new[] { 1.5f }, -1)]
    [InlineData(new[] { -1.5f }, 1)]
    [InlineData(new[] { -1.5f, 1.5f }, null)]
    public void The_fourth_failure_in_a_row_leads_to_a_free_side_or_back(float[] towersAt, int? side)
    {
        foreach (var x in towersAt)
            Stand(0, Watchtower, x, 0);

        var unit = Stand(0, Pikeman);
        unit.BlackBoard.Destination = new Vector3(0, 0, -15);
        Frame();
        var (state, path) = ((AnimStateGoTo)unit.AnimFsm.CurrentState!, unit.NavGridAgent!);
        // Drops the search made on setting out, so that indexes 0 to 3 are the answers to the four
        // failures below.
        _asked.Clear();

        for (var i = 0; i < 4; i++)
        {
            path.Stop();
            path.m_cMoveStucked!();
            state.Update();
        }

        Assert.All(_asked[..3], stretch => Assert.Equal(-5, stretch.Z, 0.01f));
        // With both sides blocked the fourth stretch goes back, toward positive Z. Otherwise it
        // goes sideways, and the next line checks which side if only one is free.
        Assert.InRange(side is null ? _asked[3].Z : MathF.Abs(_asked[3].X), 1.5f, side is null ? 2 : 3);
        Assert.True(side is null or 0 || side == Math.Sign(_asked[3].X));
    }

    [Theory]
    [InlineData(8.3f, 23.5f)]
    [InlineData(-8.9f, 23.9f)]
    [InlineData(8.9f, -23.9f)]
    [InlineData(-8.3f, -23.5f)]
    public void No_corner_of_the_stage_traps_a_unit_that_is_born_there(float x, float z)
    {
        var unit = Stand(0, Pikeman, x, z);

        unit.BlackBoard.Destination = Vector3.UnitX;

        Until(() => MathF.Abs(unit.Position.Z) < 18, "the way out", 8);
    }

    [Fact]
    public void A_unit_that_is_walled_in_keeps_trying_and_walks_on_when_a_wall_falls()
    {
        var front = Stand(0, Palisade, 0, -1.2f);
        Stand(0, Palisade, 0, 1.2f);
        Stand(0, Watchtower, -1.6f, 0);
        Stand(0, Watchtower, 1.6f, 0);
        var unit = Stand(0, Pikeman);

        unit.BlackBoard.Destination = new Vector3(0, 0, -15);
        Assert.Equal("GoTo", Watch(8, () => StateOf(unit)));
        AssertAt(0, 0, unit, within: 0.8f);
        // A full stretch straight ahead would have Z at -5, so this proves that other ways were
        // tried too.
        Assert.Contains(_asked, stretch => stretch.Z > -2.1f);

        front.OnDeath(DeathType.Default, -1, -1);
        Until(() => unit.Position.Z < -5, "the way out", 6);
    }

    [Fact]
    public void A_unit_that_is_held_on_the_spot_stands_now_and_then_and_walks_on_when_it_can()
    {
        var unit = Stand(0, Pikeman);
        unit.BlackBoard.Destination = new Vector3(0, 0, -15);

        var states = Watch(4.5f, () =>
        {
            // Putting the unit back at each look undoes its progress, though nothing blocks the
            // path.
            unit.Position = Vector3.Zero;
            return StateOf(unit);
        });

        Assert.Equal("GoTo Rotate Idle GoTo Rotate Idle GoTo", states);
        Until(() => unit.Position.Z < -5, "the way on", 6);
    }
}
