namespace Engine.Tests;

/// <summary>Writes down every call that it gets, with the name of its node.</summary>
internal class Diary : Component, IFixedStep, IEveryFrame, IAfterFrame, IAppEvents
{
    private static readonly List<string> Lines = [];

    /// <summary>What a test wants to happen inside a call; the text is the line just written.</summary>
    public static Action<string>? During { get; set; }

    public static void Begin()
    {
        Lines.Clear();
        During = null;
    }

    public static void Write(string line)
    {
        Lines.Add(line);
        During?.Invoke(line);
    }

    /// <summary>All lines since the last reading.</summary>
    public static string Read()
    {
        var text = string.Join(", ", Lines);
        Lines.Clear();
        return text;
    }

    public void FixedStep() => Write($"{Name} step");

    public void EveryFrame() => Write($"{Name} frame");

    public void AfterFrame() => Write($"{Name} after");

    public void AppPaused(bool paused) => Write($"{Name} {(paused ? "paused" : "resumed")}");

    public void AppFocused(bool focused) => Write($"{Name} {(focused ? "focused" : "unfocused")}");

    protected override void OnCreated() => Write($"{Name} created");

    protected override void OnEnabled() => Write($"{Name} enabled");

    protected override void OnStarted() => Write($"{Name} started");

    protected override void OnDisabled() => Write($"{Name} disabled");

    protected override void OnDestroyed() => Write($"{Name} destroyed");
}

/// <summary>Writes down its life only, so that the calls of each frame don't hide it.</summary>
internal sealed class LifeDiary : Component
{
    protected override void OnCreated() => Diary.Write($"{Name} created");

    protected override void OnEnabled() => Diary.Write($"{Name} enabled");

    protected override void OnStarted() => Diary.Write($"{Name} started");

    protected override void OnDisabled() => Diary.Write($"{Name} disabled");

    protected override void OnDestroyed() => Diary.Write($"{Name} destroyed");
}
