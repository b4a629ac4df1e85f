/*
 * Checks how units find their way round walls, gaps, crowds and the edge of the field. Tests place
 * standing bodies, spawn marching units, step the game, and then judge positions or the free space
 * that Gap measures. Battle.Spawn is used where the unit should act at once, and Standing for what
 * is in place beforehand. The last test uses two GarbageMeters, stepped before and after the army,
 * to count what the units allocate.
 */
namespace Whole.Tests;

public sealed class MarchTests : UnitsOnMeadow
{
    [Theory]
    [InlineData(Pikeman, 2)]
    [InlineData(Hound, 3.6f)]
    [InlineData(Bear, 1.6f)]
    public void A_column_passes_a_wall_and_a_standing_friend_without_touching_or_trembling(int kind, float speed)
    {
        var wall = Standing(0, Palisade, 0, 6);
        var friend = Standing(0, Tank, 1.5f, 1);
        friend.NavMeshCarve();
        // Two files at x = -0.75 and 0.75, in rows at z = 10, 11.5 and 13. The last row has to
        // reach -4, which gives the 17 m used below.
        var column = Enumerable.Range(0, 6).Select(i => Battle.Spawn(0, kind, i % 2 * 1.5f - 0.75f, 10 + i / 2 * 1.5f)).ToList();
        var lastSteps = new Vector3[column.Count];
        var sharpTurns = new int[column.Count];

        // The last has 17 m to go, and may take half as long again.
        for (var step = 0; step < (1.5f + 1.5f * 17 / speed) / Clock.StepLength; step++)
        {
            var before = column.ConvertAll(unit => unit.Position);
            Frame();
            foreach (var (i, unit) in column.Index())
            {
                var made = (unit.Position - before[i]) with { Y = 0 };
                // A negative product means that the step goes against the one before. Two such
                // turns are allowed for each unit in the whole march, and the third fails. Height
                // is left out, and a pause gives 0 and is no turn.
                if (Vector3.Dot(made, lastSteps[i]) < -1e-4f)
                    Assert.True(++sharpTurns[i] < 3, $"Unit {i} trembles in step {step}"); // a dodge turns out and back

                // Bodies may overlap by up to a centimetre.
                Assert.All(column.Append(friend).Append(wall), other => Assert.True(other == unit || Gap(unit, other) > -0.01f));
                lastSteps[i] = made;
            }
        }

        Assert.All(column, unit => Assert.InRange(unit.Position.Z, -21, -4));
    }

    [Fact]
    public void A_unit_goes_round_a_wall_that_is_built_right_before_it()
    {
        Bury(Standing(0, Palisade, 5, 5));
        var unit = Battle.Spawn(0, Pikeman, 0, 12);
        Until(() => unit.Position.Z < 9.3f, "the march");

        Battle.Spawn(0, Palisade, 0, 8);

        // 2 m aside and 2.5 m on.
        Until(() => unit.Position.Z < 6.8f, "the way round", 3.5f);
    }

    [Theory]
    [InlineData(Lancer, 1.05f)] // too narrow by 5 cm
    [InlineData(Captain, 0.91f)] // he would have to hit it to half a centimetre
    public void A_toy_goes_round_a_gap_that_it_hardly_fits(int kind, float gap)
    {
        // Each tank's centre lies half the gap plus 0.85 m from the middle line at x = 0.25. A gap
        // of 1.05 puts them at -1.125 and 1.625.
        foreach (var side in new[] { -1, 1 })
            Standing(0, Tank, 0.25f + side * (gap / 2 + 0.85f), 3.25f).NavMeshCarve();

        var unit = Battle.Spawn(0, kind, 0.25f, 7);

        Until(() => unit.Position.Z < 0, "the way round", 7);
    }

    [Fact]
    public void Who_finds_no_room_before_a_wall_goes_and_strikes_it_from_behind()
    {
        Standing(0, Palisade, -4, 2);
        foreach (var (x, z) in new[] { (-5.2f, 0.6f), (-4.4f, 0.35f), (-3.6f, 0.3f), (-1.8f, 1.3f), (-1.2f, 2.35f) })
            Standing(1, Hound, x, z).NavMeshCarve();

        var bear = Battle.Spawn(1, Bear, -0.7f, 0.15f);
        Until(() => bear.AnimFsm.CurrentState is AnimStateAttackTarget, "the blow", 8);

        // The wall stands at z = 2 and the bear started at 0.15, so this range lies on the far
        // side.
        Assert.InRange(bear.Position.Z, 3, 5);
    }

    [Fact]
    public void A_building_that_is_put_on_fighters_sets_them_beside_it()
    {
        var fighters = new[] { Standing(0, Pikeman, 0, 4), Standing(1, Pikeman, 0.4f, 4.8f) };
        foreach (var fighter in fighters)
            fighter.NavMeshCarve();

        var tower = Battle.Spawn(0, Watchtower, 0.1f, 4.3f);
        Run(0.3f);

        // The tower is still being built, so the fighters have to be moved out before it is
        // finished.
        Assert.False(tower.IsBorned);
        Assert.All(fighters, fighter => Assert.InRange(Gap(fighter, tower), 0, 1));
    }

    [Theory]
    [InlineData(8, 5)] // past the edge
    [InlineData(5, 0)] // into the tree
    public void Who_is_thrown_lands_where_he_can_walk(float x, float z)
    {
        var unit = Standing(0, Pikeman, x, z);
        Frame(2);
        Standing(0, Pikeman, x - 0.3f, z); // pushes him on

        // The blow comes from x = 0 at the same z, so it throws the unit 3 m towards higher x.
        // From 8 that would end at 11, beyond the edge, so he has to be stopped by 9.
        unit.SetKnockbackData("Injury", 0.3f, 3, new Vector3(0, 0, z));
        Run(0.6f);

        Assert.InRange(unit.Position.X, x + 0.9f, 9);
        Assert.True(PathGrid.Active!.Bears(new Vector2(unit.Position.X, unit.Position.Z)), $"He stands at {unit.Position}");
    }

    [Theory]
    [InlineData(8.8f, 2)] // off the edge
    [InlineData(6.8f, 0)] // into the tree
    public void A_crowd_presses_nobody_where_he_cannot_walk(float x, float z)
    {
        var unit = Standing(0, Tank, x, z);
        Standing(0, Tank, x - 0.6f, z);

        Run(1);

        Assert.InRange(unit.Position.X, x, x + 0.2f);
    }

    [Fact]
    public void Two_whom_a_building_sets_on_the_same_spot_step_apart()
    {
        var fighters = new[] { Standing(0, Pikeman, 0, 4.1f), Standing(1, Pikeman, 0, 4.8f) };

        Battle.Spawn(0, Chest, 0, 4);
        Run(1);

        Assert.InRange(Gap(fighters[0], fighters[1]), -0.01f, 0.2f);
    }

    [Fact]
    public void A_unit_that_is_walled_in_keeps_trying_and_walks_on_when_a_wall_falls()
    {
        var front = Standing(0, Palisade, 0, 6.1f);
        Standing(0, Palisade, 0, 9.9f);
        foreach (var x in new[] { -1.9f, 1.9f })
        {
            var side = Standing(0, Palisade, x, 8);
            side.Node.Angles = new Vector3(0, 90, 0);
            // The wall was turned after it had been placed. Switching its obstacle off and on
            // enters it again at the new angle.
            side.NavGridAgent!.EnableObstacle(false);
            side.NavGridAgent.EnableObstacle(true);
        }

        var unit = Battle.Spawn(0, Pikeman, 0, 8);
        Run(10);
        AssertAt(0, 8, unit.Position, within: 1.7f);

        Hit(front, front.MaxHP);
        Until(() => unit.Position.Z < 4, "the way out", 5);
    }

    [Fact]
    public void A_warm_march_with_its_searches_leaves_no_garbage()
    {
        Battle.NotesSent = false;
        var first = GarbageMeter.Join();
        Standing(0, Palisade, 0, 0);
        Standing(1, Base, 0, -22);
        var army = Enumerable.Range(0, 20).Select(i => Battle.Spawn(0, Pikeman, i % 5 - 2, 8 + i / 5)).ToList();
        var starts = army.ConvertAll(unit => unit.Position);
        // Has to join after the army, as the first meter joined before it. Being stepped in that
        // order, the two enclose the units, and readings of 1000 and 1040 in a step mean that 40
        // bytes were allocated between them.
        var last = GarbageMeter.Join();

        // No lap is like another, and a pool may grow in any. What is made anew each time is made in all.
        var garbage = long.MaxValue;
        for (var lap = 0; lap < 6; lap++)
        {
            for (var i = 0; i < army.Count; i++)
                army[i].Position = starts[i];

            first.Sum = last.Sum = 0;
            Run(8);
            // The lowest lap counts: a pool that grows spoils only some laps, while a leak in each
            // step would raise all six.
            garbage = Math.Min(garbage, last.Sum - first.Sum);
        }

        // Shows that the meters were stepped at all, since two idle ones would also differ by 0.
        Assert.True(first.Sum > 0);
        Assert.Equal(0, garbage);
    }

    /// <summary>Metres between a round unit and another body.</summary>
    private static float Gap(Agent unit, Agent other)
    {
        if (other.Shape == ObstacleShape.Capsule)
            return Mathfx.Distance(unit.Position, other.Position) - unit.Radius - other.Radius;

        // The unit's centre is taken into the other's own axes, so turned walls are measured
        // correctly. What lies beyond half the size on each axis gives the distance to the box.
        // With a half size of 1, a centre at 3 and a radius of 0.5 the gap is 1.5. A centre inside
        // the box gives minus the radius, however deep it is.
        var outside = Vector3.Max(Vector3.Abs(other.Node.ToLocal(unit.Position)) - other.Size / 2, Vector3.Zero);
        return outside.Length() - unit.Radius;
    }

    /// <summary>Is stepped among the units. The sums of two differ by what those between them have allocated.</summary>
    private sealed class GarbageMeter : LGObject
    {
        public long Sum;

        public static GarbageMeter Join()
        {
            var meter = new Node("Meter").Add<GarbageMeter>();
            LGObjectManager.AddObject(meter);
            return meter;
        }

        public override void FrameMove(FPS_INTERVAL fpsInterval) => Sum += GC.GetAllocatedBytesForCurrentThread();
    }
}
