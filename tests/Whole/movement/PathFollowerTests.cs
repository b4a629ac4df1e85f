/*
 * Drives a unit's path follower frame by frame and checks what it reports, where it stands and
 * which grid cells are blocked. Follower places a unit and turns its events into words in
 * _reports; a test then sets a destination, lets time pass and compares the words and their order.
 * The remaining tests look at the grid itself: standing units, buildings and a gate take and free
 * cells, which IsTaken, IsBlocked or a fresh path then shows.
 */
namespace Whole.Tests;

// The follower is driven directly: its unit stands, and has no plan that would send it anywhere.
public sealed class PathFollowerTests : UnitsOnMeadow
{
    private readonly List<string> _reports = [];

    /// <summary>
    /// At 6 the unit walks the whole way. At 0.05 it counts as there already and no path is
    /// reported, while 40 and NaN fail and leave it standing.
    /// </summary>
    [Theory]
    [InlineData(6, "found stopped reached")]
    [InlineData(0.05f, "stopped short")]
    [InlineData(40, "failed")]
    [InlineData(float.NaN, "failed")]
    public void Each_end_of_a_walk_is_reported_once(float x, string expected)
    {
        var walking = Follower(0, 4);

        walking.SetDestination(new Vector3(x, 0, 4));
        Assert.True(walking.PathPending);
        Run(6);

        Assert.Equal(expected, string.Join(' ', _reports));
        AssertAt(x == 6 ? 6 : 0, 4, walking.Node.Position, within: 0.11f);
        Assert.True(walking.PathEmpty && !walking.PathPending);
    }

    [Fact]
    public void A_unit_creeps_while_it_turns_round_and_then_goes_at_its_speed()
    {
        var walking = Follower(0, 4);
        // The unit looks away from its goal, so its first velocity points along negative z, the
        // way it faces, and becomes plus 2 once it has come round.
        walking.Node.Angles = new Vector3(0, 180, 0);
        walking.SetDestination(new Vector3(0, 0, 14));

        Until(() => walking.Velocity != Vector3.Zero, "the first step");
        AssertAt(0, -0.1f, walking.Velocity); // 5 % of 2 m a second

        Run(2);
        AssertAt(0, 2, walking.Velocity, within: 0.15f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void A_unit_that_stops_before_its_path_has_come_stays_an_obstacle(int steps)
    {
        var walking = Follower(0, 4);
        walking.SetDestination(new Vector3(6, 0, 4));
        // With 0 no frame passes between request and stop, with 1 a single one. The path may be
        // neither reported afterwards nor take the obstacle away.
        Frame(steps);

        walking.Node.Get<Agent>()!.NavMeshCarve();
        Run(1);

        Assert.Equal(["stopped"], _reports);
        Assert.True(walking.IsObstacleEnable() && walking.Linecast(new Vector3(-2, 0, 4), new Vector3(2, 0, 4)));
    }

    /// <summary>
    /// At 3 m a second, 3.5 s would make 10.5 m and so three reports. At 1.5 it is 5.25 m and one,
    /// and at 0 there is no way to miss.
    /// </summary>
    [Theory]
    [InlineData(3, 3)]
    [InlineData(1.5f, 1)]
    [InlineData(0, 0)]
    public void A_unit_that_gets_nowhere_says_so_every_three_metres_that_it_could_have_gone(float speed, int reports)
    {
        var walking = Follower(0, 4);
        var cage = new Node("Cage") { Position = new Vector3(0, 0, 4) };
        // Each box is 1 m wide and its middle 0.85 m away, so its inner face is 0.35 m from the
        // unit's centre. The four overlap at the corners and leave no way out.
        foreach (var side in new[] { Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ })
        {
            var wall = cage.Add<WalkObstacle>();
            (wall.Shape, wall.Center, wall.Size) = (ObstacleShape.Box, 0.85f * side, Vector3.One);
        }

        walking.speed = speed;
        walking.SetDestination(new Vector3(0, 0, -4));
        Run(3.5f);

        Assert.Equal(reports, _reports.Count(report => report == "stuck"));
    }

    [Fact]
    public void A_unit_that_is_put_far_away_during_a_search_does_not_hold_up_the_step()
    {
        var walking = Follower(0, 4);
        walking.SetDestination(new Vector3(0, 0, 0));
        Frame();

        walking.Node.Position = new Vector3(1e12f, 0, 4);
        Frame();

        Assert.Equal(["found"], _reports);
    }

    [Fact]
    public void The_cells_of_a_standing_unit_go_along_when_it_is_thrown_and_are_free_when_it_is_dead()
    {
        var unit = Standing(0, Pikeman, 0, 4);
        unit.NavMeshCarve();
        Frame(2);
        Assert.Equal((true, false), (IsTaken(0, 4), IsTaken(3, 4)));

        // The push comes from x = -1 and carries the unit 3 m along x, from 0 to 3, where its
        // cells are looked for next.
        unit.SetKnockbackData("Injury", 0.3f, 3, new Vector3(-1, 0, 4));
        Run(0.6f);
        Assert.Equal((false, true), (IsTaken(0, 4), IsTaken(3, 4)));

        Hit(unit, 300);
        Frame(2);
        Assert.False(IsTaken(3, 4));
    }

    [Fact]
    public void A_tower_that_turns_to_aim_gets_in_nobodys_way()
    {
        var tower = Standing(0, Watchtower, 0, 4);
        var walking = Follower(1.2f, 6);
        tower.Node.Angles = new Vector3(0, 45, 0); // a corner comes 0.3 m nearer

        walking.SetDestination(new Vector3(1.2f, 0, 2));
        for (var step = 0; step < 90; step++)
        {
            Frame();
            // This is checked at each step, because a sidestep that is made good later would not
            // show in the last position.
            Assert.InRange(walking.Node.Position.X, 1.15f, 1.25f);
        }

        Assert.Contains("reached", _reports);
    }

    [Fact]
    public void A_building_from_the_pool_blocks_its_new_place_alone()
    {
        Bury(Standing(0, Palisade, 0, 4));

        Standing(1, Palisade, 4, -4);

        Assert.Equal((false, true), (IsTaken(0, 4), IsTaken(5, -4)));
    }

    [Theory]
    [InlineData(0.6f, true)]
    [InlineData(1.3f, false)]
    public void No_path_leads_through_a_gap_that_is_narrower_than_a_soldier(float gap, bool isClosed)
    {
        // With 0.35 m as a soldier's half width, the gap is the free space between the two. For
        // 0.6 they stand at x = -0.4 and 0.9, which leaves less than the 0.7 m that a third one
        // needs.
        Standing(0, Pikeman, 0.25f - 0.35f - gap / 2, 4.25f).NavMeshCarve();
        Standing(0, Pikeman, 0.25f + 0.35f + gap / 2, 4.25f).NavMeshCarve();
        Frame(2);

        Assert.Equal(isClosed, PathGrid.Active!.IsBlocked(new Vector3(0.25f, 0, 7), new Vector3(0.25f, 0, 1)));
    }

    [Fact]
    public void Paths_go_round_an_obstacle_while_it_is_there()
    {
        _ = Battle;
        var tester = new Node("Tester").Add<PathTester>();
        (tester.startPos, tester.endPos) = (new Vector3(0, 0, 8), new Vector3(0, 0, 0));
        // The gate is put together while switched off, so that its size and place are set when it
        // first marks the grid. It reaches from x = -2 to 2, hence a detour of at least 2 m.
        var gate = new Node("Gate") { Active = false, Layer = Layers.Number("Obstacle"), Position = new Vector3(0, 0, 4) };
        gate.Add<BoxVolume>().Size = new Vector3(4, 2, 1);
        gate.Add<DynamicGridObstacleEx>();

        gate.Active = true;
        Assert.InRange(Detour(), 2, 3);
        PathGrid.Active!.RequestUpdate(new Bounds(gate.Position, Vector3.One)); // somebody has stopped beside it
        Assert.InRange(Detour(), 2, 3);

        // It blocks and frees the place where it was switched on, not that where it is now.
        gate.Position = new Vector3(0, 0, -10);
        PathGrid.Active!.RequestUpdate(new Bounds(gate.Position, Vector3.One));
        gate.Active = false;
        Assert.Equal(0, Detour());
        Assert.False(IsTaken(0, -10));

        gate.Position = new Vector3(0, 0, 4);
        gate.Active = true;
        Assert.InRange(Detour(), 2, 3);

        gate.DestroyNow();
        Assert.Equal(0, Detour());

        float Detour()
        {
            // The straight way runs along x = 0, so the greatest distance of a path point from it
            // tells how far the path is pushed aside; 0 means that nothing is in the way.
            tester.SearchPath();
            Frame();
            return tester.path!.Points.Max(point => MathF.Abs(point.X));
        }
    }

    [Fact]
    public void A_follower_that_is_no_unit_goes_round_others_too()
    {
        var friend = Standing(0, Pikeman, 0.1f, 4);
        var node = new Node("Cart") { Position = new Vector3(0, 0, 8) };
        node.Add<PathSeeker>();
        var cart = node.Add<AIPathEx>();
        Frame();

        cart.SearchPath(Vector3.Zero, useTraverseSize: true);
        for (var step = 0; step < 150; step++)
        {
            Frame();
            // The cart has no unit behind it, so the test itself has to move it after each frame.
            cart.FrameMove();
            Assert.True(Mathfx.Distance(node.Position, friend.Position) > friend.Radius + 0.5f);
        }

        AssertAt(0, 0, node.Position, within: 0.21f);
    }

    /// <summary>
    /// A point is taken if no free one lies within 1 cm, so a free neighbouring cell does not
    /// count.
    /// </summary>
    private static bool IsTaken(float x, float z) => PathGrid.Active!.NearestFree(new Vector3(x, 0, z), within: 0.01f) is null;

    private PathfindingAgent Follower(float x, float z)
    {
        var unit = Standing(0, Pikeman, x, z);
        // The unit is set back to its exact start after these frames, and the handlers are added
        // last, so _reports holds nothing from before the test's own orders.
        Frame(3);
        unit.Position = new Vector3(x, 0, z);
        var walking = unit.NavGridAgent!;
        walking.m_cSearchPathComplete += () => _reports.Add("found");
        walking.m_cSearchPathFailed += () => _reports.Add("failed");
        walking.m_cMoveStucked += () => _reports.Add("stuck");
        walking.m_cMoveReached += () => _reports.Add("reached");
        walking.m_cMoveReachedWhenPathTooShort += () => _reports.Add("short");
        walking.m_cStopMoving += () => _reports.Add("stopped");
        return walking;
    }
}
