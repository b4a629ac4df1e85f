using System.ComponentModel;
using System.Diagnostics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>The real window, with graphics card, sound device and input. All of it belongs to the thread that opened it.</summary>
public sealed class DesktopFront : IFront
{
    // Polled once a frame, half of all quick taps would be lost.
    private const int PollMilliseconds = 4;

    private readonly WindowInput _input = new();
    private readonly RaylibGpu _gpu = new();
    private readonly Lazy<RaylibSound?> _sound = new(static () => RaylibSound.TryOpen());
    private Vector2 _size;
    private int _vSync;

    /// <param name="dataFolder">
    /// Where the player's settings lie, which the window reads before there is a world. Null: the usual place.
    /// </param>
    public DesktopFront(string title, int width, int height, string? dataFolder = null)
    {
        if (dataFolder != null)
            App.UseDataFolder(dataFolder);

        // Read while the window opens, where it can do without them.
        ThreadPool.QueueUserWorkItem(static _ => ReadSettings());
        RaylibLog.Start();
        RaylibLog.Collect();
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.AlwaysRunWindow
            | (Quality.AntiAliasing >= 4 ? ConfigFlags.Msaa4xHint : 0));
        Raylib.InitWindow(width, height, title);
        RaylibLog.Collected();
        Enlarge(width, height);
        X11Buttons.Listen();
        WindowsButtons.Listen();
        _gpu.Samples = OpenGl.WindowSamples;
        _size = new(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        Quality.NoteGpu(_gpu.Name);

        Raylib.SetExitKey(KeyboardKey.Null); // Escape is the game's
        Raylib.SetWindowMinSize(320, 180);
    }

    private static void ReadSettings()
    {
        try
        {
            Settings.Has("");
        }
        catch (IOException)
        {
            // The window asks for them next, and hears it there.
        }
    }

    /// <summary>On a dense display a pixel is too small to count in. macOS enlarges by itself.</summary>
    private static void Enlarge(int width, int height)
    {
        var scale = MathF.Max(Raylib.GetWindowScaleDPI().X, 1);
        if (scale == 1 || Raylib.GetRenderWidth() != Raylib.GetScreenWidth())
            return;

        var monitor = Raylib.GetCurrentMonitor();
        var screen = new Vector2(Raylib.GetMonitorWidth(monitor), Raylib.GetMonitorHeight(monitor));
        scale = MathF.Max(1, MathF.Min(scale, MathF.Min(screen.X * 0.9f / width, screen.Y * 0.9f / height)));
        var size = new Vector2(width, height) * scale;
        Raylib.SetWindowSize((int)size.X, (int)size.Y);
        var corner = Raylib.GetMonitorPosition(monitor) + (screen - size) / 2;
        Raylib.SetWindowPosition((int)corner.X, (int)corner.Y);
    }

    /// <summary>A minimised window keeps its size.</summary>
    public Vector2 ScreenSize =>
        new Vector2(Raylib.GetRenderWidth(), Raylib.GetRenderHeight()) is { X: > 0, Y: > 0 } size ? _size = size : _size;

    public bool IsHidden => Raylib.IsWindowMinimized();

    public string Clipboard
    {
        get => Raylib.GetClipboardText_() ?? "";
        set => Raylib.SetClipboardText(value);
    }

    public IGpu Gpu => _gpu;

    /// <summary>The device opens when first asked for: that takes some 50 ms, and the first picture need not wait for it.</summary>
    public ISoundOutput? Sound => _sound.Value;

    public void ReadInput(InputState into) => _input.Read(into, ScreenSize);

    public bool OpenLink(Uri link)
    {
        try
        {
            using var _ = Process.Start(new ProcessStartInfo(link.AbsoluteUri) { UseShellExecute = true });
            return true;
        }
        catch (Exception e) when (e is Win32Exception or InvalidOperationException)
        {
            EngineLog.Write(LogKind.Warning, $"Link {link} not opened: {e.Message}");
            return false;
        }
    }

    /// <summary>Draws frames of the world at App.FrameRate until it ends.</summary>
    public void Run(World world)
    {
        // A frame counts from when it was due, not from when the thread woke: one that is on time has exactly one step.
        var due = Stopwatch.GetTimestamp();
        var last = due;
        while (world.Frame((float)Stopwatch.GetElapsedTime(last, due).TotalSeconds))
        {
            Show();

            // The window system often drops the first picture of a new window: the second follows at once.
            last = due;
            due = Clock.FrameCount > 1 ? WaitForFrame(due) : Stopwatch.GetTimestamp();
        }
    }

    /// <summary>Puts what was drawn on the screen.</summary>
    internal void Show()
    {
        if (_vSync != Quality.VSync)
        {
            _vSync = Quality.VSync;
            if (_vSync > 0)
                Raylib.SetWindowState(ConfigFlags.VSyncHint);
            else
                Raylib.ClearWindowState(ConfigFlags.VSyncHint);
        }

        _input.Poll();
        if (!IsHidden)
            Raylib.SwapScreenBuffer();
    }

    public void Dispose()
    {
        if (_sound.IsValueCreated)
            _sound.Value?.Dispose();
        Raylib.CloseWindow();
        X11Buttons.Forget();
        WindowsButtons.Forget();
    }

    /// <summary>Gathers input until the next frame is due; returns its time.</summary>
    private long WaitForFrame(long due)
    {
        // At a rate of 30 a frame lasts 33 ms, not 33.3, so that each has exactly one step.
        const int StepsASecond = 30;
        due += (long)(Stopwatch.Frequency * (double)Clock.StepLength * StepsASecond / Math.Clamp(App.FrameRate, 1, 1000));
        var now = Stopwatch.GetTimestamp();
        if (due < now)
            return now; // too late: what was missed is not caught up

        for (; now < due; now = Stopwatch.GetTimestamp())
        {
            _input.Poll();
            var left = (int)((due - now) * 1000 / Stopwatch.Frequency);
            Thread.Sleep(Math.Clamp(left, 0, PollMilliseconds));
        }

        return due;
    }
}
