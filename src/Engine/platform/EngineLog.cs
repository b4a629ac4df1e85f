namespace Engine;

public enum LogKind { Info, Warning, Error, Assertion, Exception }

/// <summary>The engine's console. Any thread may write.</summary>
public static class EngineLog
{
    public static event Action<LogKind, string, string>? Written;
    public static void Write(LogKind kind, string text, string stack = "") => Written?.Invoke(kind, text, stack);
    internal static void Exception(Exception e) => Write(LogKind.Exception, $"{e.GetType().Name}: {e.Message}", e.StackTrace ?? "");
}
