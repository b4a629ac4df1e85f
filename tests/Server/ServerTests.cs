/*
 * Runs whole servers and checks what they offer over HTTP, how they start and end, and the faults
 * they can be told to commit. Each test builds a TestServer, often with a function that changes
 * its options first. Web requests go through test.Get, or through Ask where the exact bytes
 * matter, and the login port is reached with a TestClient. The log is used to wait for events and
 * to count them.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Text.Json.Nodes;

namespace Server.Tests;

public class ServerTests
{
    /// <summary>
    /// The {0} is filled with the web port in the test, since the port is known only once the
    /// server runs. Without resources the address is null and the status changes from 4 to 5.
    /// </summary>
    [Theory]
    [InlineData(false, "5", null)]
    [InlineData(true, "4", "http://127.0.0.1:{0}/res/")]
    public async Task The_server_list_says_what_the_game_needs(bool hasResources, string status, string? resources)
    {
        using var test = new TestServer(options => options with { Resources = hasResources ? options.Package : null });

        var list = JsonNode.Parse(await test.Get("/servers?game=1&bundleid=x"))!;

        Assert.Equal(("0", "", status), ((string)list["Code"]!, (string)list["Msg"]!, (string)list["data"]!["versionStatus"]!));
        Assert.Equal(resources is null ? null : string.Format(resources, test.Server.WebPort), (string?)list["ext"]);
        Assert.Equal($"127.0.0.1:{test.Server.LoginPort}", (string)list["Url"]!["zones"]![0]!["zServer"]!);
    }

    /// <summary>
    /// Both are wildcard addresses, one of IPv4 and one of IPv6. A server that listens on them must
    /// still answer the local client.
    /// </summary>
    [Theory]
    [InlineData("0.0.0.0")]
    [InlineData("::")]
    public async Task Games_elsewhere_do_not_shut_out_those_of_this_machine(string address)
    {
        using var test = new TestServer(options => options with { Address = IPAddress.Parse(address) });

        Assert.Contains("Welcome", await test.Get("/list"));
    }

    [Fact]
    public async Task Resources_are_those_of_the_folder_alone()
    {
        using var test = new TestServer(options => options with { Resources = Path.Combine(options.Package, "AssetBundle") });
        File.WriteAllText(Path.Combine(test.Folder, "AssetBundle", "version.assets"), "App:1.0.1");

        // The file lies directly in the resource folder, so the "Linux" in the request is no
        // folder on the disk.
        Assert.Equal("App:1.0.1", await test.Get("/res/Linux/version.assets"));
        // Three ways out of the folder: a plain step up, the same step percent-encoded, and a
        // double slash that leaves a rooted path. Combining a folder with a rooted path yields the
        // rooted path alone, so the last one needs its own check.
        Assert.Equal("404", Ask(test, "GET /res/Linux/../start.bundle HTTP/1.1\r\n\r\n").Split(' ')[1]);
        Assert.Equal("404", Ask(test, "GET /res/Linux/%2e%2e/start.bundle HTTP/1.1\r\n\r\n").Split(' ')[1]);
        Assert.Equal("404", Ask(test, "GET /res/Linux//etc/passwd HTTP/1.1\r\n\r\n").Split(' ')[1]);
    }

    [Fact]
    public async Task A_page_of_news_is_served_as_it_stands_and_has_a_stamp()
    {
        using var test = new TestServer(options => options with { News = Path.Combine(options.Package, "news.html") });
        var page = Path.Combine(test.Folder, "news.html");
        File.WriteAllText(page, "<h1>Geese!</h1>");
        // Set after the writing, which would itself change the time. The stamp in the answer below
        // is this time in Unix seconds.
        File.SetLastWriteTimeUtc(page, DateTime.UnixEpoch.AddSeconds(1_800_000_000));

        Assert.Equal("<h1>Geese!</h1>", await test.Get("/list?ssn=1024"));
        Assert.EndsWith("""{"latest_stamp":1800000000,"lobby":true}}""", await test.Get("/api/baseinfo?ssn=1024"));
    }

    [Theory]
    [InlineData("POST /bug HTTP/1.1\r\nContent-Length: 5\r\n\r\nmsg=x", "ok")]
    [InlineData("POST /bug HTTP/1.1\r\nContent-Length: 99999999\r\n\r\n", "")]
    [InlineData("hello\r\n\r\n", "")]
    public void Only_a_sound_request_gets_an_answer(string request, string answer)
    {
        using var test = new TestServer();

        Assert.EndsWith(answer, Ask(test, request));
        // Each string ends with the empty one, so for requests that deserve no answer the line
        // above proves nothing and this one does the work.
        Assert.Equal(answer.Length == 0, Ask(test, request).Length == 0);
    }

    /// <summary>
    /// The fault hits the first request alone. A cut answer and a 503 both surface as an
    /// HttpRequestException, while the foreign page arrives as a normal answer, and the second
    /// request gets the real page.
    /// </summary>
    [Theory]
    [InlineData("cut=3@/list", "")]
    [InlineData("status=503@/list", "")]
    [InlineData("html@/list", "sign in to this network")]
    public async Task A_request_goes_wrong_once_on_demand(string fault, string answer)
    {
        using var test = new TestServer(options => options with { Faults = [Faults.Fault.Parse(fault)] });

        if (answer.Length > 0)
            Assert.Contains(answer, await test.Get("/list"));
        else
            await Assert.ThrowsAnyAsync<HttpRequestException>(() => test.Get("/list"));

        Assert.Contains("Welcome", await test.Get("/list"));
    }

    /// <summary>
    /// Two sign-ins are sent. A plain skip swallows one answer and leaves 1, the star makes it
    /// swallow both, and silence after the first leaves 0 as well.
    /// </summary>
    [Theory]
    [InlineData("skip@33001", 1)]
    [InlineData("skip@33001*", 0)]
    [InlineData("silence@33001", 0)]
    public void Answers_fail_to_come_on_demand(string fault, int answers)
    {
        using var test = new TestServer(options => options with { Faults = [Faults.Fault.Parse(fault)] });
        using var login = new TestClient(test.Server.LoginPort);

        login.Send(SignIn.Id, new SignIn(2, "nobody", "x").Write);
        login.Send(SignIn.Id, new SignIn(2, "nobody", "x").Write);

        // Both requests must have arrived before the count, or an answer might be missing only
        // because nobody had asked yet.
        test.Until("got 32001", 2);
        Assert.Equal(answers, test.Count("sent 33001"));
    }

    /// <summary>
    /// The first two faults strike when the answer is due, the third at the login itself. The
    /// client sees the same in each case: the connection ends.
    /// </summary>
    [Theory]
    [InlineData("drop@33001")]
    [InlineData("length@33001")]
    [InlineData("refuse@login")]
    public void A_connection_ends_on_demand(string fault)
    {
        using var test = new TestServer(options => options with { Faults = [Faults.Fault.Parse(fault)] });
        using var login = new TestClient(test.Server.LoginPort);

        login.Send(SignIn.Id, new SignIn(2, "nobody", "x").Write);

        login.ExpectEnd();
    }

    /// <summary>
    /// The cases are a text without the form of a fault, an unknown kind, a delay that is no
    /// number, and a zero where time is needed. The message must quote the value, so that the user
    /// can find it.
    /// </summary>
    [Theory]
    [InlineData("--fault", "nonsense")]
    [InlineData("--fault", "melt@15016")]
    [InlineData("--fault", "delay=soon@15016")]
    [InlineData("--seconds", "0")]
    public void A_wrong_option_is_named_before_anything_starts(string name, string value)
    {
        Assert.False(ServerOptions.TryRead([name, value], out _, out var problem));
        Assert.Contains(value, problem);
    }

    [Fact]
    public void A_named_folder_serves_where_the_users_own_cannot_be_made()
    {
        var home = Environment.GetEnvironmentVariable("XDG_DATA_HOME");
        // /dev/null is no folder, so nothing can be made below it, and reading the options would
        // fail if it needed the default place.
        Environment.SetEnvironmentVariable("XDG_DATA_HOME", "/dev/null/home");
        try
        {
            Assert.True(ServerOptions.TryRead(["--data", "accounts"], out var options, out _));
            Assert.Equal("accounts", options.Data);
        }
        finally
        {
            // The variable belongs to the whole process, so it is put back even when an assertion
            // fails. A null value removes it again.
            Environment.SetEnvironmentVariable("XDG_DATA_HOME", home);
        }
    }

    [Fact]
    public void It_ends_when_nobody_needs_it()
    {
        using var test = new TestServer();
        using (var login = new TestClient(test.Server.LoginPort))
        {
            login.Send(SignIn.Id, new SignIn(2, "nobody", "x").Write);
            login.Expect(SignInResult.Id);
            // Posted, so that it runs in the server's own turn. With a client connected, 11
            // seconds are not enough to end the server, which still answers.
            test.Server.Post(test.Server.EndWhenUnused);
            test.Wait(11);
            login.Send(SignIn.Id, new SignIn(2, "nobody", "x").Write);
            login.Expect(SignInResult.Id);
        }

        // The server must have noticed the loss before the clock moves, or the 2 seconds might
        // pass while it still counts the client.
        test.Until("lost", 1);
        test.Wait(2);
        Assert.True(test.HasEnded());
    }

    [Fact]
    public void A_second_server_leaves_port_and_folder_to_the_first()
    {
        using var test = new TestServer();

        // The data folder differs from the first server's, so the port alone can be the cause of
        // the failure. The folder's lock is tried separately below. Port 0 lets the system choose.
        var options = new ServerOptions(test.Folder) { Data = test.Folder, Ports = [test.Server.WebPort, 0, 0] };

        Assert.Equal(SocketError.AddressAlreadyInUse, Assert.Throws<SocketException>(() => new PracticeServer(options)).SocketErrorCode);
        Assert.Throws<IOException>(() => new FolderLock(Path.Combine(test.Folder, "server")));
    }

    [Fact]
    public void A_full_disk_costs_lines_of_the_log_and_not_the_server()
    {
        var log = new ServerLog();
        var output = new FullDisk();
        log.PrintTo(output);

        log.Add("http", "first", 0);
        log.Add("http", "second", 0);

        // Waits, because the lines may be printed later than they are added. The second one
        // arrives only if the printing has outlived the exception of the first.
        Patience.Until(() => output.Line.Contains("second"));
    }

    // Exactly these bytes, since a well-behaved client would tidy them up.
    private static string Ask(TestServer test, string request)
    {
        using var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        socket.Connect(IPAddress.Loopback, test.Server.WebPort);
        socket.Send(Encoding.ASCII.GetBytes(request));
        using var answer = new StreamReader(new NetworkStream(socket));
        // Returns only when the server closes the connection, and gives an empty string if it does
        // so without a word.
        return answer.ReadToEnd();
    }

    private sealed class FullDisk : StringWriter
    {
        /// <summary>
        /// Volatile, so that a line written on another thread becomes visible to the waiting test.
        /// </summary>
        public volatile string Line = "";

        /// <summary>
        /// The exception is thrown before the assignment, so a failed line leaves Line as it was.
        /// </summary>
        public override void WriteLine(string? value) =>
            Line = value!.Contains("first") ? throw new IOException("No space left on device") : value;
    }
}
