namespace Engine;

public enum LogKind { Info, Warning, Error, Assertion, Exception }

/// <summary>The engine's console. Any thread may write.</summary>
public static class EngineLog
{
    /// <summary>Kind, text and stack of every message, once, on the thread that wrote it.</summary>
    public static event Action<LogKind, string, string>? Written;

    public static void Write(LogKind kind, string text, string stack = "")
    {
        Print(kind, text, stack);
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

    internal static void Exception(Exception e) =>
        Write(LogKind.Exception, $"{e.GetType().Name}: {e.Message}", e.StackTrace ?? "");

    private static void Print(LogKind kind, string text, string stack)
    {
        if (kind == LogKind.Info)
            Console.Out.WriteLine(text);
        else
            Console.Error.WriteLine(stack.Length == 0 ? $"{kind}: {text}" : $"{kind}: {text}\n{stack}");
    }
}
