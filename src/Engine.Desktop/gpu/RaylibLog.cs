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
        Raylib.SetTraceLogLevel(TraceLogLevel.Info);
        Raylib.SetTraceLogCallback(&Receive);
    }

    /// <summary>Keeps the messages until <see cref="Collected"/>.</summary>
    public static void Collect()
    {
        Lines.Clear();
        _collects = true;
    }

    public static List<string> Collected()
    {
        _collects = false;
        return Lines;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Receive(int level, sbyte* text, sbyte* arguments)
    {
        if (_collects)
            Lines.Add(Logging.GetLogMessage((nint)text, (nint)arguments));
        else if (level >= (int)TraceLogLevel.Warning)
            EngineLog.Write(LogKind.Warning, Logging.GetLogMessage((nint)text, (nint)arguments));
    }
}
