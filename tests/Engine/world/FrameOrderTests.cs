namespace Engine.Tests;

using System.Collections;

public class FrameOrderTests
{
    [Fact]
    public void Life_begins_inside_the_call_and_starts_before_the_first_step()
    {
        using var world = new TestWorld();
        Writer.Log.Clear();
        var node = new Node("a");

        node.Add<Writer>();
        Assert.Equal("created enabled r0", string.Join(' ', Writer.Log));
        world.Frame();
        Assert.Equal("created enabled r0 started step frame r1 after", string.Join(' ', Writer.Log));

        Writer.Log.Clear();
        node.Destroy();
        world.Frame();
        Assert.Equal("step r2 frame after r3 disabled destroyed", string.Join(' ', Writer.Log));
    }

    private sealed class Writer : Component, IFixedStep, IEveryFrame, IAfterFrame
    {
        public static readonly List<string> Log = [];
        protected override void OnCreated() => Log.Add("created");
        protected override void OnEnabled() { Log.Add("enabled"); Run(Steps()); }
        protected override void OnStarted() => Log.Add("started");
        protected override void OnDisabled() => Log.Add("disabled");
        protected override void OnDestroyed() => Log.Add("destroyed");
        public void FixedStep() => Log.Add("step");
        public void EveryFrame() => Log.Add("frame");
        public void AfterFrame() => Log.Add("after");
        private IEnumerator Steps()
        {
            Log.Add("r0");
            yield return null;
            Log.Add("r1");
            yield return Wait.FixedStep;
            Log.Add("r2");
            yield return Wait.FrameEnd;
            Log.Add("r3");
        }
    }
}
