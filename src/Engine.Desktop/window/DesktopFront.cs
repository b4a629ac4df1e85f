using System.Diagnostics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>The real window, with graphics card, sound device and input. All of it belongs to the thread that opened it.</summary>
public sealed class DesktopFront : IFront
{
    private const int PollMilliseconds = 4;

    private readonly WindowInput _input = new();
    private readonly RaylibGpu _gpu;

    /// <exception cref="InvalidOperationException">There is no screen, or no graphics card that we can use.</exception>
    public DesktopFront(string title, int width, int height)
    {
        RaylibLog.Start();
        RaylibLog.Collect();
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.AlwaysRunWindow | ConfigFlags.Msaa4xHint);
        Raylib.InitWindow(width, height, title);
        var messages = RaylibLog.Collected();
        if (!Raylib.IsWindowReady())
            throw new InvalidOperationException($"No window: {string.Join("; ", messages)}");

        Raylib.SetExitKey(KeyboardKey.Null); // Escape is the game's
        Raylib.SetWindowMinSize(320, 180);
        _gpu = new(Told(messages, "Renderer:"), Told(messages, "Version:"));
    }

    public Vector2 ScreenSize => new(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());

    public string Clipboard
    {
        get => Raylib.GetClipboardText_() ?? "";
        set => Raylib.SetClipboardText(value);
    }

    public IGpu Gpu => _gpu;
    public ISoundOutput? Sound => null;

    public void ReadInput(InputState into) => _input.Read(into, ScreenSize);

    public void OpenLink(Uri link)
    {
        if (link.Scheme != Uri.UriSchemeHttp && link.Scheme != Uri.UriSchemeHttps && link.Scheme != Uri.UriSchemeMailto)
        {
            EngineLog.Write(LogKind.Warning, $"Link not opened, it is no web address: {link}");
            return;
        }

        try
        {
            using var _ = Process.Start(new ProcessStartInfo(link.AbsoluteUri) { UseShellExecute = true });
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or InvalidOperationException)
        {
            EngineLog.Write(LogKind.Warning, $"Link {link} not opened: {e.Message}");
        }
    }

    /// <summary>Draws frames of the world at App.FrameRate until it ends.</summary>
    public void Run(World world)
    {
        var last = Stopwatch.GetTimestamp();
        var due = last;
        for (var goesOn = true; goesOn;)
        {
            var now = Stopwatch.GetTimestamp();
            goesOn = world.Frame((float)Stopwatch.GetElapsedTime(last, now).TotalSeconds);
            last = now;
            Show();
            due = WaitForFrame(due);
        }
    }

    /// <summary>Puts what was drawn on the screen.</summary>
    internal static void Show() => Raylib.SwapScreenBuffer();

    public void Dispose() => Raylib.CloseWindow();

    /// <summary>Gathers input until the next frame is due; returns its time.</summary>
    private long WaitForFrame(long due)
    {
        due += Stopwatch.Frequency / Math.Clamp(App.FrameRate, 1, 1000);
        var now = Stopwatch.GetTimestamp();
        if (due < now)
            return now; // late: the frames missed are not caught up

        for (; now < due; now = Stopwatch.GetTimestamp())
        {
            _input.Poll();
            var left = (int)((due - now) * 1000 / Stopwatch.Frequency);
            Thread.Sleep(Math.Clamp(left, 0, PollMilliseconds));
        }

        return due;
    }

    private static string Told(List<string> messages, string key)
    {
        foreach (var message in messages)
            if (message.IndexOf(key, StringComparison.Ordinal) is >= 0 and var at)
                return message[(at + key.Length)..].Trim();
        return "";
    }
}
