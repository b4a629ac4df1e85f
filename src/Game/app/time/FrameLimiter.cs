namespace Meridel;

/// <summary>Lets a task run at most a given number of times per second of battle time, without drifting.</summary>
public sealed class FrameLimiter
{
    // The clock adds up floats: without this a pass on the very step of its due time comes one step late.
    private const float Tolerance = 0.0001f;

    private float _interval;
    private float _lastTime; // -1 = the next call passes
    private float _seenTime; // of the last call; the one above may lie ahead of it, by the tolerance

    public FrameLimiter(float fps) => Init(fps);

    /// <summary>Battle time between the last two passes.</summary>
    public float DeltaTime { get; private set; }

    public void Init(float fps)
    {
        if (!IsValid(fps))
            fps = 1;

        _interval = 1 / fps;
        _lastTime = -1;
        DeltaTime = 0;
    }

    /// <summary>From now on every call passes, until Init.</summary>
    public void Reset()
    {
        DeltaTime = 0;
        _interval = 0;
        _lastTime = 0;
    }

    /// <summary>The argument is not read: the gate always goes by the battle clock.</summary>
    public bool FramePass(float currentTime = 0)
    {
        var now = TsTime.realtimeSinceStartup;
        var isNewBattle = now < _seenTime; // it sets the clock back to 0
        _seenTime = now;
        if (_lastTime < 0 || isNewBattle)
        {
            _lastTime = now;
            return true;
        }

        var elapsed = now - _lastTime;
        if (elapsed < _interval - Tolerance)
            return false;

        DeltaTime = elapsed;
        // One interval of lateness is made up by the next call; more is dropped.
        _lastTime = elapsed > 2 * _interval ? now - _interval : now - (elapsed - _interval);
        return true;
    }

    internal void ResetFps(float fps)
    {
        if (!IsValid(fps))
            return;

        _interval = 1 / fps;
        _lastTime = _seenTime = TsTime.realtimeSinceStartup;
        DeltaTime = 0;
    }

    private static bool IsValid(float fps)
    {
        if (fps >= float.Epsilon)
            return true;

        Repo.LogErrorFormat("Invalid update controller fps {0}.", fps);
        return false;
    }
}
