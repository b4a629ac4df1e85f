using Meridel;

namespace Game.Tests;

/// <summary>A clock that stands until the test moves it.</summary>
internal sealed class TestClock : TimeProvider, IDisposable
{
    public TestClock() => LuaManager.Time = this;

    /// <summary>What timers count by; a day has passed when the test begins.</summary>
    public TimeSpan Elapsed { get; set; } = TimeSpan.FromDays(1);

    public DateTime Local { get; set; } = new(2028, 2, 29, 13, 30, 15);

    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
    public override long GetTimestamp() => Elapsed.Ticks;
    public override long TimestampFrequency => TimeSpan.TicksPerSecond;
    public override DateTimeOffset GetUtcNow() => new(Local, TimeSpan.Zero);

    public void Dispose() => LuaManager.Time = TimeProvider.System;
}
