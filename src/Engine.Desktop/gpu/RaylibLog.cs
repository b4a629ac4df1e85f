using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>The library's own messages. Some of its answers, such as compile errors, are found nowhere else.</summary>
internal static unsafe class RaylibLog
{
    // No OpenGL, an older one, or no fitting picture: the library would crash before it says that it failed.
    private static readonly string[] WindowErrors = ["GLFW: Error: 65542", "GLFW: Error: 65543", "GLFW: Error: 65545"];

    private static readonly List<string> Lines = [];
    private static bool _collects;

    public static void Start()
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetTraceLogCallback(&Receive);
    }

    /// <summary>Keeps the messages until <see cref="Collected"/>.</summary>
    /// <param name="remarks">Also what is no fault. Reading the first line takes some milliseconds.</param>
    public static void Collect(bool remarks = false)
    {
        Lines.Clear();
        _collects = true;
        if (remarks)
            Raylib.SetTraceLogLevel(TraceLogLevel.Info);
    }

    public static List<string> Collected()
    {
        _collects = false;
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        return Lines;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Receive(int level, sbyte* text, sbyte* arguments)
    {
        var line = Logging.GetLogMessage((nint)text, (nint)arguments);
        if (line.StartsWith("GLFW: Failed to initialize", StringComparison.Ordinal))
            EndWithoutWindow();

        if (!_collects)
        {
            EngineLog.Write(LogKind.Warning, line); // a picture in the clipboard, for one, is no text, and the same error
            return;
        }

        Lines.Add(line);
        if (Array.Exists(WindowErrors, error => line.StartsWith(error, StringComparison.Ordinal)))
            EndWithoutWindow();
    }

    // The library would go on without a window, and crash.
    private static void EndWithoutWindow()
    {
        Console.Error.WriteLine("No window can be opened: there is no screen, or no graphics driver with OpenGL 3.3.");
        foreach (var line in Lines)
            if (line.Contains("Error", StringComparison.Ordinal))
                Console.Error.WriteLine(line);
        Environment.Exit(1);
    }
}
