/*
 * Feeds FpsManager simulated seconds at a chosen rate and checks how its statistics fill up and
 * forget.
 */
namespace Game.Tests;

public sealed class FpsManagerTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly FpsManager _fps = new();

    public void Dispose() => _world.Dispose();

    private void Run(int seconds, int perSecond)
    {
        for (var i = 0; i < seconds * perSecond; i++)
        {
            _world.Frame(1, 1f / perSecond);
            _fps.Update();
        }
    }

    [Fact]
    public void Readings_leave_the_statistics_after_twenty_seconds()
    {
        var filled = 0;
        _fps.StatisticsPrepareOkEvent = () => filled++;

        // Fifteen seconds do not fill the statistics: no event yet, and all readings so far are
        // low.
        Run(seconds: 15, perSecond: 10);
        Assert.Equal((0, 1f), (filled, _fps.PastLowFpsRate));
        Assert.Equal(10, _fps.Fps, 1f);

        // At 30 seconds the last twenty hold 5 slow readings and 15 fast ones: 15 / 20 = 0.75.
        Run(seconds: 15, perSecond: 30);
        Assert.Equal(1, filled);
        Assert.Equal(30, _fps.Fps, 1.1f);
        Assert.Equal(0.75f, _fps.PastHighFpsRate, 0.05f); // of 20 readings 15

        Run(seconds: 15, perSecond: 30);
        Assert.Equal((1, 1f), (filled, _fps.PastHighFpsRate));
        Assert.Equal(30, _fps.PastAverageFps, 1.1f);
    }
}
