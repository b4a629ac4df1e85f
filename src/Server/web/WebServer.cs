using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Meridel.Server;

/// <summary>The documents that the game asks for by HTTP.</summary>
internal sealed class WebServer : IDisposable
{
    private static readonly TimeSpan LongestRequest = TimeSpan.FromMinutes(2);

    private readonly PracticeServer _server;
    private readonly ServerList _list;
    private readonly string? _resources;
    private readonly Listener _listener;

    public WebServer(PracticeServer server, ServerOptions options)
    {
        _server = server;
        _list = new ServerList(server, options);
        _resources = options.Resources is null ? null : Path.GetFullPath(options.Resources);
        _listener = new Listener(options.Address, options.Ports[0], socket => _ = Serve(socket));
    }

    public int Port => _listener.Port;

    /// <summary>When it came.</summary>
    public TimeSpan LastRequest { get; private set; }

    public static string HostOf(IPAddress address, int port) => new IPEndPoint(address, port).ToString();

    public void Dispose() => _listener.Dispose();

    private async Task Serve(Socket socket)
    {
        using var giveUp = new CancellationTokenSource(LongestRequest);
        await using var stream = new NetworkStream(socket, ownsSocket: true);
        try
        {
            if (_server.Faults.Take("http") is not null || await HttpRequest.Read(stream, giveUp.Token) is not { } request)
                return;

            var address = ((IPEndPoint)socket.LocalEndPoint!).Address;
            using var answer = await Ask(request, address);
            await Write(answer, request, stream, giveUp.Token);
            socket.Shutdown(SocketShutdown.Send);
        }
        catch (Exception e)
        {
            _server.Log.Add("http", $"dropped: {e.Message}", 0);
        }
    }

    // The answer is made where all others are, in its turn.
    private Task<HttpAnswer> Ask(HttpRequest request, IPAddress address)
    {
        var answer = new TaskCompletionSource<HttpAnswer>(TaskCreationOptions.RunContinuationsAsynchronously);
        _server.Post(() =>
        {
            LastRequest = _server.Timers.Now;
            _server.Log.Add("http", $"{request.Method} {request.Path}", request.Body.Length);
            answer.SetResult(Answer(request, address));
        });
        return answer.Task;
    }

    private HttpAnswer Answer(HttpRequest request, IPAddress address) => (request.Method, request.Path) switch
    {
        ("GET", "/servers") => HttpAnswer.Text(_list.For(address), "application/json"),
        ("GET", "/api/baseinfo") => HttpAnswer.Text("""{"code":0,"message":"","data":{"latest_stamp":1,"lobby":false}}""", "application/json"),
        ("GET", "/lobbylist" or "/list") => HttpAnswer.Text("<!doctype html><title>News</title><h1>Welcome to the practice server</h1>", "text/html"),
        ("POST", "/bug") => TakeReport(request),
        ("GET", var path) when path.StartsWith("/res/", StringComparison.Ordinal) => Resource(path),
        _ => HttpAnswer.NotFound,
    };

    private HttpAnswer TakeReport(HttpRequest request)
    {
        _server.Log.Add("http", "error report: " + Encoding.UTF8.GetString(request.Body), request.Body.Length);
        return HttpAnswer.Text("ok"); // without a word the game sends it again
    }

    // "/res/Linux/version.assets"
    private HttpAnswer Resource(string path)
    {
        if (_resources is null || path.Split('/', 4) is not [_, _, _, var name])
            return HttpAnswer.NotFound;

        var file = Path.GetFullPath(Path.Join(_resources, name));
        return file.StartsWith(_resources + Path.DirectorySeparatorChar, StringComparison.Ordinal) && File.Exists(file)
            ? new HttpAnswer(200, "application/octet-stream", File.OpenRead(file))
            : HttpAnswer.NotFound;
    }

    private async Task Write(HttpAnswer answer, HttpRequest request, Stream stream, CancellationToken giveUp)
    {
        var fault = _server.Faults.Take(request.Path);
        switch (fault?.Kind)
        {
            case "stall":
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
                var bytes = new byte[answer.Body.Length];
                await answer.Body.ReadExactlyAsync(bytes, giveUp);
                bytes[bytes.Length / 2] ^= 1;
                using (var changed = answer with { Body = new MemoryStream(bytes) })
                    await changed.Write(stream, long.MaxValue, giveUp);
                break;
            default:
                await answer.Write(stream, fault?.Kind == "cut" ? fault.Value : long.MaxValue, giveUp);
                break;
        }
    }
}
