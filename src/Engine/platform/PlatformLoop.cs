namespace Engine;

/// <summary>What the components are to hear of this frame.</summary>
[Flags]
internal enum AppNews { None = 0, Slept = 1, FocusGained = 2, FocusLost = 4 }

/// <summary>What the world calls of this folder in each frame.</summary>
internal static class PlatformLoop
{
    private const float SleepGap = 10;

    private static readonly InputState State = new();
    private static bool _focused;

    public static void Start(WorldOptions options)
    {
        MainThread.Start();
        App.Start(options);
        _focused = true;
    }

    /// <summary>First in a frame: posted work in order of arrival.</summary>
    public static void HandOver() => MainThread.RunPosted();

    /// <summary>
    /// Second in a frame: input and window. The world passes the news on to its components; "slept" is
    /// paused, then resumed.
    /// </summary>
    public static AppNews ReadInput(float realSeconds)
    {
        var front = App.Front!;
        front.ReadInput(State);
        App.Resize(front.ScreenSize);
        Input.Read(State, App.ScreenSize);
        if (State.CloseAsked)
            App.Quit();

        var news = realSeconds >= SleepGap ? AppNews.Slept : AppNews.None;
        if (State.Focused != _focused)
            news |= State.Focused ? AppNews.FocusGained : AppNews.FocusLost;

        _focused = State.Focused;
        return news;
    }

    /// <summary>The world ends: settings are saved, nothing of it is left.</summary>
    public static void Reset()
    {
        Settings.Save();
        MainThread.Reset();
        Input.Reset();
        App.Reset();
    }
}
