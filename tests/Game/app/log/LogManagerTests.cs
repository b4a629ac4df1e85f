namespace Game.Tests;

public sealed class LogManagerTests : TestGame
{
    private const uint Kept = (uint)(EOutputType.ToNet | EOutputType.ToScreen);

    private readonly Dictionary<string, string> _systemInfo = [];

    public LogManagerTests() => LogSources.SetSystemInfo = _systemInfo.Add;

    public override void Dispose()
    {
        LogSources.SetSystemInfo = (_, _) => { };
        Repo.I!.AddLogSwitch(ELogType.SDK, Kept);
        base.Dispose();
    }

    [Fact]
    public void The_console_brings_up_a_log_that_keeps_four_types_of_lines()
    {
        var kept = Enum.GetValues<ELogType>().Where(type => Repo.I!.IsSwitchOn(type, EOutputType.ToNet));

        Assert.Equal([ELogType.Init, ELogType.SDK, ELogType.NetEvent, ELogType.Exception], kept);
        Assert.Same(DebugManager.repo, Repo.I);
    }

    [Fact]
    public void The_log_names_the_machine()
    {
        LogManager.LogSystemInfo();

        Assert.EndsWith($"[SDK] DeviceUniqueIdentifier:{Device.Id}\r\n", Repo.GetRecentLog(18));
        Assert.EndsWith($"[SDK] Screen Height:{App.ScreenSize.Y}\r\n", Repo.GetRecentLog(1));
        Assert.EndsWith("[SDK] osName:\r\n", Repo.GetRecentLog(0));
    }

    [Fact]
    public void The_machine_is_known_to_others_even_when_its_lines_are_switched_off()
    {
        Repo.I!.DeleteLogSwitch(ELogType.SDK);
        Repo.LogError("before");
        ExpectError("before");

        LogManager.LogSystemInfo();

        Assert.EndsWith(" before\r\n", Repo.GetRecentLog(0));
        Assert.Equal(["Processor", "PhysicMemory", "AppVerison", "ScreenWidth", "ScreenHeight", "OSName"], _systemInfo.Keys);
        Assert.Equal(App.Version, _systemInfo["AppVerison"]);
    }
}
