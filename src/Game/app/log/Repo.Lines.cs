/*
 * Brings a line from Send, or from the engine's uncaught exceptions, to the console, the error
 * report, the log file and the recent entries. Add settles type and level, drops what is not
 * needed, and builds text and trace on the calling thread. BeginWriting lets one thread in, which
 * runs Write for its own line and, through NextWaiting, for those that others queued meanwhile.
 * The counters, the recent entries and _exceptions change only inside Write, that is on one thread
 * at a time.
 */
namespace Meridel;

// The way of a line from the call to its outputs. One thread writes at a time. A line that comes
// meanwhile waits when it is an assertion or worse, and is dropped when it is less.
public sealed partial class Repo
{
    private const int MAX_RECENT_LOG = 200;
    private const int MAX_RECENT_ERROR_LOG = 10;
    private const int MaxRecentExceptionLog = 40;
    /// <summary>
    /// Once so many wait, even assertions and exceptions are dropped.
    /// </summary>
    private const int MaxWaiting = 100;
    private const int MaxWarnings = 200, MaxErrors = 20; // shown on the console

    [ThreadStatic] private static bool _isWorking; // this thread is logging: what it logs meanwhile is dropped

    /// <summary>
    /// Indexed by ELogLevel, so a new level needs its place here. The order of the levels matters
    /// too, as "&gt;= Assert" picks out the severe ones.
    /// </summary>
    private static readonly string[] _logLevelName = ["", "[W]", "[E]", "[E]", "[U]", "[X]"];

    private readonly Lock _thislock = new();
    private readonly Queue<Line> _waiting = new();
    private readonly HashSet<string> _exceptions = [];
    private readonly string[] _recentLog = NewRecentLog();
    private int _ndxRecent, _nRecentLogCount, _nWarnninged, _nErrored;
    private bool _isWriting;

    /// <summary>
    /// Text and Trace are complete before the line is queued, because the thread that writes it may
    /// not be the one that logged it.
    /// </summary>
    private readonly record struct Line(ELogLevel Level, ELogType Type, string Text, string Trace, bool FromEngine);

    /// <summary>An entry as many places back from the newest; empty where none was written yet.</summary>
    public static string? GetRecentLog(int nRecent)
    {
        if (I is not { } log || (uint)nRecent >= MAX_RECENT_LOG)
            return null;

        // _ndxRecent is the next place to fill, so the newest entry lies one before it. The added
        // 400 keeps the sum positive: place 3 and nRecent 5 give 397 % 200 = 197.
        return log._recentLog[(log._ndxRecent - 1 - nRecent + 2 * MAX_RECENT_LOG) % MAX_RECENT_LOG];
    }

    public static int GetRecentLogCount() => I?._nRecentLogCount ?? 0;

    private void Add(ELogLevel level, ELogType type, object message, object?[]? args = null, bool fromEngine = false)
    {
        // Comes before any return, so that a dropped line uses up the gate's type too.
        type = TakeType(type);
        var outputs = (EOutputType)GetLogSwitch(type);
        if (level == ELogLevel.Log && outputs.HasFlag(EOutputType.AsWarning))
            level = ELogLevel.Warning;

        var isNeeded = outputs != EOutputType.ToNone || DebugOption.showAllLog || level >= ELogLevel.Assert;
        if (!isNeeded || _isWorking)
            return;

        _isWorking = true;
        try
        {
            var text = TextOf(message, args);
            if (text.Length == 0)
                return;

            // Text that already holds a traceback, as exceptionHandler may build it, gets no
            // second one.
            var trace = level >= ELogLevel.Assert && !text.Contains("traceback") ? ScriptTrace() : "";
            var line = new Line(level, type, text, trace, fromEngine);
            if (!BeginWriting(line))
                return;

            // Write must not throw: _isWriting would stay true, and no later line would be
            // written.
            do
                Write(line);
            while (NextWaiting(out line));
        }
        finally
        {
            _isWorking = false;
        }
    }

    private bool BeginWriting(in Line line)
    {
        lock (_thislock)
        {
            if (!_isWriting)
                return _isWriting = true;

            if (line.Level >= ELogLevel.Assert && _waiting.Count < MaxWaiting)
                _waiting.Enqueue(line);
            return false;
        }
    }

    private bool NextWaiting(out Line line)
    {
        // Finding the queue empty and giving up the writing happen under one lock. Otherwise a
        // line queued in between would lie there until another one came.
        lock (_thislock)
            return _isWriting = _waiting.TryDequeue(out line);
    }

    private void Write(in Line line)
    {
        try
        {
            // A repeat ends here and reaches neither console, report, file nor recent entries.
            var isRepeat = line.Level == ELogLevel.Exception && !_exceptions.Add(KeyOf(line.Text));
            if (isRepeat)
                return;

            var entry = EntryOf(line);
            var showAll = DebugOption.showAllLog;
            if ((line.Level >= ELogLevel.Assert || showAll) && !line.FromEngine)
                Show(line.Level, entry, showAll);

            // Runs before Keep, so that a report does not carry its own entry twice. An assertion
            // takes up to 10 earlier lines, an exception up to 40, an Upload none; an Error posts
            // no report.
            if (line.Level == ELogLevel.Assert)
                UploadRecentLog(entry, MAX_RECENT_ERROR_LOG);
            else if (line.Level == ELogLevel.Exception)
                Upload(entry, MaxRecentExceptionLog, isException: true);
            else if (line.Level == ELogLevel.Upload)
                UploadRecentLog(entry, 0);

            // Pausing stops only the file and the recent entries; console and report are done by
            // now.
            if (DebugOption.pauseLog)
                return;

            if (DebugOption.isWriteLog)
                WriteEntry(entry);

            // Either bit is enough. A type with only ToEditor or AsWarning is not kept unless the
            // level or showAllLog asks for it.
            var isKept = IsSwitchOn(line.Type, EOutputType.ToNet | EOutputType.ToScreen);
            if (isKept || line.Level >= ELogLevel.Assert || showAll)
                Keep(entry);
        }
        catch (Exception)
        {
            // A full disk or a failing output costs this line, never the caller.
        }
    }

    private static string EntryOf(in Line line)
    {
        // This is the time of writing, so a line that waited may show a later one than its call.
        // An exception reads "D> 12:30:05 [Exception][X] text", with the trace from the second
        // line on, where reports cut it off.
        var time = TimeProvider.System.GetLocalNow();
        var level = _logLevelName[(int)line.Level];
        return line.Type == ELogType.Temp
            ? $"D> {time:HH:mm:ss} {level} {line.Text}\r\n{line.Trace}"
            : $"D> {time:HH:mm:ss} [{ELogTypeToString(line.Type)}]{level} {line.Text}\r\n{line.Trace}";
    }

    private void Show(ELogLevel level, string entry, bool showAll)
    {
        // Log and Warning come here only under showAllLog. Past its limit a level matches no case
        // and stays off the console, while Write goes on with the line. Assert and Upload share
        // the count of the warnings.
        switch (level)
        {
            case ELogLevel.Log:
                EngineLog.Write(LogKind.Info, entry);
                break;
            case ELogLevel.Exception:
                EngineLog.Write(LogKind.Error, entry);
                break;
            case ELogLevel.Error when showAll || _nErrored < MaxErrors:
                _nErrored++;
                EngineLog.Write(LogKind.Error, entry);
                break;
            case ELogLevel.Warning or ELogLevel.Assert or ELogLevel.Upload when showAll || _nWarnninged < MaxWarnings:
                _nWarnninged++;
                EngineLog.Write(LogKind.Warning, entry);
                break;
        }
    }

    private void Keep(string entry)
    {
        // After place 199 comes 0, so entry 201 overwrites the first, while the count stays at
        // 200.
        _recentLog[_ndxRecent] = entry;
        _ndxRecent = (_ndxRecent + 1) % MAX_RECENT_LOG;
        _nRecentLogCount = Math.Min(_nRecentLogCount + 1, MAX_RECENT_LOG);
    }

    private static string[] NewRecentLog()
    {
        var entries = new string[MAX_RECENT_LOG];
        // Places not yet written hold "", as GetRecentLog gives null only for a missing log or an
        // index out of range.
        Array.Fill(entries, "");
        return entries;
    }

    // The engine shows its own messages. Uncaught exceptions and failed assertions are ours too.
    private void exceptionHandler(LogKind kind, string text, string stack)
    {
        if (kind is not (LogKind.Exception or LogKind.Assertion))
            return;

        var trace = ScriptTrace();
        if (trace.Length > 0)
            text += "\n" + trace;
        if (stack.Length > 0)
            text += "\n" + stack;

        // The level decides about repeats: Write checks exceptions for them, but not assertions.
        var level = kind == LogKind.Assertion ? ELogLevel.Assert : ELogLevel.Exception;
        Add(level, ELogType.Exception, text, fromEngine: true);
    }

    // A traceback of 17 characters is its headline alone: no script is running.
    private static string ScriptTrace()
    {
        // Scripts are asked on the main thread only, so a line logged on another one goes without
        // their trace.
        if (!IsMainThread)
            return "";

        try
        {
            return LuaScript.traceback() is { Length: > 17 } trace ? trace : "";
        }
        catch (Exception)
        {
            return ""; // scripts may put a function of their own in its place
        }
    }
}
