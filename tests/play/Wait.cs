using System.Diagnostics;

namespace Play.Tests;

internal static class Wait
{
    private const int Patience = 90; // seconds: the machine may be busy with other things

    /// <summary>Looks again and again, until patience ends or the check throws.</summary>
    public static void For(Func<bool> isDone, string what, Action check)
    {
        var start = Stopwatch.GetTimestamp();
        while (!isDone())
        {
            check();
            Assert.True(Stopwatch.GetElapsedTime(start).TotalSeconds < Patience, $"Waited {Patience} s for {what}");
            Thread.Sleep(15);
        }
    }
}
