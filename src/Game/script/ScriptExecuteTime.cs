using System.Diagnostics;

namespace Meridel;

/// <summary>A stopwatch for scripts.</summary>
public sealed class ScriptExecuteTime
{
    private readonly Stopwatch stopWatch = new();

    public static ScriptExecuteTime Instance { get; } = new();

    public void Start() => stopWatch.Restart();

    /// <summary>Logs the milliseconds as an error, which every log shows.</summary>
    public void Stop()
    {
        stopWatch.Stop();
        Repo.LogError($"Execute Time : {stopWatch.ElapsedMilliseconds}");
    }
}
