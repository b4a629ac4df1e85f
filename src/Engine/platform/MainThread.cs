namespace Engine;

/// <summary>The thread that runs the frames. Everything but log, mixer and bundle reader belongs to it.</summary>
public static class MainThread
{
    private static readonly Lock Gate = new();
    private static List<Action> _posted = [], _running = [];
    private static int _thread;

    public static bool IsCurrent => Environment.CurrentManagedThreadId == _thread;

    /// <summary>Runs at the start of the next frame, in order of arrival. Any thread may call it.</summary>
    public static void Post(Action work)
    {
        lock (Gate)
            _posted.Add(work);
    }

    internal static void Start() => _thread = Environment.CurrentManagedThreadId;

    /// <summary>Work that is posted meanwhile waits for the next frame.</summary>
    internal static void RunPosted()
    {
        lock (Gate)
            (_posted, _running) = (_running, _posted);

        foreach (var work in _running)
            Guard.Call(work);

        _running.Clear();
    }

    internal static void Reset()
    {
        lock (Gate)
            _posted.Clear();
    }
}
