/*
 * Plays the push message service through Sender and checks what the reporter logs. Listen() hands
 * Sender to the reporter, which gives it two callbacks; the tests then call these as the service
 * would. AssertLogs compares the entries that one action added.
 */
namespace Game.Tests;

public sealed class PushMessageTests : TestGame
{
    private readonly IPushMessages _usual = OutsideServices.PushMessages;
    private readonly Sender _sender = new();
    private readonly CrashReporterInitialize _reporter = new Node("Reporter").Add<CrashReporterInitialize>();

    /// <summary>
    /// This body runs after the base constructor, while the field initialisers above run before it.
    /// </summary>
    public PushMessageTests() => DebugManager.repo!.AddLogSwitch(ELogType.Temp, (uint)EOutputType.ToScreen);

    public override void Dispose()
    {
        OutsideServices.PushMessages = _usual;
        _reporter.Node.DestroyNow();
        base.Dispose();
    }

    [Fact]
    public void A_desktop_listens_and_hears_nothing() =>
        AssertLogs(_reporter.InitializeFirebase, "Firebase Messaging Initialized");

    [Fact]
    public void A_message_is_logged_without_the_parts_that_it_lacks()
    {
        Listen();
        var data = new Dictionary<string, string> { ["slot"] = "2" };

        AssertLogs(
            () => _sender.Received(new(("Chest", "It is open"), "shop", "game://chests", data)),
            "Received a new message", "title: Chest", "body: It is open", "from: shop", "link: game://chests", "data:", "  slot: 2");
        // A null title or sender, an empty body and empty data leave just the heading.
        AssertLogs(() => _sender.Received(new(null, "", null, new Dictionary<string, string>())), "Received a new message");
    }

    [Fact]
    public void A_token_is_kept_and_stays_out_of_the_log()
    {
        Listen();

        // The entry must end with this text and be the sole one, so a token after it or on a line
        // of its own fails the test.
        AssertLogs(() => _sender.Registered("for this machine"), "Received a registration token");

        Assert.Equal("for this machine", CrashReporterInitialize.firebaseMessagingToken);
        // The token sits in a static member that outlasts the test, so an empty one is sent after
        // it.
        _sender.Registered("");
    }

    private static void AssertLogs(Action act, params string[] lines)
    {
        // The difference in count makes extra entries fail too. Age 0 is the newest: of 7 lines
        // the first is at age 6.
        var before = Repo.GetRecentLogCount();
        act();

        Assert.Equal(lines.Length, Repo.GetRecentLogCount() - before);
        Assert.All(lines, (line, i) => Assert.EndsWith(line, Repo.GetRecentLog(lines.Length - 1 - i)!.TrimEnd()));
    }

    private void Listen()
    {
        // Sender must be in place first, because InitializeFirebase is what fills its callbacks;
        // until then they are null.
        OutsideServices.PushMessages = _sender;
        _reporter.InitializeFirebase();
    }

    private sealed class Sender : IPushMessages
    {
        public Action<PushMessage> Received { get; private set; } = null!;
        public Action<string> Registered { get; private set; } = null!;

        public void Listen(Action<PushMessage> received, Action<string> registered) => (Received, Registered) = (received, registered);
    }
}
