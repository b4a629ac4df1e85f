/*
 * Counts how often LGObjectManager steps an object that is added, removed or destroyed between
 * updates. Each test puts a Counted on a node of its own, hands it to the static manager, runs
 * updates through Step and compares the number of FrameMove calls.
 */
namespace Game.Tests;

public sealed class LGObjectManagerTests : TestGame
{
    [Theory]
    [InlineData(1)] // it took part already
    [InlineData(0)] // it had only just come
    public void An_object_that_is_released_and_reused_in_one_step_goes_on_once_a_step(int stepsBefore)
    {
        var unit = new Node("Unit").Add<Counted>();
        LGObjectManager.AddObject(unit);
        Step(stepsBefore);

        // No update runs between these two calls, so an old entry left beside the new one would
        // show as two counts a step. With stepsBefore 1 the total must be 1 + 2 = 3.
        LGObjectManager.RemoveObject(unit);
        LGObjectManager.AddObject(unit);
        Step(2);
        LGObjectManager.RemoveObject(unit);
        Step(2);
        unit.Node.DestroyNow();

        Assert.Equal(stepsBefore + 2, unit.Steps);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_destroyed_object_takes_no_part(bool isDestroyedFirst)
    {
        var unit = new Node("Unit").Add<Counted>();
        if (isDestroyedFirst)
            unit.Node.DestroyNow();

        LGObjectManager.AddObject(unit);
        if (!isDestroyedFirst)
            unit.Node.DestroyNow();

        Step(2);

        Assert.Equal(0, unit.Steps);
    }

    private static void Step(int count)
    {
        for (var i = 0; i < count; i++)
            LGObjectManager.Update(FPS_INTERVAL.FPS_INTERVAL_30);
    }

    private sealed class Counted : LGObject
    {
        public int Steps { get; private set; }

        public override void FrameMove(FPS_INTERVAL fpsInterval) => Steps++;
    }
}
