using System.Text.Json.Nodes;
using Meridel.Server;

namespace Game.Tests;

/// <summary>A running practice server in a folder of its own, whose time the test moves.</summary>
internal sealed class TestServer : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly TestClock _clock = new();
    private Thread _thread = null!;

    public TestServer(Func<ServerOptions, ServerOptions>? change = null)
    {
        TestPackage.Write(_folder);
        Start(change);
    }

    public PracticeServer Server { get; private set; } = null!;

    public string Folder => _folder;

    /// <summary>Moves the server's clock.</summary>
    public void Wait(double seconds)
    {
        _clock.Now += TimeSpan.FromSeconds(seconds);
        Server.Post(() => { });
    }

    /// <summary>Until the log has so many lines with this text, and what they tell is done.</summary>
    public void Until(string what, int count)
    {
        Patience.Until(() => Count(what) >= count, what: what);

        var turn = new TaskCompletionSource();
        Server.Post(turn.SetResult);
        Patience.Until(() => turn.Task.IsCompleted, what: "the server's next turn");
    }

    public int Count(string what) => Server.Log.Entries.Count(entry => entry.What.StartsWith(what));

    /// <summary>What a stopped server stored is there again.</summary>
    public void Restart()
    {
        Stop();
        Start(null);
    }

    /// <summary>True when the server has ended by itself.</summary>
    public bool HasEnded() => Patience.Comes(() => !_thread.IsAlive);

    public async Task<string> Get(string path)
    {
        using var http = new HttpClient();
        return await http.GetStringAsync($"http://127.0.0.1:{Server.WebPort}{path}");
    }

    /// <summary>The address that the server list names for logging in.</summary>
    public async Task<int> LoginPort()
    {
        var list = JsonNode.Parse(await Get("/servers?game=1&version="))!;
        return int.Parse(((string)list["Url"]!["zones"]![0]!["zServer"]!).Split(':')[^1]);
    }

    public void Dispose()
    {
        Stop();
        Directory.Delete(_folder, recursive: true);
    }

    private void Start(Func<ServerOptions, ServerOptions>? change)
    {
        var options = new ServerOptions(_folder) { Data = Path.Combine(_folder, "server"), Ports = [0, 0, 0] };
        Server = new PracticeServer(change?.Invoke(options) ?? options, _clock);
        _thread = new Thread(Server.Run);
        _thread.Start();
    }

    private void Stop()
    {
        Server.Post(Server.End);
        Assert.True(HasEnded());
        Server.Dispose();
    }

    private sealed class TestClock : TimeProvider
    {
        public TimeSpan Now;

        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override long GetTimestamp() => Now.Ticks;
    }
}
