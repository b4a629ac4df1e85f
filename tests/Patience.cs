using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Meridel.Testing;

/// <summary>
/// The one way to wait for what other threads and programs do, which comes at no fixed frame. It goes on the moment
/// that it is so. The bound only ends a test that would hang, and is long because the machine may be busy.
/// </summary>
internal static class Patience
{
    private const int MostSeconds = 90;

    /// <summary>Takes the step again and again until it is so.</summary>
    /// <param name="mostSteps">A second bound, for steps that move the game's clock.</param>
    /// <param name="pause">Milliseconds before each step. 0: none for the first few, for what is a moment away.</param>
    /// <exception cref="TimeoutException">It did not come.</exception>
    public static void Until(
        Func<bool> isSo,
        Action? step = null,
        [CallerArgumentExpression(nameof(isSo))] string what = "",
        int mostSteps = int.MaxValue,
        int pause = 1)
    {
        if (!Comes(isSo, step, MostSeconds, mostSteps, pause))
            throw new TimeoutException($"Waited in vain for {what}");
    }

    /// <summary>The same for what may fail to come.</summary>
    public static bool Comes(
        Func<bool> isSo, Action? step = null, double seconds = MostSeconds, int mostSteps = int.MaxValue, int pause = 1)
    {
        var start = Stopwatch.GetTimestamp();
        var spinner = new SpinWait();
        for (var steps = 0; !isSo(); steps++)
        {
            if (steps == mostSteps || Stopwatch.GetElapsedTime(start).TotalSeconds > seconds)
                return false;

            if (pause > 0)
                Thread.Sleep(pause);
            else
                spinner.SpinOnce();

            step?.Invoke();
        }

        return true;
    }
}
