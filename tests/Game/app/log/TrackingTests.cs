/*
 * Sends error reports from Tracking to a small HTTP service on this machine and checks which
 * arrive, in what form, and which stay in the settings. SendTo sets or clears the address through
 * a patch list, NextPost takes a request, and Answer or Send replies to it. Frames must keep
 * running while a test waits, because the game's side advances in them. The settings, the version
 * and the player id are shared, so the constructor and Dispose both set them.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Web;

namespace Game.Tests;

public sealed class TrackingTests : TestGame
{
    private readonly HttpListener _service = new();
    private readonly string _address = $"http://127.0.0.1:{FreePort()}/";

    public TrackingTests()
    {
        _service.Prefixes.Add(_address);
        _service.Start();
        PatchList.Instance.Version = "1.0.7";
        Client.Instance.GlobalId = 4711;
        Settings.Delete(Tracking.UploadKey); // a report of the tests before would be sent, too
        SendTo("");
    }

    public override void Dispose()
    {
        SendTo("");
        PatchList.Instance.Version = null;
        Client.Instance.GlobalId = -1;
        Settings.Delete(Tracking.UploadKey);
        _service.Close();
        base.Dispose();
    }

    private static string Kept => Settings.Get(Tracking.UploadKey, "");

    [Fact]
    public void A_report_waits_for_the_address_and_then_arrives_whole()
    {
        Tracking.I.PostError("<Room> a+b = 100%\n#1 & more/less?");
        // Without an address no request is opened; the report is kept until SendTo brings one.
        Assert.Equal(0, Tracking.I.OpenPosts);

        SendTo(_address);
        var request = NextPost();
        // Read before the answer, because closing the response ends the request.
        var body = new StreamReader(request.Request.InputStream).ReadToEnd();
        Answer(request, 200, "ok");

        Assert.StartsWith("code=200&type=com.meridel.game+1.0.7&phone=", body);
        var form = HttpUtility.ParseQueryString(body);
        Assert.Equal("4711", form["id"]);
        // The form parser has already decoded once, so the text was encoded twice, apart from its
        // line break. Angle brackets have become round ones.
        Assert.Equal("(Room)%20a%2Bb%20%3D%20100%25\n%231%20%26%20more%2Fless%3F", form["msg"]);
        Assert.Equal("", Kept);
    }

    /// <summary>
    /// The status alone does not count as arrival: 200 with an empty body keeps the report just as
    /// a 500 does.
    /// </summary>
    [Theory]
    [InlineData(200, "")]
    [InlineData(500, "<html>Sorry</html>")]
    public void A_report_that_did_not_arrive_is_kept(int status, string body)
    {
        SendTo(_address);
        Tracking.I.PostError("lost unit");

        Answer(NextPost(), status, body);

        Assert.Equal("lost unit", Kept);
    }

    [Fact]
    public void The_answer_to_one_report_leaves_a_newer_one_in_place()
    {
        SendTo(_address);
        Tracking.I.PostError("first");
        var first = NextPost();
        // With the address cleared, the second report is stored but not sent. The late answer to
        // the first must then not delete it.
        SendTo("");
        Tracking.I.PostError("second");

        Answer(first, 200, "ok");

        Assert.Equal("second", Kept);
    }

    [Fact]
    public void A_storm_of_reports_keeps_few_requests_open_and_sends_the_newest_at_last()
    {
        SendTo(_address);
        for (var i = 1; i <= 30; i++)
            Tracking.I.PostError($"report {i}");
        // Four requests are the limit; the later reports wait, and each newer one takes the place
        // of the one before.
        Assert.Equal(4, Tracking.I.OpenPosts);

        // Four open requests and one more for the newest report. Send is used because Answer would
        // wait for all requests to close, while the others still need their replies.
        for (var i = 0; i < 5; i++)
            Send(NextPost(), 200, "ok");

        FramesUntil(() => Tracking.I.OpenPosts == 0);
        Assert.Equal("", Kept); // only the answer to the newest empties it
    }

    [Fact]
    public void Every_exception_arrives_also_in_a_storm()
    {
        SendTo(_address);
        // Eight exceptions and one plain report are more than the four requests that may be open.
        // Unlike plain reports, exceptions that wait are not replaced by newer ones.
        for (var i = 1; i <= 8; i++)
        {
            Repo.LogException(new InvalidOperationException($"fault{i}"));
            ExpectError($"fault{i}");
        }

        Tracking.I.PostError("storm");
        var arrived = new List<string>();
        // Waits for nine posts, so a lost one fails here already. The check below also finds one
        // that came twice.
        for (var i = 0; i < 9; i++)
        {
            var post = NextPost();
            var form = HttpUtility.ParseQueryString(new StreamReader(post.Request.InputStream).ReadToEnd());
            arrived.Add(form["msg"]!.Split('\n')[0]);
            Send(post, 200, "ok");
        }

        FramesUntil(() => Tracking.I.OpenPosts == 0);
        Assert.All(Enumerable.Range(1, 8), i => Assert.Single(arrived, line => line.Contains($"fault{i}")));
    }

    // As a patch list does when it is read, which also sends what an earlier run has left.
    private static void SendTo(string address) => PatchList.Instance.LoadPatchListFromJson(
        $$"""{ "AddressList": [], "BugUrl": "{{address}}", "UrlIP": "", "UrlPort": 0, "ZoneID": 1, "LobbyID": 1 }""");

    private HttpListenerContext NextPost()
    {
        // Accepts in the background while this thread runs the frames in which the game sends; a
        // blocking call would stop both.
        var request = _service.BeginGetContext(null, null);
        FramesUntil(() => request.IsCompleted);
        return _service.EndGetContext(request);
    }

    private static void Answer(HttpListenerContext request, int status, string body)
    {
        Send(request, status, body);
        FramesUntil(() => Tracking.I.OpenPosts == 0);
    }

    private static void Send(HttpListenerContext request, int status, string body)
    {
        // The status must be set before Close, which sends the whole answer.
        request.Response.StatusCode = status;
        request.Response.Close(Encoding.UTF8.GetBytes(body), willBlock: true);
    }

    private static int FreePort()
    {
        // Port 0 lets the system pick a free one. The probe gives it up on return, so that the
        // HTTP service, whose prefix needs a fixed number, can take it.
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        return ((IPEndPoint)probe.LocalEndpoint).Port;
    }
}
