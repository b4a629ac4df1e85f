/*
 * Serves files from memory over HTTP on a loopback port and spoils the answers on request. Listen
 * accepts connections until disposal and hands each one to Answer, which reads a single request,
 * notes its path, applies the fault set for that path and closes. Tests fill Files and Faults and
 * read Requests from other threads, hence the concurrent collections.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Game.Tests;

public enum Fault { Missing, WebPage, CutOff, WrongByte, Silence }

/// <summary>A web server for files in memory, which can fail in all the usual ways.</summary>
internal sealed class FileServer : IDisposable
{
    /// <summary>
    /// Port 0 lets the system choose a free one; Address can tell it once the listener has started.
    /// </summary>
    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    private readonly CancellationTokenSource _end = new();

    public FileServer()
    {
        _listener.Start();
        _ = Task.Run(Listen); // a test waits for work begun within it, and then goes on upon another thread
    }

    /// <summary>By path below the folder of any platform.</summary>
    public ConcurrentDictionary<string, byte[]> Files { get; } = new();

    public ConcurrentDictionary<string, Fault> Faults { get; } = new();

    public ConcurrentQueue<string> Requests { get; } = new();

    public string Address => $"http://{_listener.LocalEndpoint}/res";

    public void Dispose()
    {
        // Also ends the answers that hang in Silence.
        _end.Cancel();
        _listener.Dispose();
    }

    private async Task Listen()
    {
        while (!_end.IsCancellationRequested)
        {
            var client = await _listener.AcceptTcpClientAsync(_end.Token);
            _ = Answer(client);
        }
    }

    /// <summary>
    /// For "GET /res/Any/a/b?x=1 HTTP/1.1" the first split gives "/res/Any/a/b" and the second,
    /// limited to four parts, "a/b". The platform is thus ignored and the query is lost, so keys of
    /// Files and Faults have neither.
    /// </summary>
    private async Task Answer(TcpClient client)
    {
        using var _ = client;
        await using var stream = client.GetStream();
        using var reader = new StreamReader(stream, Encoding.ASCII);
        var request = await reader.ReadLineAsync(_end.Token);
        // Headers are read up to the blank line and ignored.
        while (await reader.ReadLineAsync(_end.Token) is { Length: > 0 })
        {
        }

        // GET /res/Platform/path?query HTTP/1.1
        var path = request!.Split(' ', '?')[1].Split('/', 4)[3];
        // Noted before any fault takes effect, so requests that fail or hang are listed too.
        Requests.Enqueue(path);
        var fault = Faults.TryGetValue(path, out var found) ? found : (Fault?)null;
        if (fault == Fault.Silence)
            await Task.Delay(Timeout.Infinite, _end.Token);

        var isThere = Files.TryGetValue(path, out var body) && fault != Fault.Missing;
        // The stored bytes are copied, as WrongByte changes the array in place. A web page comes
        // with status 200 if the file exists, like the sign-in page of a public network.
        body = fault == Fault.WebPage ? "<html><body>Please sign in to this network</body></html>"u8.ToArray() : isThere ? [.. body!] : [];
        // One bit of the last byte but one is flipped, and the length stays right; the body needs
        // at least two bytes.
        if (fault == Fault.WrongByte)
            body[^2] ^= 1;

        var status = isThere ? "200 OK" : "404 Not Found";
        var head = $"HTTP/1.1 {status}\r\nContent-Length: {body.Length}\r\nConnection: close\r\n\r\n";
        await stream.WriteAsync(Encoding.ASCII.GetBytes(head), _end.Token);
        // With CutOff the head still promises the full length: of 10 bytes 5 are sent before the
        // connection closes.
        await stream.WriteAsync(body.AsMemory(0, fault == Fault.CutOff ? body.Length / 2 : body.Length), _end.Token);
    }
}
