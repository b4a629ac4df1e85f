/*
 * Moves walkers step by step and checks where they end up among each other, beside obstacles and
 * at the edge of the ground. Head asks for one Stride straight towards a goal, and Walker.Move
 * decides what becomes of it, so the tests compare positions before and after. A frame of the
 * world follows each round of steps. Two walkers overlap when their centres are nearer than 2 *
 * Radius.
 */
namespace Engine.Tests;

public sealed class WalkerTests : IDisposable
{
    private const float Radius = 0.35f, Stride = 0.066f; // a soldier at 2 m a second

    private readonly TestWorld _world = new();

    public void Dispose() => _world.Dispose();

    [Theory]
    [InlineData(6, 0)]
    [InlineData(20, 50)]
    public void A_hundred_in_a_corridor_never_overlap_stay_on_the_ground_and_all_arrive(int width, int fromTheOtherEnd)
    {
        Yard.Lay([.. Enumerable.Repeat($"#{new string('.', width)}#", 60)]);
        var walkers = new List<(Walker Walker, float GoalZ)>();
        for (var i = 0; i < 100; i++)
        {
            var isOncoming = i < fromTheOtherEnd;
            var row = (isOncoming ? i : i - fromTheOtherEnd) / 5;
            // Rows of five, a metre apart. With 50 oncoming, those fill rows 59 to 50 and head for
            // z = 1, while the others fill rows 1 to 10 and head for z = 59.
            walkers.Add((Put(width / 2 - 1 + i % 5, isOncoming ? 59 - row : 1 + row), isOncoming ? 1 : 59));
        }

        // The way takes about 850 straight steps. The limit leaves time for queues and turns a jam
        // into a failure below, not an endless loop.
        for (var step = 0; step < 3000 && walkers.Count > 0; step++)
        {
            foreach (var (walker, goalZ) in walkers)
            {
                var before = walker.Node.Position;
                Head(walker, new Vector3(width / 2 + 1, 0, goalZ));
                // A walker may be slowed or turned but never pushed farther than it asked; the
                // small extra is for rounding.
                Assert.InRange(Vector3.Distance(before, walker.Node.Position), 0, Stride + 1e-4f);
                Assert.InRange(walker.Node.Position.X, 1, width + 1);
                // Checked after each single move, so an overlap that a later walker's move would
                // undo is found too.
                Assert.True(walkers.TrueForAll(other => other.Walker == walker || Apart(walker, other.Walker) >= 2 * Radius));
                // Switched off within 2 m of the goal, so that those who have arrived don't block
                // the ones behind.
                walker.Enabled = MathF.Abs(walker.Node.Position.Z - goalZ) > 2;
            }

            // Waits until the round is over, because a list must not change while foreach runs
            // through it.
            walkers.RemoveAll(arrived => !arrived.Walker.Enabled);
            _world.Frame();
        }

        Assert.Empty(walkers);
    }

    [Theory]
    [InlineData("walker")]
    [InlineData("capsule")]
    [InlineData("box")]
    [InlineData("turned box")]
    public void A_column_passes_what_stands_without_trembling(string what)
    {
        if (what == "walker")
            Put(0, 0).Priority = 0;
        else
            Obstacle(what == "capsule" ? ObstacleShape.Capsule : ObstacleShape.Box, what == "turned box" ? 30 : 0);

        var column = Enumerable.Range(0, 6).Select(i => Put(0, -3 - i)).ToList();
        var lastSteps = new Vector3[column.Count];
        for (var step = 0; step < 330; step++)
        {
            for (var i = 0; i < column.Count; i++)
            {
                var before = column[i].Node.Position;
                Head(column[i], new Vector3(0, 0, 30));
                var made = column[i].Node.Position - before;
                // A negative dot product means a turn of more than 90 degrees from one step to the
                // next, which is how trembling shows. The first step is compared with zero and
                // passes.
                Assert.True(Vector3.Dot(made, lastSteps[i]) >= -1e-6f, $"Walker {i} turned round in step {step}");
                // What stands is at the origin, so the distance from it is the length of the
                // position.
                Assert.True(column[i].Node.Position.Length() >= 2 * Radius);
                lastSteps[i] = made;
            }

            _world.Frame();
        }

        Assert.All(column, walker => Assert.True(walker.Node.Position.Z > 5));
    }

    [Fact]
    public void With_no_way_left_a_walker_stays_until_one_is_switched_off()
    {
        var walker = Put(0, 0);
        var angles = Enumerable.Range(0, 6).Select(i => i * MathF.PI / 3);
        // Six at 0.76 m around the walker are also 0.76 m from their neighbours, which leaves 6 cm
        // between bodies 0.7 m wide.
        var ring = angles.Select(angle => Put(0.76f * MathF.Sin(angle), 0.76f * MathF.Cos(angle))).ToList();

        Walk(walker, new Vector3(0, 0, 9), 30);
        // The first 30 steps let the walker settle; only after them must it keep its place.
        var place = walker.Node.Position;
        Walk(walker, new Vector3(0, 0, 9), 30);
        Assert.InRange(Vector3.Distance(place, walker.Node.Position), 0, 0.001f);

        // These two stand straight ahead (0 degrees) and beside that (60 degrees), so the way
        // opens towards the goal.
        ring[0].Enabled = ring[1].Enabled = false;
        Walk(walker, new Vector3(0, 0, 9), 60);
        Assert.True(walker.Node.Position.Z > 2);
    }

    [Fact]
    public void Who_was_pressed_into_a_narrow_gap_gets_out_of_it()
    {
        var walker = Put(0, -0.1f);
        // In the middle of the gap the centres are 0.72 m apart and bodies touch at 0.7 m, so 2 cm
        // are left on each side.
        foreach (var x in new[] { -0.72f, 0.72f })
            Put(x, 0).Priority = 0;

        Walk(walker, new Vector3(0, 0, 9), 120);

        Assert.True(walker.Node.Position.Z > 3);
    }

    [Theory]
    [InlineData(0.81f, 0, 0, 9)] // 4 cm too near on each side
    [InlineData(0.8f, 0.75f, -6, 6)] // past two corners
    public void Who_stands_between_two_buildings_gets_out(float x, float z, float goalX, float goalZ)
    {
        foreach (var side in new[] { 1, -1 })
        {
            var building = Obstacle(ObstacleShape.Box, 0);
            building.Get<WalkObstacle>()!.Size = Vector3.One;
            // The two buildings mirror each other through the walker. At 0.81 their faces are 0.31
            // m from its centre, less than its Radius of 0.35. In the other case the nearest
            // corners, at (0.3, 0.25), are 0.39 m away.
            building.Position = side * new Vector3(x, 0, z);
        }

        var walker = Put(0, 0);
        Walk(walker, new Vector3(goalX, 0, goalZ), 120);

        Assert.True(walker.Node.Position.Length() > 4);
    }

    [Fact]
    public void Who_was_pushed_into_something_or_off_the_ground_walks_out()
    {
        Yard.Lay([.. Enumerable.Repeat("........", 14)]);
        Obstacle(ObstacleShape.Box, 0).Position = new Vector3(5, 0, 3);
        // The box covers z from 2.6 to 3.4, so the first walker begins within it. The second is a
        // metre beside the ground's edge at x = 0.
        var (inside, outside) = (Put(5, 2.9f), Put(-1, 1));
        // Lifts it off the ground as well. The distance measured at the end includes the height,
        // so it must also have come down.
        outside.Node.Move(Vector3.UnitY);

        Walk(inside, new Vector3(5, 0, 13), 300);
        Walk(outside, new Vector3(1, 0, 7), 200);

        Assert.InRange(Vector3.Distance(new Vector3(5, 0, 13), inside.Node.Position), 0, Stride);
        Assert.InRange(Vector3.Distance(new Vector3(1, 0, 7), outside.Node.Position), 0, Stride);
    }

    private void Walk(Walker walker, Vector3 goal, int steps)
    {
        for (var i = 0; i < steps; i++)
        {
            Head(walker, goal);
            _world.Frame();
        }
    }

    /// <summary>
    /// The step has full length even when the goal is nearer, so a walker that has arrived keeps
    /// stepping across it; hence the tolerance of one Stride above. The goal must not be exactly
    /// where the walker stands, as a zero vector normalizes to NaN.
    /// </summary>
    private static void Head(Walker walker, Vector3 goal) => walker.Move(Vector3.Normalize(goal - walker.Node.Position) * Stride);

    private static float Apart(Walker one, Walker other) => Vector3.Distance(one.Node.Position, other.Node.Position);

    private static Walker Put(float x, float z)
    {
        var walker = new Node("Walker") { Position = new Vector3(x, 0, z) }.Add<Walker>();
        walker.Radius = Radius;
        return walker;
    }

    private static Node Obstacle(ObstacleShape shape, float yaw)
    {
        var obstacle = new Node("Obstacle") { Angles = new Vector3(0, yaw, 0) }.Add<WalkObstacle>();
        obstacle.Shape = shape;
        obstacle.Size = new Vector3(3, 1, 0.8f);
        obstacle.Radius = 1;
        return obstacle.Node;
    }
}
