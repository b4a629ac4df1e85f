/*
 * Checks the paths that PathSeeker finds on a PathGrid over ground drawn with Yard. Find makes a
 * new seeker, asks once, runs one frame and returns a copy of the points, or null if the search
 * failed. Requests for paths and for grid updates only wait until the next frame, which applies
 * the updates first. A test that switches a block on or off after the grid was first used must
 * therefore call RequestUpdate before it searches again.
 */
namespace Engine.Tests;

public sealed class PathTests : IDisposable
{
    private readonly TestWorld _world = new();

    public void Dispose() => _world.Dispose();

    [Theory]
    [InlineData(".......|.......|.......", 6, 6.01f)]
    [InlineData("...#...|...#...|.......", 6.8f, 7.7f)] // round the wall's end: twice root(2.5² + 1.5²), and 1
    [InlineData("...~...|...~...|.......", 6.8f, 7.7f)]
    [InlineData(".#...#.|.#.#.#.|...#...", 9, 11.5f)]
    public void A_path_is_short_and_keeps_to_free_ground(string layout, float least, float most)
    {
        var grid = Yard.Lay(layout.Split('|'));

        var points = Find(Yard.At(0, 0), Yard.At(6, 0))!;

        Assert.Equal(Yard.At(0, 0), points[0]);
        Assert.Equal(Yard.At(6, 0), points[^1]);
        // Pairs each point with the one after it, so n points give n - 1 legs.
        var legs = points.Zip(points.Skip(1)).ToList();
        Assert.InRange(legs.Sum(leg => Vector3.Distance(leg.First, leg.Second)), least, most);
        Assert.All(legs, leg => Assert.InRange(Vector3.Distance(leg.First, leg.Second), 0.001f, 1.001f));
        // NearestFree gives back a place unchanged when it is free itself, so this shows that no
        // point lies in a wall or off the ground.
        Assert.All(points, point => Assert.Equal(point, grid.NearestFree(point)));
    }

    [Theory]
    [InlineData("..#.......|..#.......", 2, 2f)] // in the wall
    [InlineData("..#.......|..#.......", 4, 2f)] // behind it
    [InlineData("..#.......|...#......", 4, 3f)] // two walls that meet at a corner let nobody through
    [InlineData("..#.......|..#.......", 9, null)] // more than 5 m from all that can be reached
    public void A_path_ends_as_near_as_one_can_get(string layout, int targetX, float? endX)
    {
        Yard.Lay(layout.Split('|'));

        // The 0.1 m takes the aim off the middle of its cell. For 2 it is x = 2.4, which is 0.4 m
        // from the wall's near face and 0.6 m from its far one, so the near side is the only right
        // answer.
        var points = Find(Yard.At(0, 0), Yard.At(targetX, 0) - new Vector3(0.1f, 0, 0));

        // For 4 the near face is 2.4 m from the aim and the path ends there; for 9 it is 7.4 m,
        // beyond the 5 m, so both sides are null. Where the walls meet at a corner, the second row
        // can be walked up to x = 3, which is nearer than the first wall's face at 2.
        Assert.Equal(endX, points is null ? null : MathF.Round(points[^1].X, 1));
    }

    [Theory]
    [InlineData(0.1f, 1)]
    [InlineData(0.45f, 3)] // round the end of the wall
    [InlineData(0.85f, 4)] // and farther off it
    public void A_wide_body_is_led_past_a_narrow_gap(float radius, int rowAtWall)
    {
        var grid = Yard.Lay("....#....", ".........", "....#....", ".........", ".........", ".........");

        var points = Find(Yard.At(1, 1), Yard.At(7, 1), radius)!;

        Assert.Equal(Yard.At(7, 1), points[^1]);
        // Takes the point nearest to the middle of the wall, x = 4.5, and cuts its Z to the row.
        // The wall ends at z = 3, so a radius of 0.45 can pass in row 3, but 0.85 needs z of at
        // least 3.85 and is led through row 4.
        Assert.Equal(rowAtWall, (int)points.MinBy(point => MathF.Abs(point.X - 4.5f)).Z);
        // IsBlocked takes no radius: the straight line through the gap is free, though the wider
        // bodies were led round it.
        Assert.False(grid.IsBlocked(Yard.At(1, 1), Yard.At(7, 1)));
    }

    [Theory]
    [InlineData(0.42f, 7)]
    [InlineData(0.48f, 3)]
    public void A_body_that_others_have_closed_in_finds_each_gap_that_it_fits_through(float radius, int endX)
    {
        var grid = Yard.Lay("#####......", "...........", "#####......", "...........", "...........");
        grid.Clearance = 0.45f; // more than a lane of one metre has, but for the middle line of its cells
        grid.CellSize = 1;
        // Reaches from z = 1.95 to 2.95 and so juts 5 cm into the lane between z = 1 and 2. The
        // 0.95 m left let a body of 0.84 m through but not one of 0.96 m.
        Yard.Block(Yard.At(4, 1) + new Vector3(0, 0.5f, 0.95f), Yard.WallLayer);
        // Closes the lane's other end, so that the narrowed place is the only way out.
        Yard.Block(Yard.At(0, 1) + new Vector3(0, 0.5f, 0), Yard.WallLayer);

        var points = Find(Yard.At(3, 1), Yard.At(7, 1), radius)!;

        // The wider body gets a path too, but one that ends in the cell it started from, x = 3.
        Assert.Equal(endX, (int)points[^1].X);
    }

    [Fact]
    public void Who_stands_in_a_dead_end_begins_his_way_at_its_open_side()
    {
        var grid = Yard.Lay([.. Enumerable.Repeat(".......", 8)]);
        // More than the 0.47 m from the middle of the dead end to its sides, so by this measure
        // nothing in there is free ground.
        grid.Clearance = 0.65f;
        foreach (var side in new[] { -1, 1 })
        {
            Wall(0.45f, from: 1.85f, to: 2.15f); // leaves 0.6 m
            Wall(0.62f, from: 1.85f, to: 3.25f); // leaves 0.94 m

            void Wall(float x, float from, float to) =>
                Yard.Block(new Vector3(3.25f + side * x, 0.5f, (from + to) / 2), Yard.WallLayer).Size = new Vector3(0.3f, 1, to - from);
        }

        // The body is 0.7 m wide and stands between the walls. The goal lies beyond the 0.6 m
        // neck, so it has to leave backwards, where the walls end at z = 3.25.
        var points = Find(new Vector3(3.25f, 0, 2.4f), Yard.At(3, 0), radius: 0.35f)!;

        Assert.True(points[0].Z > 3.25f);
        Assert.True(points[^1].Z < 1);
    }

    [Fact]
    public void An_update_opens_and_closes_the_cells_beside_it_for_a_wide_body()
    {
        const string Lane = "...............";
        var grid = Yard.Lay(Lane, Lane, Lane);
        grid.CellSize = 1;
        var (from, to) = (Yard.At(1, 1), Yard.At(13, 1));
        var stone = Yard.Block(Yard.At(7, 1), Yard.WallLayer);
        // Beside the stone one metre is left on each side, too little for a body 1.2 m wide.
        Assert.Null(Find(from, to, radius: 0.6f));

        stone.Enabled = false;
        // These bounds are a single point, yet the cells beside the stone must change as well,
        // because the stone closed them for a wide body. The grid has to widen the area by itself.
        grid.RequestUpdate(new Bounds(Yard.At(7, 1), Vector3.Zero));
        Assert.Equal(to, Find(from, to, radius: 0.6f)![^1]);

        stone.Enabled = true;
        grid.RequestUpdate(new Bounds(Yard.At(7, 1), Vector3.Zero));
        Assert.Null(Find(from, to, radius: 0.6f));
        // The stone still leaves room for a body without width, so only the wide one is stopped.
        Assert.Equal(to, Find(from, to)![^1]);
    }

    [Fact]
    public void Updates_are_told_once_and_come_before_the_searches()
    {
        var grid = Yard.Lay("..........");
        var gate = Yard.Block(Yard.At(2, 0), Yard.WallLayer);
        var (updates, heardByLeaver) = (0, 0);
        // Leaves while the event is being raised and stands before Count in the list, so Count
        // must still be called in that same round.
        PathGrid.Updated += CountAndLeave;
        PathGrid.Updated += Count;
        Assert.Null(Find(Yard.At(0, 0), Yard.At(9, 0)));

        gate.Enabled = false;
        grid.RequestUpdate(gate.Bounds);
        grid.RequestUpdate(gate.Bounds);
        // The request has only been noted; until a frame has run, the grid answers from its old
        // state.
        Assert.True(grid.IsBlocked(Yard.At(0, 0), Yard.At(9, 0)));

        Assert.NotNull(Find(Yard.At(0, 0), Yard.At(9, 0)));
        Assert.False(grid.IsBlocked(Yard.At(0, 0), Yard.At(9, 0)));
        Assert.True(grid.IsBlocked(Yard.At(0, 0), Yard.At(11, 0)));
        grid.RequestUpdate(gate.Bounds);
        _world.Frame();
        // The first building of the grid raises no event. The two requests before the second Find
        // make one update, and the last request makes the other.
        Assert.Equal((2, 1), (updates, heardByLeaver)); // three requests in two frames

        void Count(PathGrid _) => updates++;

        void CountAndLeave(PathGrid _)
        {
            heardByLeaver++;
            PathGrid.Updated -= CountAndLeave;
        }
    }

    [Fact]
    public void Only_the_last_request_is_answered_and_a_claimed_path_is_not_used_again()
    {
        Yard.Lay("......");
        var seeker = new Node("Seeker").Add<PathSeeker>();
        var answers = new List<GridPath>();
        seeker.Done = path =>
        {
            // The answers are compared only after later searches have run, so the first path must
            // keep its points until then.
            path.Claim(this);
            answers.Add(path);
        };

        seeker.Find(Yard.At(0, 0), Yard.At(1, 0));
        // Replaces the request before it, which never gets an answer.
        seeker.Find(Yard.At(0, 0), Yard.At(2, 0));
        Assert.False(seeker.IsIdle);
        Assert.Empty(answers);
        _world.Frame();
        seeker.Find(Yard.At(0, 0), Yard.At(3, 0));
        // Nothing is reported for a cancelled search, not even a failure: the answers hold no
        // third path.
        seeker.Cancel();
        _world.Frame();
        seeker.Find(Yard.At(0, 0), Yard.At(4, 0));
        _world.Frame();

        Assert.Equal([Yard.At(2, 0), Yard.At(4, 0)], answers.Select(path => path.Points[^1]));
    }

    [Theory]
    [InlineData(float.NaN)]
    [InlineData(float.PositiveInfinity)]
    [InlineData(-1000)]
    public void A_place_that_is_nowhere_has_no_path(float z)
    {
        var grid = Yard.Lay("...");
        // NaN and infinity fit no cell, while -1000 is an ordinary number far off the grid. All of
        // them must give a plain "no" in either direction and not throw.
        var nowhere = new Vector3(1, 0, z);

        Assert.Null(Find(Yard.At(0, 0), nowhere));
        Assert.Null(Find(nowhere, Yard.At(0, 0)));
        Assert.Null(grid.NearestFree(nowhere));
        Assert.True(grid.IsBlocked(Yard.At(0, 0), nowhere));
    }

    private List<Vector3>? Find(Vector3 from, Vector3 to, float radius = 0)
    {
        var seeker = new Node("Seeker").Add<PathSeeker>();
        seeker.Radius = radius;
        List<Vector3>? points = null;
        // Copies the points, since the path isn't claimed here and may be used again after this
        // call.
        seeker.Done = path => points = path.Failed ? null : [.. path.Points];
        seeker.Find(from, to);
        _world.Frame();
        Assert.True(seeker.IsIdle);
        return points;
    }
}
