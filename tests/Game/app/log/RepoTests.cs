/*
 * Checks Repo, the game's log, in what it keeps in memory, shows on the console, stores as an
 * error report and writes to a file. Each test gets a temporary folder, a World on it and a fresh
 * Repo; the static methods of Repo work on that instance after Init. Console output is seen by
 * listening to EngineLog.Written. Repo, the debug options and the event are static, so Dispose
 * must undo what the tests did to them.
 */
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;

namespace Game.Tests;

public sealed class RepoTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("log").FullName;
    private readonly List<(LogKind Kind, string Text)> _console = [];
    private readonly World _world;
    private readonly Repo _log = new();

    public RepoTests()
    {
        // The world comes first, and listening begins after Init, so whatever Init writes is not
        // in the recorded list.
        _world = new World(new WorldOptions(new HeadlessFront(), [], _folder, _folder));
        _log.Init();
        EngineLog.Written += Record;
    }

    public void Dispose()
    {
        // The event is static: a handler left on it would keep this instance alive and go on
        // recording during later tests.
        EngineLog.Written -= Record;
        Repo.Release();
        DebugOption.showAllLog = DebugOption.pauseLog = DebugOption.isWriteLog = false;
        DebugOption.isUseLog = true;
        _world.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    private void Record(LogKind kind, string text, string stack) => _console.Add((kind, text));

    private static string Newest => Repo.GetRecentLog(0)!;
    /// <summary>
    /// The error report that waits in the settings to be sent, or an empty text if there is none.
    /// </summary>
    private static string Report => Settings.Get(Tracking.UploadKey, "");

    [Theory]
    [InlineData(EOutputType.ToScreen, " [Load] unit.bundle\r\n")]
    [InlineData(EOutputType.ToNet | EOutputType.AsWarning, " [Load][W] unit.bundle\r\n")]
    [InlineData(EOutputType.ToEditor, null)] // an open gate, but the type is not kept
    [InlineData(EOutputType.ToNone, null)]
    public void An_open_gate_types_the_next_untyped_line(EOutputType outputs, string? kept)
    {
        _log.AddLogSwitch(ELogType.Load, (uint)outputs);

        // Reading IsLoad is more than a question: a true answer opens the gate, which gives the
        // next untyped line of this thread the type Load. With ToNone the answer is false, and the
        // line stays untyped and is not kept.
        Assert.Equal(outputs != EOutputType.ToNone, Repo.IsLoad);
        Repo.Log(""); // no line: the gate still waits for one
        Repo.Log("unit.bundle");
        Repo.Log("untyped"); // the gate is used up

        Assert.Equal(kept is null ? 0 : 1, Repo.GetRecentLogCount());
        Assert.Matches(kept is null ? "^$" : @"^D> \d\d:\d\d:\d\d" + Regex.Escape(kept) + "$", Newest);
    }

    [Fact]
    public void A_gate_types_no_line_of_another_thread()
    {
        _log.AddLogSwitch(ELogType.Load, (uint)EOutputType.ToScreen);
        Assert.True(Repo.IsLoad);

        // The gate was opened on the test's thread. The other thread's line must come out without
        // [Load], and must not use up the gate either.
        var socket = new Thread(() => Repo.LogError("connection lost"));
        socket.Start();
        socket.Join();
        Assert.EndsWith(" [E] connection lost\r\n", Newest);

        Repo.Log("unit.bundle");
        Assert.EndsWith(" [Load] unit.bundle\r\n", Newest);
    }

    [Fact]
    public void The_last_200_lines_are_kept()
    {
        for (var i = 1; i <= 250; i++)
            Repo.LogError(i);

        Assert.Equal(200, Repo.GetRecentLogCount());
        Assert.EndsWith(" 250\r\n", Repo.GetRecentLog(0));
        Assert.EndsWith(" 51\r\n", Repo.GetRecentLog(199));
        Assert.Null(Repo.GetRecentLog(200));
        Assert.Null(Repo.GetRecentLog(-1));
    }

    [Fact]
    public void The_console_shows_20_errors_and_200_warnings()
    {
        // 201 rounds go one past the larger limit. A failed Assert counts as a warning, and errors
        // and warnings are limited separately.
        for (var i = 0; i < 201; i++)
        {
            Repo.LogError("e");
            Repo.Assert(false);
        }

        Assert.Equal(20, _console.Count(line => line.Kind == LogKind.Error));
        Assert.Equal(200, _console.Count(line => line.Kind == LogKind.Warning));
    }

    [Fact]
    public void An_exception_is_reported_once_with_the_lines_before_it()
    {
        Repo.AddInfo("stage", 2);
        Repo.LogError("older");
        // Just the first line of an older entry goes into a report, so "second line" must not show
        // up there.
        Repo.LogError("newer\r\nsecond line");

        Repo.Log(ELogType.Exception, "no such key\n at A");
        // Removed after the exception, because the report picks up such infos at the moment it is
        // made.
        Repo.RemoveInfo("stage");

        // The exception comes first and in full, then the "Loading" line with the infos, then the
        // earlier lines from newest to oldest. The eight free characters are the time of day.
        Assert.Matches(
            @"^D> .{8} \[Exception\]\[X\] no such key\n at A\r\n\n Loading: stage\.2[^\n]*\n" +
            @"D> .{8} \[E\] newer\nD> .{8} \[E\] older$",
            Report);
        Assert.Equal(3, Repo.GetRecentLogCount());

        Settings.Delete(Tracking.UploadKey);
        _console.Clear();
        // Differs in its time, its tag and its stack, but the message is again "no such key". That
        // is enough to count as known: no new report, no kept line and nothing on the console.
        Repo.LogException("12:00 [Exception][X]no such key\n at B");

        Assert.Equal("", Report);
        Assert.Equal(3, Repo.GetRecentLogCount());
        Assert.Empty(_console);
    }

    [Fact]
    public void Uncaught_exceptions_of_the_engine_are_logged_once_and_not_shown_again()
    {
        EngineLog.Write(LogKind.Exception, "NullReferenceException", "at Room.Start");
        EngineLog.Write(LogKind.Error, "texture missing");

        Assert.Equal(1, Repo.GetRecentLogCount());
        Assert.EndsWith("[Exception][X] NullReferenceException\nat Room.Start\r\n", Newest);
        // These are the two lines written above. A third would mean that Repo had echoed the
        // exception to the console it came from.
        Assert.Equal(2, _console.Count);
    }

    [Fact]
    public void Errors_of_other_threads_wait_while_a_line_is_written()
    {
        var isFirst = true;
        // Called in the middle of LogError, when the line goes to the console. That is the moment
        // at which a second line, from this thread or another, meets one that is still being
        // written.
        EngineLog.Written += WriteFromElsewhere;
        Repo.LogError("first");
        EngineLog.Written -= WriteFromElsewhere;

        // Kept are "first" and the socket's error. The nested line is dropped, and so is the
        // warning, as only errors are held back until the current line is done.
        Assert.Equal(2, Repo.GetRecentLogCount());
        Assert.EndsWith(" [E] from a socket\r\n", Newest);

        void WriteFromElsewhere(LogKind kind, string text, string stack)
        {
            // The line that waited is written to the console too and calls this again; without the
            // flag it would start another round.
            if (!isFirst)
                return;

            isFirst = false;
            Repo.LogError("nested"); // dropped: it comes from the line itself
            var socket = new Thread(() =>
            {
                Repo.LogWarning(ELogType.Exception, "less important");
                Repo.LogError("from a socket");
            });
            socket.Start();
            // Joining inside the callback also proves that the other thread is not made to wait
            // for the line in progress, which would hang the test.
            socket.Join();
        }
    }

    [Fact]
    public void Logging_never_throws()
    {
        // One argument is missing, so formatting fails and the bare pattern is logged in its
        // place.
        Repo.LogErrorFormat("{0} of {1}", 1);
        Assert.EndsWith(" {0} of {1}\r\n", Newest);

        Repo.Log((int)ELogType.ALL, "no such type");
        _log.AddLogSwitch(ELogType.ALL, 4);
        Repo.LogError(ELogType.ALL, "no such type");
        // ALL has no tag of its own, hence the empty brackets.
        Assert.EndsWith(" [][E] no such type\r\n", Newest);

        // Without an instance, errors still reach the console in their raw form, while a failed
        // Assert says nothing. Dispose releases a second time, which has to be harmless.
        Repo.Release();
        _console.Clear();
        Repo.LogErrorFormat("{0}{", 1);
        Repo.Assert(false);
        Assert.Equal([(LogKind.Error, "{0}{")], _console);
    }

    [Fact]
    public void The_file_holds_every_line_unless_the_log_is_paused()
    {
        DebugOption.isWriteLog = true;
        Repo.LogError("written");
        // The pause keeps an error out of both the file and memory, but WriteLog, which scripts
        // call, still writes.
        DebugOption.pauseLog = true;
        Repo.LogError("left out");
        _log.WriteLog("by a script");

        var lines = File.ReadAllText(Path.Combine(App.LiveFolder, "rtLog.txt"));
        // A log line brings its own \r\n and the writer adds the platform's line end, hence the
        // blank line between the two.
        Assert.Matches(@"^D> .{8} \[E\] written\r\n\r?\nby a script\r?\n$", lines);
        Assert.Equal(1, Repo.GetRecentLogCount());
    }

    [Fact]
    public void A_script_that_writes_first_opens_a_dated_file()
    {
        _log.GameVersion = "1.2.3";
        // isWriteLog is off here, so no file is open yet; this call opens one and heads it with
        // the version and the time.
        _log.WriteLog("a note");

        var file = Assert.Single(Directory.GetFiles(App.PersistentFolder));
        Assert.Matches(@"rtLog_\d\d-\d\d-\d\d-\d\d\.txt$", file);
        Assert.Matches(@"^1\.2\.3  \d\d-\d\d-\d\d-\d\d\r?\na note\r?\n$", File.ReadAllText(file));
    }

    /// <summary>
    /// The switch starts at 8, so an expected 8 means that the row was ignored: not for phones, or
    /// a name in the wrong case. Otherwise the old value is replaced, not merged. toNet supplies
    /// bit 2 and toEditor bit 1, so 7 and 7 give 2 + 1 = 3. A name may also be the number of the
    /// type.
    /// </summary>
    [Theory]
    [InlineData("Load", true, 7u, 7u, 3u)] // of each mask its own bit
    [InlineData("Load", true, 0u, 1u, 1u)]
    [InlineData("Load", false, 7u, 7u, 8u)]
    [InlineData("2", true, 2u, 0u, 2u)]
    [InlineData("load", true, 7u, 7u, 8u)]
    public void A_settings_row_replaces_the_switch(string name, bool isInPhone, uint toNet, uint toEditor, uint expected)
    {
        _log.AddLogSwitch(ELogType.Load, 8);

        _log.ReLoad(name, isInPhone, toNet, toEditor);

        Assert.Equal(expected, _log.GetLogSwitch(ELogType.Load));
        // An unknown name is reported in the log and does not throw.
        Assert.Equal(name == "load", Newest.Contains("Repo Read Csv Error  Csv.Data.Name: load...Exception : "));
    }

    [Theory]
    [InlineData("", false, false)]
    [InlineData("ALL", true, true)]
    [InlineData("Bag", true, false)]
    public void Ui_traces_follow_one_name_or_all(string traced, bool bag, bool shop)
    {
        _log.AddLogSwitch(ELogType.UI, 1);
        Repo.TraceUI = traced;

        Assert.Equal((bag, shop), (Repo.IsTraceUI("Bag"), Repo.IsTraceUI("Shop")));
        Repo.TraceUI = "";
    }

    /// <summary>
    /// A number can be read as text, but "Ada" is no number and gives the default 5, as a missing
    /// key does. A missing text is empty, not null.
    /// </summary>
    [Theory]
    [InlineData("count", "12", 12)]
    [InlineData("name", "Ada", 5)]
    [InlineData("none", "", 5)]
    public void Scripts_read_json_members_with_a_default(string key, string text, int number)
    {
        var data = JsonNode.Parse("""{ "count": 12, "name": "Ada" }""");

        Assert.Equal((text, number), (Repo.GetString(data, key), Repo.GetInt(data, key, 5)));
        Assert.Equal(text.Length > 0, Repo.JsonDataContainsKey(data, key));
        // An array has no named members; the answer is false rather than an exception.
        Assert.False(Repo.JsonDataContainsKey(JsonNode.Parse("[1]"), key));
    }
}
