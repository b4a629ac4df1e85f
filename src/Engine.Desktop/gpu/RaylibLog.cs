using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>The library's own messages. Some of its answers, such as compile errors, are found nowhere else.</summary>
internal static unsafe class RaylibLog
{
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

        // No OpenGL, an older one, or no fitting picture: the library would crash before it says that it failed.
        if (line.StartsWith("GLFW: Error: ", StringComparison.Ordinal) && line.AsSpan(13, 5) is "65542" or "65543" or "65545")
        {
            Lines.Add(line);
            EndWithoutWindow();
        }

        if (_collects)
            Lines.Add(line);
        else
            EngineLog.Write(LogKind.Warning, line);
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
