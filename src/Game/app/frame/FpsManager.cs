/*
 * Counts frames and turns them into a reading about once a second, then keeps running sums over a
 * sliding window of such readings. Update makes the reading, Add puts it into the queue and
 * removes those that are too old, and Count books each of them in or out as low or high. The
 * averages and rates are computed from these sums when asked for, without a walk through the
 * queue.
 */
namespace Meridel;

/// <summary>Measures the frame rate once a second of game time, and keeps the readings of the last while.</summary>
public sealed class FpsManager
{
    private readonly Queue<(float Fps, float Time)> m_AllFpsItems = new();

    private float m_LastCalcTime;
    private int m_AccumulatedFrames;

    // Readings below this are low; the window is this many seconds long.
    private float m_FpsBenchmarkValue = 18, m_FpsBenchmarkTime = 20;

    private float m_AccumulatedLowFps, m_AccumulatedHighFps;
    private int m_AccumulatedLowFpsCount, m_AccumulatedHighFpsCount;

    public static FpsManager Instance { get; } = new();

    /// <summary>Raised once, when the window is first full.</summary>
    public Action? StatisticsPrepareOkEvent;
    public bool StatisticsPrepareOkFirstTime { get; private set; }

    public float Fps { get; private set; }
    public float PastTotalGatherCount => m_AccumulatedLowFpsCount + m_AccumulatedHighFpsCount;
    public float PastAverageFps => Share(m_AccumulatedLowFps + m_AccumulatedHighFps);
    public float PastLowFpsRate => Share(m_AccumulatedLowFpsCount);
    public float PastHighFpsRate => Share(m_AccumulatedHighFpsCount);

    /// <summary>Begins anew with the configured values.</summary>
    public void LoadCfgData()
    {
        m_FpsBenchmarkValue = GameParam.FpsManager_FpsBenchmarkValue;
        m_FpsBenchmarkTime = GameParam.FpsManager_FpsBenchmarkTime;
        // The queue and the sums are emptied together with the change of benchmark. A reading
        // booked in as high under the old value could otherwise be booked out as low.
        m_AllFpsItems.Clear();
        m_AccumulatedLowFps = m_AccumulatedHighFps = 0;
        m_AccumulatedLowFpsCount = m_AccumulatedHighFpsCount = 0;
    }

    /// <summary>Every frame.</summary>
    public void Update()
    {
        var elapsed = Clock.Now - m_LastCalcTime;
        if (elapsed < 1)
        {
            m_AccumulatedFrames++;
            return;
        }

        // Divides by the time that really passed: 45 counted frames in 1.5 seconds give 30.
        Fps = m_AccumulatedFrames / elapsed;
        m_LastCalcTime = Clock.Now;
        m_AccumulatedFrames = 0;
        Add(Fps, Clock.Now);
    }

    private void Add(float fps, float now)
    {
        Count(fps, 1);
        m_AllFpsItems.Enqueue((fps, now));
        // Has to come before the removal below. With a window of 20 seconds, an oldest reading of
        // 20.4 seconds proves the window full, but once it is removed the next may be only 19.4
        // seconds old.
        if (!StatisticsPrepareOkFirstTime && now - m_AllFpsItems.Peek().Time >= m_FpsBenchmarkTime)
        {
            StatisticsPrepareOkFirstTime = true;
            StatisticsPrepareOkEvent?.Invoke();
        }

        // The reading just added has age 0, so with a window of zero or more seconds the loop
        // stops there at the latest and never peeks into an empty queue.
        while (now - m_AllFpsItems.Peek().Time > m_FpsBenchmarkTime)
            Count(m_AllFpsItems.Dequeue().Fps, -1);
    }

    private void Count(float fps, int sign)
    {
        if (fps < m_FpsBenchmarkValue)
        {
            m_AccumulatedLowFps += sign * fps;
            m_AccumulatedLowFpsCount += sign;
        }
        else
        {
            m_AccumulatedHighFps += sign * fps;
            m_AccumulatedHighFpsCount += sign;
        }
    }

    /// <summary>
    /// Gives 0 before the first reading instead of dividing by zero; 5 low readings among 20 give
    /// 0.25.
    /// </summary>
    private float Share(float part) => PastTotalGatherCount == 0 ? 0 : part / PastTotalGatherCount;
}
