/*
 * Checks the life of particles: when they are born and die, what pausing, stopping and switching
 * off do, how they move, and how the quality caps them. The tests move all emitters by hand with
 * Emitter.AdvanceAll, so that steps have round lengths. Where places matter they then draw a frame
 * of 0 seconds, which puts the particles into the list without moving them on. Each particle is a
 * quad of 6 corners.
 */
namespace Engine.Tests;

public class EmitterTests
{
    [Fact]
    public void Particles_come_by_rate_and_bursts_and_live_their_time()
    {
        using var drawing = new TestDrawing();
        var emitter = Add();
        (emitter.Delay, emitter.Duration, emitter.Rate) = (1, 2, 10);
        // Burst times count from the end of the delay, so these come at 1 s and 2 s on the clock.
        emitter.Bursts = [new(0, 3), new(1, 5)];
        var counts = new List<int>();

        for (var i = 0; i < 9; i++)
        {
            // Counted before the step, so entry i is the state after i steps. At 1.5 s there are 3
            // from the burst and 5 by rate; at 2.5 s another 5 and 5 join the 13, and the first 8
            // die after their second: 15.
            counts.Add(emitter.Count);
            Emitter.AdvanceAll(0.5f);
        }

        //            0  0.5  1  1.5  2   2.5  3  3.5  4 s
        Assert.Equal([0, 0, 0, 8, 13, 15, 15, 5, 0], counts);
        Assert.False(emitter.IsAlive);
    }

    [Fact]
    public void Pause_holds_and_stop_lets_live_and_switching_off_clears()
    {
        using var drawing = new TestDrawing();
        var emitter = Add();
        (emitter.Loop, emitter.Rate) = (true, 8);
        Emitter.AdvanceAll(0.5f);

        emitter.Pause();
        Emitter.AdvanceAll(5);
        // The 5 seconds have passed the paused emitter by: 8 a second for 0.5 s are still 4.
        Assert.Equal((4, 0.5f), (emitter.Count, emitter.Time));

        emitter.Play();
        Emitter.AdvanceAll(0.5f);
        Assert.Equal(8, emitter.Count);

        emitter.Stop();
        Emitter.AdvanceAll(0.5f);
        // Nothing new is born after Stop, and the 4 oldest have lived their second; the other 4
        // keep the emitter alive.
        Assert.Equal(4, emitter.Count);
        Assert.True(emitter.IsAlive);

        emitter.Node.Active = false;
        Assert.Equal(0, emitter.Count);
        emitter.Node.Active = true;
        Emitter.AdvanceAll(0.25f);
        // Switching the node on again starts the emitter anew, even after Stop: 8 a second for
        // 0.25 s are 2.
        Assert.Equal(2, emitter.Count);
    }

    // Shot upwards from x 1 at 4 m/s and pulled down by 2 m/s²; meanwhile the node moves 1 m to the right.
    [Theory]
    [InlineData(false, 2)]
    [InlineData(true, 1)]
    public void Particles_fly_and_fall_and_follow_their_node_unless_they_live_in_the_world(bool inWorld, float x)
    {
        using var drawing = new TestDrawing();
        var emitter = Add();
        (emitter.Node.Position, emitter.Node.Angles) = (new(1, -1, 5), new(-90, 0, 0));
        (emitter.Speed, emitter.Gravity, emitter.Life, emitter.InWorld) = (4, 2, 9, inWorld);
        emitter.Bursts = [new(0, 1)];

        // This short step only gives birth to the particle. It must not move it yet, as 0.04 m of
        // flight would break the tolerance below.
        Emitter.AdvanceAll(0.01f);
        emitter.Node.Move(Vector3.UnitX);
        // One step of a whole second: gravity first takes 2 from the speed of 4, so the particle
        // rises 2 m, from y -1 to 1.
        Emitter.AdvanceAll(1);
        drawing.Frame(seconds: 0);

        var corners = drawing.List.Triangles.AsSpan(drawing.Items[0].First, 6);
        // Corners 0 and 2 lie across from each other, so halfway between them is the middle of the
        // quad.
        var middle = (corners[0].Position + corners[2].Position) / 2;
        Assert.True(Vector3.Distance(new(x, -1 + 4 - 2, 5), middle) < 0.001f, middle.ToString());
    }

    [Fact]
    public void An_emitter_that_is_switched_on_and_then_placed_leaves_no_trail_from_where_it_was()
    {
        using var drawing = new TestDrawing();
        var emitter = Add();
        (emitter.Loop, emitter.Rate, emitter.InWorld, emitter.Size) = (true, 1000, true, 0.01f);
        // Add has put the node at z 5. Particles spread along the way from there to 30 would show
        // as corners with a smaller z.
        emitter.Node.Position = new(0, 0, 30);

        drawing.Frame();

        var corners = drawing.List.Triangles.AsSpan(drawing.Items[0].First, drawing.Items[0].Count).ToArray();
        Assert.All(corners, corner => Assert.Equal(30, corner.Position.Z, 0.01f));
    }

    [Fact]
    public void Beyond_the_cap_of_the_quality_each_emitter_gets_a_single_particle()
    {
        using var drawing = new TestDrawing();
        Project.Current.Quality = [new() { Particles = 25 }, new() { Particles = 1000 }];
        Quality.Level = 0;
        Emitter[] emitters = [Add(), Add(), Add()];
        foreach (var emitter in emitters)
            emitter.Bursts = [new(0, 20)];

        Emitter.AdvanceAll(0.1f);

        // The first takes 20 of the 25 and the second the 5 that are left. The third still gets
        // one, so that no effect vanishes wholly, and the sum may pass the cap.
        Assert.Equal([20, 5, 1], emitters.Select(emitter => emitter.Count));
    }

    [Fact]
    public void A_particle_keeps_its_picture_of_the_sheet_turns_and_is_braked()
    {
        using var drawing = new TestDrawing();
        // Pictures count from 0, row by row from the top: 6 is column 2 of row 1, whose lower left
        // corner is at 2 / 4 and, from below, 2 / 4.
        var emitter = Add();
        (emitter.SheetColumns, emitter.SheetRows, emitter.SheetPicture) = (4, 4, 6);
        (emitter.Life, emitter.Size, emitter.Spin, emitter.Speed, emitter.Drag) = (9, 2, 90, 8, MathF.Log(2));
        emitter.Bursts = [new(0, 1)];

        Emitter.AdvanceAll(0.01f);
        Emitter.AdvanceAll(1);
        drawing.Frame(seconds: 0);

        // Half its speed is left, and its lower left corner has gone to the lower right.
        var corner = drawing.List.Triangles[drawing.Items[0].First];
        Assert.Equal(new Vector2(0.5f, 0.5f), corner.Uv);
        Assert.True(Vector3.Distance(new(1, -1, 5 + 4), corner.Position) < 0.001f, corner.Position.ToString());
    }

    private static Emitter Add()
    {
        var emitter = new Node("Emitter") { Position = new(0, 0, 5) }.Add<Emitter>();
        emitter.Shared = new(TestDrawing.Glass);
        return emitter;
    }
}
