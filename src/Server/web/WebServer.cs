/*
 * Answers the game's HTTP requests, one to a connection, and hangs up after it. The listener hands
 * a socket to Welcome, which starts Serve on a worker and gives back the visitor; Serve reads the
 * request, Answer finds the content, and Write sends it, spoilt if a fault was ordered for that
 * path. Reading and answering share the caller's cancellation source, which runs out with time and
 * is cancelled when the caller is closed. However Serve ends, it posts Close to the server.
 */
using System.Net;
using System.Net.Sockets;
using System.Text.Json.Nodes;

namespace Meridel.Server;

/// <summary>The documents that the game asks for by HTTP. They need nothing of the server's state, so workers serve them.</summary>
internal sealed class WebServer
{
    private const string NoNews = "<!doctype html><title>News</title><h1>Welcome to the practice server</h1>";

    /// <summary>
    /// The second limit starts afresh when the request is read: one that took 9 seconds to arrive
    /// still leaves the full two minutes for its answer.
    /// </summary>
    private static readonly TimeSpan LongestQuestion = TimeSpan.FromSeconds(10), LongestAnswer = TimeSpan.FromMinutes(2);

    private readonly PracticeServer _server;
    private readonly ServerList _list;

    public WebServer(PracticeServer server)
    {
        _server = server;
        _list = new ServerList(server);
        Port = new Listener(server, Service.Http, Welcome).Port;
    }

    public int Port { get; }

    /// <summary>When it came.</summary>
    public TimeSpan LastRequest { get; private set; }

    public static string HostOf(IPAddress address, int port) => new IPEndPoint(address, port).ToString();

    private Caller Welcome(Socket socket)
    {
        // Set before anything is read, so a connection that sends no request counts as well.
        LastRequest = _server.Timers.Now;
        var caller = new Caller(_server, socket);
        socket.Blocking = true; // some systems hand on the listener's way, which a stream refuses
        Task.Run(() => Serve(caller, socket));
        return caller;
    }

    private async Task Serve(Caller caller, Socket socket)
    {
        var giveUp = caller.GiveUp;
        try
        {
            await using var stream = new NetworkStream(socket);
            giveUp.CancelAfter(LongestQuestion);
            // Without a request there is neither an answer nor a log entry, but the finally block
            // still runs.
            if (await HttpRequest.Read(stream, giveUp.Token) is not { } request)
                return;

            giveUp.CancelAfter(LongestAnswer);
            _server.Log.Add("http", $"{request.Method} {request.Path}", request.Length);
            using var answer = await Answer(request, caller.Address, giveUp.Token);
            await Write(answer, request, stream, giveUp.Token);
            socket.Shutdown(SocketShutdown.Send);
        }
        catch (Exception e)
        {
            // Time running out arrives here too, as a cancellation.
            _server.Log.Add("http", $"dropped: {e.Message}", 0);
        }
        finally
        {
            socket.Dispose();
            _server.Post(() => caller.Close("is served"));
        }
    }

    private async Task<HttpAnswer> Answer(HttpRequest request, IPAddress address, CancellationToken giveUp)
    {
        // The leading slash makes the first part empty: /res/x/ui/a.png splits into "", res, x, ui
        // and a.png, and the file sought is ui/a.png. A slash at the end adds an empty part, so
        // /servers/ is not found.
        switch (request.Method, request.Path.Split('/'))
        {
            case ("GET", ["", "servers"]):
                return HttpAnswer.Text(_list.For(address), "application/json");

            case ("GET", ["", "api", "baseinfo"]):
                return HttpAnswer.Text(NewsInfo(), "application/json");

            case ("GET", ["", "lobbylist" or "list"]):
                return HttpAnswer.Text(_server.Options.News is { } page ? File.ReadAllText(page) : NoNews, "text/html");

            case ("POST", ["", "bug"]):
                _server.Log.Add("http", "error report: " + request.Beginning, request.Length);
                return HttpAnswer.Text("ok"); // without a word the game sends it again

            case ("GET", ["", "res", _, .. var names]): // the same files for every platform
                return FileBelow(_server.Options.Resources, names);

            case ("GET", ["", "replays", .. var names]):
                // A game asks for the copy of its battle as soon as that has ended, and takes "not found" for good.
                await _server.Replays.Disk.Done.WaitAsync(giveUp);
                return FileBelow(_server.Replays.Folder, names);

            default:
                return HttpAnswer.NotFound;
        }
    }

    // Games tell a new page by its stamp.
    private string NewsInfo()
    {
        var page = _server.Options.News;
        // Without a page the stamp stays 1; with one, saving the page changes it.
        var stamp = page is null ? 1 : (int)new DateTimeOffset(File.GetLastWriteTimeUtc(page)).ToUnixTimeSeconds();
        var info = new JsonObject { ["latest_stamp"] = stamp, ["lobby"] = page is not null };
        return new JsonObject { ["code"] = 0, ["message"] = "", ["data"] = info }.ToJsonString();
    }

    private static HttpAnswer FileBelow(string? folder, string[] names)
    {
        if (folder is null || !SafePath.TryResolve(folder, string.Join('/', names), out var file) || !File.Exists(file))
            return HttpAnswer.NotFound;

        var body = File.Open(file, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete);
        return new HttpAnswer(200, "application/octet-stream", body);
    }

    private async Task Write(HttpAnswer answer, HttpRequest request, Stream stream, CancellationToken giveUp)
    {
        var fault = _server.Faults.Take(request.Path);
        switch (fault?.Kind)
        {
            case "stall":
                // Ends by the cancellation's exception, so Serve logs the request as dropped.
                await Task.Delay(Timeout.Infinite, giveUp);
                break;
            case "status":
                using (var error = HttpAnswer.Text("Error on demand", status: fault.Value))
                    await error.Write(stream, long.MaxValue, giveUp);
                break;
            case "html":
                using (var page = HttpAnswer.Text("<!doctype html><p>Please sign in to this network", "text/html"))
                    await page.Write(stream, long.MaxValue, giveUp);
                break;
            case "flip":
                // One bit in the middle changes and the length stays: of 5 bytes, the one at index
                // 2.
                var bytes = new byte[answer.Body.Length];
                await answer.Body.ReadExactlyAsync(bytes, giveUp);
                bytes[bytes.Length / 2] ^= 1;
                using (var changed = answer with { Body = new MemoryStream(bytes) })
                    await changed.Write(stream, long.MaxValue, giveUp);
                break;
            default:
                // Value is the limit of what is sent here, but the status code above; without a
                // fault, or with a kind not listed, the answer goes out whole.
                await answer.Write(stream, fault?.Kind == "cut" ? fault.Value : long.MaxValue, giveUp);
                break;
        }
    }

    private sealed class Caller(PracticeServer server, Socket socket) : Visitor(socket, server.Timers.Now)
    {
        private readonly Socket _socket = socket;

        public CancellationTokenSource GiveUp { get; } = new();

        public override int Handles => 2; // he may be reading a file

        /// <summary>
        /// Disposing of the socket breaks off its reads and writes; the cancellation ends waits
        /// that do not touch it, such as a stall or the wait for replays.
        /// </summary>
        public override void Close(string reason)
        {
            server.Gate.Leave(this);
            _socket.Dispose();
            _ = GiveUp.CancelAsync();
        }
    }
}
