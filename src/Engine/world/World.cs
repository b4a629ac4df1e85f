using System.Diagnostics;
using System.Reflection;
using System.Security.Cryptography;

namespace Engine;

/// <param name="Seed">Of the random numbers; 0 gives others in each run.</param>
public record WorldOptions(IFront Front, Assembly[] ComponentAssemblies, string PackageFolder, string DataFolder, int Seed = 0)
{
    /// <summary>Files are read at once instead of on other threads: whatever the disk does, each run has the same frames.</summary>
    public bool IsRepeatable { get; init; }
}

/// <summary>The running engine, one at a time. Disposing it destroys all nodes and resets the engine's static state.</summary>
public sealed class World : IDisposable
{
    // The engine's components come before the game's, however late they are created.
    private const long GameOrder = 1L << 40;

    private static Thread? _warmUp;

    private readonly Phase<IAppEvents> _appEvents;
    private readonly Phase<IFixedStep> _fixedStep = new(2, static c => c.FixedStep());
    private readonly Phase<IEveryFrame> _everyFrame = new(4, static c => c.EveryFrame());
    private readonly Phase<IAfterFrame> _afterFrame = new(8, static c => c.AfterFrame());
    private readonly Phase<IDebugGui> _debugGui = new(16, DebugGui.Draw);
    private readonly Action[] _frame, _step;
    private readonly List<Component> _unstarted = [];
    private readonly List<EngineObject> _leaving = [];
    private long _lastOrder;
    private float _realSeconds;
    private Action<IAppEvents> _news = static _ => { };

    public World(WorldOptions options)
    {
        if (Current is not null)
            throw new InvalidOperationException("Only one world can run at a time");

        _warmUp?.Join();
        Options = options;
        _appEvents = new(1, c => _news(c));

        // What happens in a frame, and in each fixed step of it, in this order. Each part may fail alone.
        _frame =
        [
            PlatformLoop.HandOver,
            ReadInput,
            () => Clock.BeginFrame(_realSeconds),
            RunSteps,
            StartNew,
            UiLoop.Pointers,
            () => Call(_everyFrame),
            Routines.EveryFrame,
            MotionLoop.Tweens,
            DrawLoop.Particles,
            () => Call(_afterFrame),
            MotionLoop.PoseNew,
            () => DebugGui.Frame(_debugGui),
            UiLoop.Layout,
            SoundLoop.Frame,
            () => DrawLoop.Frame(Options.Front),
            Routines.FrameEnd,
            DestroyLeaving,
            ContentLoop.ChangeScene,
        ];
        _step =
        [
            StartNew,
            PathLoop.Pass,
            () => MotionLoop.Step(Clock.StepLength),
            () => Call(_fixedStep),
            // What is new starts now, whether or not it touches something.
            StartNew,
            Contacts.Pass,
            Routines.FixedStep,
            // So that nothing begins or ends later when a frame has more steps.
            StartNew,
            DestroyLeaving,
        ];

        Current = this;
        try
        {
            Chance.Seed(options.Seed);
            TypeNames.Use(options.ComponentAssemblies);
            PlatformLoop.Start(options);
            ContentLoop.Start(options);
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    internal static World? Current { get; private set; }

    /// <summary>Is asked before each fixed step. False puts it off: game time stands until a later frame may go on.</summary>
    public static Func<bool>? MayStep { get; set; }

    /// <summary>Where nodes and routines live. They cannot be without a world.</summary>
    internal static World Running => Current ?? throw new InvalidOperationException("There is no world");

    internal WorldOptions Options { get; }

    internal Routines Routines { get; } = new();

    /// <summary>The nodes without a parent, in order. Node.IsKept tells which of them survive a scene change.</summary>
    internal List<Node> Roots { get; } = [];

    /// <summary>Counts frames from their very beginning on; a wait for the next frame compares it.</summary>
    internal int FrameNumber { get; private set; }

    /// <summary>Real time that the fixed steps of the last frame took.</summary>
    internal TimeSpan StepsTime { get; private set; }

    /// <summary>
    /// Opening a window takes its time. Called before, this lets another thread get ready what the first scene needs of
    /// the runtime: types, hashes, the reader of files.
    /// </summary>
    public static void WarmUp(params Assembly[] componentAssemblies)
    {
        _warmUp = new Thread(() => Guard.Call(() =>
        {
            SHA256.HashData([]);
            TypeNames.Use(componentAssemblies);
            TypeNames.Find(nameof(Camera));
            ContentLoop.WarmUp();
        }));
        _warmUp.Start();
    }

    /// <summary>Runs one frame. False once quitting was asked; that frame still ran whole.</summary>
    public bool Frame(float realSeconds)
    {
        ObjectDisposedException.ThrowIf(Current != this, this);

        FrameNumber++;
        _realSeconds = realSeconds;
        foreach (var part in _frame)
            Guard.Call(part);

        return !App.QuitAsked;
    }

    public void Dispose()
    {
        if (Current != this)
            return;

        DestroyLeaving();
        DestroyRoots(keptToo: true);
        ReadOnlySpan<Action> resets =
        [
            SoundLoop.Reset, DrawLoop.Reset, UiLoop.Reset, MotionLoop.Reset, PathLoop.Reset, Contacts.Reset,
            DebugGui.Reset, ContentLoop.Reset, PlatformLoop.Reset, EngineLog.ForgetFailures,
        ];
        foreach (var reset in resets)
            Guard.Call(reset);

        TypeNames.Reset();
        Layers.Reset();
        Clock.Reset();
        MayStep = null;
        Current = null;
    }

    /// <summary>Destroys the nodes of the present scene, and begins the time of the next.</summary>
    internal void ClearScene()
    {
        DestroyRoots(keptToo: false);
        Clock.BeginScene();
    }

    /// <summary>Starts what is new. Nobody is called for a step, a pointer or a frame before it has started.</summary>
    internal void StartNew()
    {
        if (_unstarted.Count == 0)
            return;

        // The calls may add more at the end.
        _unstarted.Sort(static (a, b) => a.CallOrder.CompareTo(b.CallOrder));
        for (var i = 0; i < _unstarted.Count; i++)
            _unstarted[i].TellStarted();

        _unstarted.Clear();
    }

    internal void DestroyLater(EngineObject leaving) => _leaving.Add(leaving);

    internal long NextOrder(Component component) =>
        ++_lastOrder + (component.GetType().Assembly == typeof(World).Assembly ? 0 : GameOrder);

    /// <summary>Takes a component that begins to run into the phases it asks for.</summary>
    internal void Enlist(Component component)
    {
        if (!component.IsStarted)
            _unstarted.Add(component);

        _appEvents.Offer(component);
        _fixedStep.Offer(component);
        _everyFrame.Offer(component);
        _afterFrame.Offer(component);
        _debugGui.Offer(component);
    }

    private void Call<T>(Phase<T> phase) where T : class
    {
        StartNew();
        phase.Run();
    }

    private void RunSteps()
    {
        var start = Stopwatch.GetTimestamp();
        while (Clock.NextStep())
        {
            if (MayStep?.Invoke() == false)
            {
                Clock.PutOffStep();
                break;
            }

            foreach (var part in _step)
                Guard.Call(part);
        }

        StepsTime = Stopwatch.GetElapsedTime(start);
    }

    private void ReadInput()
    {
        var news = PlatformLoop.ReadInput(_realSeconds);
        if ((news & AppNews.Slept) != 0)
        {
            Tell(static c => c.AppPaused(true));
            Tell(static c => c.AppPaused(false));
        }

        if ((news & AppNews.FocusLost) != 0)
            Tell(static c => c.AppFocused(false));
        if ((news & AppNews.FocusGained) != 0)
            Tell(static c => c.AppFocused(true));
    }

    private void Tell(Action<IAppEvents> news)
    {
        _news = news;
        Call(_appEvents);
    }

    private void DestroyLeaving()
    {
        for (var i = 0; i < _leaving.Count; i++)
            Guard.Call(_leaving[i], static o => o.DestroyNow());

        _leaving.Clear();
    }

    private void DestroyRoots(bool keptToo)
    {
        // The last calls may create more nodes: these stand at the end, and their turn comes too.
        for (var i = 0; i < Roots.Count;)
        {
            var root = Roots[i];
            if (root.IsEnding || root.IsKept && !keptToo)
                i++;
            else
                root.DestroyNow();
        }
    }
}
