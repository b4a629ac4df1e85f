namespace Meridel;

/// <summary>Numbered timers of one owner, which drives them by calling Update. They run on game time.</summary>
public sealed class TimerManager
{
    public delegate void OnTimer(int timerId);

    public enum TimerType { Repeat, Forever }

    public sealed class Timer
    {
        public int Id;
        public TimerType Type;
        public int TriggerCount;
        public int TotalTriggerCount;
        public float TriggerInterval;
        public double NextTriggerTime;
        public bool IsValid;
    }

    private const double Rounding = 1e-5; // seconds; a moment that has come but for this has come

    private static readonly Queue<Timer> TimerPool = new(64);

    private readonly List<Timer> _timerList = new(4);
    private readonly List<Timer> _newTimerList = new(4); // added since the last Update
    private OnTimer? _timerCallback;
    private int _clears; // how often all timers went; tells a running Update that its list is another one

    internal TimerManager(OnTimer timerCallback) => _timerCallback = timerCallback;

    public void AddTimer(int id, float triggerInterval) => Add(id, TimerType.Forever, triggerInterval, 1);

    public void AddTimer(int id, float triggerInterval, int totalTriggerCount) =>
        Add(id, TimerType.Repeat, triggerInterval, totalTriggerCount);

    public void RemoveTimer(int timerId)
    {
        Invalidate(_timerList, timerId);
        Invalidate(_newTimerList, timerId);
    }

    public void ClearTimer()
    {
        _clears++;
        Recycle(_timerList);
        Recycle(_newTimerList);
    }

    /// <summary>The manager is not used afterwards.</summary>
    public void Release()
    {
        _timerCallback = null;
        ClearTimer();
    }

    /// <summary>A timer that is behind fires as often as it missed.</summary>
    internal void Update()
    {
        foreach (var timer in _newTimerList)
        {
            if (timer.IsValid)
                _timerList.Add(timer);
            else
                TimerPool.Enqueue(timer);
        }

        _newTimerList.Clear();

        // A callback may remove timers, clear them all or release this manager.
        var clears = _clears;
        for (var i = 0; i < _timerList.Count; i++)
        {
            Fire(_timerList[i], clears);
            if (_clears != clears)
                return;
        }

        var kept = 0;
        for (var i = 0; i < _timerList.Count; i++)
        {
            if (_timerList[i].IsValid)
                _timerList[kept++] = _timerList[i];
            else
                TimerPool.Enqueue(_timerList[i]);
        }

        _timerList.RemoveRange(kept, _timerList.Count - kept);
    }

    private void Fire(Timer timer, int clears)
    {
        while (timer.IsValid && Clock.PreciseNow + Rounding >= timer.NextTriggerTime)
        {
            // A tiny interval would never catch up.
            var canCatchUp = timer.TriggerInterval > 2 * Rounding;
            timer.NextTriggerTime = canCatchUp ? timer.NextTriggerTime + timer.TriggerInterval : Clock.PreciseNow + 2 * Rounding;
            timer.TriggerCount++;
            _timerCallback?.Invoke(timer.Id);
            if (_clears != clears)
                return;

            if (timer.Type == TimerType.Repeat && timer.TriggerCount >= timer.TotalTriggerCount)
                timer.IsValid = false;
        }
    }

    private void Add(int id, TimerType type, float interval, int count)
    {
        if (!(interval >= float.Epsilon))
        {
            Repo.LogError("AddTimer invalid trigger interval, set to 1.");
            interval = 1;
        }

        var timer = TimerPool.TryDequeue(out var spare) ? spare : new Timer();
        timer.Id = id;
        timer.Type = type;
        timer.TriggerCount = 0;
        timer.TotalTriggerCount = Math.Max(count, 1);
        timer.TriggerInterval = interval;
        timer.NextTriggerTime = Clock.PreciseNow + interval;
        timer.IsValid = true;
        _newTimerList.Add(timer);
    }

    private static void Invalidate(List<Timer> timers, int id)
    {
        foreach (var timer in timers)
        {
            if (timer.Id == id)
                timer.IsValid = false;
        }
    }

    private static void Recycle(List<Timer> timers)
    {
        foreach (var timer in timers)
        {
            timer.IsValid = false;
            TimerPool.Enqueue(timer);
        }

        timers.Clear();
    }
}
