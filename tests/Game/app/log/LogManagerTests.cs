/*
 * Checks the lines about the machine that LogManager writes into the log, and the values it passes
 * to NativeSDKManager. The DebugManager added in the constructor brings up the Repo that both
 * tests read, and Dispose releases it again because it is static.
 */
namespace Game.Tests;

public sealed class LogManagerTests : IDisposable
{
    private readonly TestWorld _world = new();

    public LogManagerTests() => new Node("Game").Add<DebugManager>();

    public void Dispose()
    {
        Repo.Release();
        _world.Dispose();
    }

    [Fact]
    public void The_console_brings_up_the_log_which_then_names_the_machine()
    {
        LogManager.LogSystemInfo();

        Assert.Equal(20, Repo.GetRecentLogCount()); // the console's own line, 18 facts and the system's name
        // Recent lines are counted back from the newest, so of 20 lines index 19 is the oldest.
        Assert.EndsWith("[Init] DM Init OK\r\n", Repo.GetRecentLog(19));
        Assert.EndsWith($"[SDK] DeviceUniqueIdentifier:{Device.Id}\r\n", Repo.GetRecentLog(18));
        Assert.EndsWith($"[SDK] Screen Height:{App.ScreenSize.Y}\r\n", Repo.GetRecentLog(1));
    }

    [Fact]
    public void The_machine_is_known_to_others_even_when_its_lines_are_switched_off()
    {
        Repo.I!.DeleteLogSwitch(ELogType.SDK);
        // Emptied first, so that a value left by an earlier call cannot satisfy the check below.
        NativeSDKManager.SetSystemInfo("AppVerison", "");

        LogManager.LogSystemInfo();

        Assert.Equal(1, Repo.GetRecentLogCount());
        Assert.Equal(App.Version, NativeSDKManager.GetSystemInfo("AppVerison"));
        Assert.Equal($"{App.ScreenSize.X}", NativeSDKManager.GetSystemInfo("ScreenWidth"));
    }
}
