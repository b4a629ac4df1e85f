/*
 * Logs a failed tracking result and reads the recent log back, to check that values of null get no
 * line of their own. The log is created here by hand, and Dispose releases it.
 */
namespace Game.Tests;

public sealed class AttributionLogTests : IDisposable
{
    private readonly TestWorld _world = new();

    public void Dispose()
    {
        Repo.Release();
        _world.Dispose();
    }

    [Fact]
    public void An_answer_is_logged_without_what_the_service_leaves_out()
    {
        var log = new Repo();
        log.Init();
        log.AddLogSwitch(ELogType.Temp, (uint)EOutputType.ToScreen);

        new AttributionLog().EventFailed(new TrackingResult("No network", Timestamp: null, Adid: null, WillRetry: true));

        // GetRecentLog(0) is the newest entry, so three entries are read at ages 2, 1, 0: oldest
        // first.
        Assert.Collection(Enumerable.Range(0, Repo.GetRecentLogCount()).Reverse().Select(age => Repo.GetRecentLog(age)!.TrimEnd()),
            line => Assert.EndsWith("Event tracking failed!", line),
            line => Assert.EndsWith("Message: No network", line),
            line => Assert.EndsWith("WillRetry: True", line));
    }
}
