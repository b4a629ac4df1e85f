/*
 * Checks that frames allocate no managed memory once the engine has warmed up. Both tests build a
 * crowd of 200 units, run 100 frames so that buffers can grow to their lasting size, and then
 * compare the allocation counter before and after 300 more. The first test exercises movement,
 * waiting and switching through Mover; the second adds clips, sliders, particles and drawing. The
 * code of the components and of the Frames loop runs inside the measured span, so an allocation
 * there fails the test as well.
 */
using System.Collections;

namespace Engine.Tests;

public class GarbageTests
{
    [Fact]
    public void Three_hundred_warm_frames_allocate_nothing()
    {
        using var world = new TestWorld();
        var parent = new Node("units");
        for (var i = 0; i < 200; i++)
            new Node("foot", new Node("unit", parent) { Position = new Vector3(i, 0, 0) }).Add<Mover>();

        world.Frame(100);
        // The counter covers the current thread only, so the frames have to run on this one.
        var before = GC.GetAllocatedBytesForCurrentThread();
        world.Frame(300);
        // Read into a variable before the assertion, so that nothing allocated by Assert can be
        // counted.
        var after = GC.GetAllocatedBytesForCurrentThread();

        Assert.Equal(0, after - before);
    }

    [Fact]
    public void A_filled_scene_allocates_nothing_either()
    {
        using var ui = new TestUi();
        new Node("Camera") { Position = new Vector3(0, 30, -30), Angles = new Vector3(40, 0, 0) }.Add<Camera>();
        var look = new Material(Shader.Grey);
        var body = new Mesh();
        body.Set(new Vertex[3], [0, 1, 2]);
        var steps = new ClipTrack("leg", ClipTrack.Angles, [new ClipKey(0, Vector4.Zero), new ClipKey(1, new Vector4(90, 0, 0, 0))]);
        var walk = Clip.FromTracks("walk", 1, 30, loops: true, [steps]);
        walk.AddEvent(0.5f, "step", null);

        var units = new List<Unit>();
        var bars = new List<Slider>();
        for (var i = 0; i < 200; i++)
        {
            var unit = new Node("unit") { Position = new Vector3(i % 20 - 10, 0, i / 20) }.Add<Unit>();
            var leg = new Node("leg", unit.Node).Add<MeshDrawable>();
            (leg.Mesh, leg.Shared) = (body, look);
            unit.Node.Add<ClipPlayer>().Clips = [walk];
            unit.Node.Get<ClipPlayer>()!.Play("walk");
            units.Add(unit);

            // A grid of 20 columns and 10 rows: i = 45 lies in column 5 and row 2, at (300, 120).
            bars.Add(TestUi.Element<Slider>(ui.Root, i % 20 * 60, i / 20 * 60, 50, 20));
            bars[i].Bar = TestUi.Element<Picture>(bars[i].Node, 0, 0, 0, 0).Node.Get<UiRect>();
        }

        var smoke = new Node("smoke").Add<Emitter>();
        (smoke.Shared, smoke.Loop, smoke.Rate, smoke.Life) = (look, true, 400, 1);

        Frames(100);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Frames(300);

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        // At 400 particles a second that live for 1 s, about 400 exist at a time. This proves that
        // the emitter was really at work while nothing was allocated.
        Assert.InRange(smoke.Count, 300, 500);
        // The event at 0.5 s comes once in each round of 1 s: at 0.5, 1.5 and so on up to 12.5,
        // which makes 13; the next would be due at 13.5.
        Assert.All(units, unit => Assert.Equal(13, unit.Steps)); // 400 frames of 33 ms are 13.2 s
        Assert.All(units, unit => Assert.True(unit.Node.GetBelow<Drawable>()!.IsVisible));

        void Frames(int count)
        {
            for (var frame = 0; frame < count; frame++)
            {
                // Each bar gets a new value in each frame, from 0 to 0.99, so the interface has
                // changes to handle while it is measured.
                for (var i = 0; i < bars.Count; i++)
                    bars[i].Value = (i + frame) % 100 / 100f;

                ui.Frame();
            }
        }
    }

    private sealed class Unit : Component, IFixedStep, IClipEvents
    {
        public int Steps { get; private set; }

        public void FixedStep() => Node.Move(new Vector3(0, 0, 0.01f), ownAxes: true);

        public void ClipEvent(string name, object? argument) => Steps++;
    }

    // Moves, looks at its place, waits in every way, and leaves the phases now and then as pooled units do.
    private sealed class Mover : Component, IFixedStep, IEveryFrame, IAfterFrame
    {
        private int _steps;

        public void FixedStep()
        {
            Node.Parent!.Move(new Vector3(0, 0, 0.1f));
            Node.Parent.Turn(new Vector3(0, 5, 0));
            // Leaves the phases at steps 10, 20 and so on. Only Wake switches the component on
            // again, so its routine has to go on while the component is disabled.
            if (++_steps % 10 == 0)
                Enabled = false;
        }

        /// <summary>
        /// Reads the place in the world after the parent has moved and turned. A hundredth of it
        /// keeps the offset small: a world x of 100 becomes a local x of 1.
        /// </summary>
        public void EveryFrame() => Node.LocalPosition = Node.Position * 0.01f;

        public void AfterFrame() => Node.LookAt(Vector3.Zero);

        protected override void OnCreated() => Run(Wake());

        private IEnumerator Wake()
        {
            // Endless, so the iterator is allocated once in OnCreated, before the measuring; a
            // routine started anew in each round would show up in the count.
            while (true)
            {
                yield return null;
                yield return Wait.Seconds(0);
                yield return Wait.Seconds(0.1f);
                yield return Wait.FixedStep;
                yield return Wait.RealSeconds(0.05f);
                yield return Wait.FrameEnd;
                Enabled = true;
            }
        }
    }
}
