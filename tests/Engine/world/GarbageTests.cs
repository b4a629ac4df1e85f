namespace Engine.Tests;

using System.Collections;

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
        var before = GC.GetAllocatedBytesForCurrentThread();
        world.Frame(300);
        var after = GC.GetAllocatedBytesForCurrentThread();

        Assert.Equal(0, after - before);
    }

    // Moves, looks at its place, waits in every way, and leaves the phases now and then as pooled units do.
    private sealed class Mover : Component, IFixedStep, IEveryFrame, IAfterFrame
    {
        private int _steps;

        public void FixedStep()
        {
            Node.Parent!.Move(new Vector3(0, 0, 0.1f));
            Node.Parent.Turn(new Vector3(0, 5, 0));
            if (++_steps % 10 == 0)
                Enabled = false;
        }

        public void EveryFrame() => Node.LocalPosition = Node.Position * 0.01f;

        public void AfterFrame() => Node.LookAt(Vector3.Zero);

        protected override void OnCreated() => Run(Wake());

        private IEnumerator Wake()
        {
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
