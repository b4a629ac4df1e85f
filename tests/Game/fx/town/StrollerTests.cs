/*
 * Checks where a Stroller is, and which way it faces, after given times.
 */
namespace Game.Tests;

public sealed class StrollerTests : TestGame
{
    private readonly Node _node = new("Stroller");

    public override void Dispose()
    {
        _node.DestroyNow();
        base.Dispose();
    }

    /// <summary>
    /// It walks 2 s, rests 1, walks 2, rests 1, walks 2.83 back and rests 1. The second round
    /// begins at 9.83, so 10.8 finds it near x = 1.
    /// </summary>
    [Theory]
    [InlineData(1, 1, 0, 90)]
    [InlineData(2.5f, 2, 0, 90)] // at rest
    [InlineData(4, 2, 1, 0)]
    [InlineData(10.8f, 1, 0, 90)] // on its second round
    public void It_goes_from_place_to_place_and_rests_at_each(float seconds, float x, float z, float yaw)
    {
        var stroller = _node.Add<Stroller>();
        stroller.Way = [new(2, 0, 0), new(2, 0, 2), new(0, 0, 0)];
        (stroller.Speed, stroller.Rest) = (1, 1);

        Frame((int)(seconds / Clock.StepLength));

        Assert.Equal(x, _node.Position.X, 0.15f);
        Assert.Equal(z, _node.Position.Z, 0.15f);
        Assert.Equal(yaw, _node.Angles.Y, 0.01f);
    }
}
