using Lua;

namespace Meridel;

/// <summary>One timer of a script.</summary>
public sealed class LuaTimerObj
{
    private readonly LuaFunction? _OnTimer;
    private TimeSpan _LastTicks; // when it was made or last called
    private TimeSpan _Delay;     // up to the first call; zero once that is due

    internal LuaTimerObj(int id, int delay, int cycle, LuaFunction? onTimer)
    {
        ID = id;
        _OnTimer = onTimer;
        _LastTicks = LuaTimer.Now;
        _Delay = TimeSpan.FromMilliseconds(delay);
        Interval = TimeSpan.FromMilliseconds(cycle);
    }

    public int ID { get; }

    public TimeSpan Interval { get; }

    public void AddDelay(int addDelay) => _Delay += TimeSpan.FromMilliseconds(addDelay);

    internal void PutOff(int milliseconds)
    {
        if (_Delay > TimeSpan.Zero)
            AddDelay(milliseconds);
        else
            _LastTicks += TimeSpan.FromMilliseconds(milliseconds);
    }

    internal void Update()
    {
        var now = LuaTimer.Now;
        var wait = _Delay > TimeSpan.Zero ? _Delay : Interval;
        if (wait > TimeSpan.Zero && now - _LastTicks < wait)
            return;

        _Delay = TimeSpan.Zero;
        _LastTicks = now;
        if (_OnTimer is null)
            return;

        // After an error there is no answer, so the timer ends and the others go on.
        var goesOn = new ScriptCall(_OnTimer).With(ID).Answer<bool>();
        if (!goesOn || Interval == TimeSpan.Zero)
            LuaTimer.Delete(ID);
    }
}
