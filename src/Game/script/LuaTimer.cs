using Lua;

namespace Meridel;

/// <summary>Calls script functions after a time, and again for as long as they answer true.</summary>
public static class LuaTimer
{
    private static readonly Dictionary<int, LuaTimerObj> TimersList = [];
    private static readonly List<int> _walked = [];
    private static int idSeq = 1;
    private static TimeSpan? mPauseStartupTime;

    /// <summary>Always goes forward: a set clock or summer time does not move it.</summary>
    internal static TimeSpan Now => LuaManager.Time.GetElapsedTime(0);

    internal static int NextId => idSeq;

    /// <param name="delay">Milliseconds up to the first call.</param>
    /// <param name="cycle">Milliseconds between two calls; 0 = one call only.</param>
    /// <param name="onTimer">Gets the timer's id.</param>
    public static int Add(int delay, int cycle, LuaFunction? onTimer)
    {
        var id = idSeq++;
        TimersList[id] = new LuaTimerObj(id, delay, cycle, onTimer);
        return id;
    }

    public static int Add(int delay, LuaFunction? onTimer) => Add(delay, 0, onTimer);

    public static void Delete(int id) => TimersList.Remove(id);

    public static void ClearAll() => TimersList.Clear();

    /// <summary>Once a frame.</summary>
    public static void Update()
    {
        // Functions add and delete timers; new ones wait for the next frame.
        _walked.Clear();
        _walked.AddRange(TimersList.Keys);
        foreach (var id in _walked)
        {
            if (TimersList.TryGetValue(id, out var timer))
                timer.Update();
        }
    }

    /// <summary>Timers go on during a pause; its end puts off their next calls by its length.</summary>
    public static void SetPause(bool value)
    {
        if (value)
        {
            mPauseStartupTime ??= Now;
            return;
        }

        if (mPauseStartupTime is not { } start)
            return;

        var length = (int)(Now - start).TotalMilliseconds;
        foreach (var timer in TimersList.Values)
            timer.PutOff(length);

        mPauseStartupTime = null;
    }
}
