using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

public enum LogKind { Info, Warning, Error, Assertion, Exception }

/// <summary>The engine's console. Any thread may write.</summary>
public static class EngineLog
{
    private const int ToldWhole = 5, MostPlaces = 1000;

    private static readonly ConcurrentDictionary<(MethodBase? Place, Type Kind, string Message), long> Failures = new();

    /// <summary>Kind, text and stack of every message, once, on the thread that wrote it.</summary>
    public static event Action<LogKind, string, string>? Written;

    /// <summary>The terminal shows it, too.</summary>
    public static void Write(LogKind kind, string text, string stack = "")
    {
        Print(kind, text, stack);
        Tell(kind, text, stack);
    }

    /// <summary>A line that no player needs to see: the terminal stays quiet.</summary>
    public static void Note(string text) => Tell(LogKind.Info, text, "");

    private static void Tell(LogKind kind, string text, string stack)
    {
        if (Written is not { } listeners)
            return;

        try
        {
            listeners(kind, text, stack);
        }
        catch (Exception e)
        {
            // Told as a message it would reach the same listener again, without end.
            Print(LogKind.Exception, $"A listener of the log failed: {e.Message}", e.StackTrace ?? "");
        }
    }

    /// <summary>A fault that comes on every step, for every unit, is told a few times and then only counted.</summary>
    internal static void Exception(Exception e)
    {
        if (Failures.Count >= MostPlaces)
            Failures.Clear();

        var count = Failures.AddOrUpdate((e.TargetSite, e.GetType(), e.Message), 1, static (_, before) => before + 1);
        if (count <= ToldWhole)
            Write(LogKind.Exception, $"{e.GetType().Name}: {e.Message}", e.StackTrace ?? "");
        else if (double.IsInteger(Math.Log10(count)))
            Write(LogKind.Exception, $"{e.GetType().Name}: {e.Message} ({count} times by now)");
    }

    internal static void ForgetFailures() => Failures.Clear();

    private static void Print(LogKind kind, string text, string stack)
    {
        if (kind == LogKind.Info)
            Console.Out.WriteLine(text);
        else
            Console.Error.WriteLine(stack.Length == 0 ? $"{kind}: {text}" : $"{kind}: {text}\n{stack}");
    }
}
