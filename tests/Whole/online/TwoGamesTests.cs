using System.Diagnostics;

namespace Whole.Tests;

/// <summary>Two people see the same battle: every unit, on every step. The program in tests/Duel lets two games fight.</summary>
public sealed class TwoGamesTests
{
    // It is built beside this assembly.
    private static readonly string Program = Path.GetFullPath(Path.Combine(
        AppContext.BaseDirectory, "../../Duel", Path.GetFileName(AppContext.BaseDirectory.TrimEnd(Path.DirectorySeparatorChar)), "Duel.dll"));

    [Theory]
    [InlineData("fps0=60 fps1=20 lag0=0.1 lag1=0.6 jitter=0.2 hiccups=20 late=4 frugal cut=1 away=5 asyncLoads odd")]
    [InlineData("fps0=60 fps1=60 lag1=0.05 before=10 restart=25 replay")]
    public void Both_games_and_the_replay_show_the_same_battle(string troubles)
    {
        string[] arguments = [Program, "seconds=60", .. troubles.Split(' ')];
        using var duel = Process.Start(new ProcessStartInfo("dotnet", arguments) { RedirectStandardOutput = true })!;
        var report = duel.StandardOutput.ReadToEnd();
        duel.WaitForExit();
        Assert.True(duel.ExitCode == 0, report);
    }
}
