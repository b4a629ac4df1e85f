/*
 * Turns the game's logging calls into Send, which passes them to the log or, while Repo.I is null,
 * writes them to the engine's console. Untyped calls send ELogType.Temp, which Add replaces by the
 * type of the gate that was opened before on the same thread. Formatting comes late, in TextOf:
 * Add calls it only for lines that are needed, so a format call whose type is off costs no
 * formatting.
 */
using System.Globalization;

namespace Meridel;

// What the rest of the game calls. Each line names level, type and, for the time without a log,
// the severity on the engine's console (null: the line is left out).
public sealed partial class Repo
{
    public static void Log(object? logString) => Send(ELogLevel.Log, ELogType.Temp, LogKind.Info, logString);
    public static void Log(int type, string logString) => Send(ELogLevel.Log, (ELogType)type, LogKind.Info, logString);
    /// <summary>
    /// Type Exception lifts the line to level Exception: it then needs no switch, is reported, and
    /// is checked for repeats.
    /// </summary>
    public static void Log(ELogType type, string logString) =>
        Send(type == ELogType.Exception ? ELogLevel.Exception : ELogLevel.Log, type, LogKind.Info, logString);

    public static void LogFormat(string format, params object?[] args) => Send(ELogLevel.Log, ELogType.Temp, LogKind.Info, format, args);
    public static void LogFormat(int type, string format, params object?[] args) =>
        Send(ELogLevel.Log, (ELogType)type, LogKind.Info, format, args);
    public static void LogFormat(ELogType type, string format, params object?[] args) =>
        Send(ELogLevel.Log, type, LogKind.Info, format, args);

    public static void LogWarning(object? logString) => Send(ELogLevel.Warning, ELogType.Temp, LogKind.Warning, logString);
    public static void LogWarning(int type, string logString) => Send(ELogLevel.Warning, (ELogType)type, LogKind.Warning, logString);
    public static void LogWarning(ELogType type, string logString) => Send(ELogLevel.Warning, type, LogKind.Warning, logString);
    public static void LogWarningFormat(string format, params object?[] args) =>
        Send(ELogLevel.Warning, ELogType.Temp, LogKind.Warning, format, args);

    /// <summary>A warning that is written only while the log is switched on.</summary>
    internal static void Warn(string text)
    {
        // IsLog names no type and is not the only condition: with a log present, a warning also
        // needs a switch on its type or showAllLog.
        if (IsLog)
            LogWarning(text);
    }

    public static void LogError(object? logString) => Send(ELogLevel.Error, ELogType.Temp, LogKind.Error, logString);
    /// <summary>
    /// The context's name is added only while there is a log. A null context then gives empty
    /// brackets, as in "text ()".
    /// </summary>
    public static void LogError(object? logString, EngineObject? context) =>
        Send(ELogLevel.Error, ELogType.Temp, LogKind.Error, I is null ? logString : $"{logString} ({context?.Name})");
    public static void LogError(ELogType type, string logString) => Send(ELogLevel.Error, type, LogKind.Error, logString);
    public static void LogErrorFormat(string format, params object?[] args) =>
        Send(ELogLevel.Error, ELogType.Temp, LogKind.Error, format, args);
    public static void LogErrorFormat(ELogLevel level, ELogType type, string format, params object?[] args) =>
        Send(ELogLevel.Error, type, LogKind.Error, format, args);

    public static void Assert(bool condition) => Assert(condition, "Assert Failed");

    public static void Assert(bool condition, object? logString)
    {
        // With a log the line passes whatever the switches say, as Assert is the lowest level that
        // needs none.
        if (!condition)
            Send(ELogLevel.Assert, ELogType.Temp, null, logString);
    }

    public static void AssertFormat(bool condition, string format, params object?[] args)
    {
        if (!condition)
            Send(ELogLevel.Assert, ELogType.Temp, null, format, args);
    }

    /// <summary>Sends the text as an error report.</summary>
    public static void LogReport(object? logString) => Send(ELogLevel.Upload, ELogType.Temp, LogKind.Warning, logString);
    public static void LogReportFormat(string format, params object?[] args) =>
        Send(ELogLevel.Upload, ELogType.Temp, LogKind.Warning, format, args);

    public static void LogException(object? logString) => Send(ELogLevel.Exception, ELogType.Exception, LogKind.Error, logString);
    /// <summary>
    /// The exception travels as an object until TextOf turns it into text. The first line of that
    /// text decides in Write whether it is a repeat.
    /// </summary>
    public static void LogException(Exception e) => Send(ELogLevel.Exception, ELogType.Exception, null, e);

    private static void Send(ELogLevel level, ELogType type, LogKind? without, object? message, object?[]? args = null)
    {
        // Leaves before Add, so an empty message does not use up the type that the last gate
        // named.
        if (message is null or "")
            return;

        if (I is { } log)
            log.Add(level, type, message, args);
        else if (without == LogKind.Info)
            EngineLog.Note(TextOf(message, args));
        else if (without is { } kind)
            EngineLog.Write(kind, TextOf(message, args));
    }

    // Whoever logs relies on it never to throw, whatever braces the text has.
    private static string TextOf(object message, object?[]? args)
    {
        try
        {
            // Null args mean plain text, whose braces are left alone. With args, the format
            // "{0}/{1}" and a single value throw, and the catch gives back the raw "{0}/{1}". An
            // object whose ToString throws gives the name of its type.
            return args is null
                ? message.ToString() ?? ""
                : string.Format(CultureInfo.InvariantCulture, (string)message, args);
        }
        catch (Exception)
        {
            return message as string ?? message.GetType().Name;
        }
    }
}
