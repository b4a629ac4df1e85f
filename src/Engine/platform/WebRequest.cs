using System.Net.Http;
using System.Text;

namespace Engine;

/// <summary>A request to an http, https or file address. It goes on without frames, and fails only through <see cref="Error"/>.</summary>
public sealed class WebRequest : IWaitable, IDisposable
{
    private const string FileScheme = "file://";

    private static readonly Lazy<HttpClient> Client = new(static () => new HttpClient(new SocketsHttpHandler
    {
        // Never followed: a redirect to any other scheme than http and https, or from https to http.
        MaxAutomaticRedirections = 10,
        PooledConnectionLifetime = TimeSpan.FromMinutes(2),
        UseCookies = false,
    })
    { Timeout = Timeout.InfiniteTimeSpan });

    private static int _underWay;

    private readonly CancellationTokenSource _giveUp = new();
    private readonly ManualResetEventSlim _done = new();
    private readonly string _address;
    private readonly long _maxBytes;
    private readonly string? _toFile;
    private volatile float _progress;
    private volatile string? _error;
    private volatile byte[] _bytes = [];
    private string? _text;
    private bool _isSaving; // what fails now is the file's fault

    private WebRequest(string error)
    {
        _address = "";
        _error = error;
        _done.Set();
    }

    private WebRequest(string address, HttpContent? form, long maxBytes, string? toFile)
    {
        _address = address;
        _maxBytes = maxBytes;
        _toFile = toFile;
        Interlocked.Increment(ref _underWay);
        _ = Task.Run(() => Run(form));
    }

    /// <summary>Requests that have not ended. Whoever steps the clock himself waits for them, or they would all time out.</summary>
    internal static int UnderWay => Volatile.Read(ref _underWay);

    /// <summary>How long the other side may send nothing.</summary>
    internal static TimeSpan MostSilence { get; set; } = TimeSpan.FromSeconds(30);

    /// <summary>0 to 1; 0 until the end when the server does not tell the length.</summary>
    public float Progress => _progress;

    /// <summary>Null while it runs and when all went well.</summary>
    public string? Error => _error;

    /// <summary>The error is that of the file that was to take the body.</summary>
    public bool HasSaveFailed => _error is not null && _isSaving;

    /// <summary>That file has found no room.</summary>
    public bool IsDiskFull { get; private set; }

    /// <summary>Of the server's answer, such as 404; 0 without one.</summary>
    public int Status { get; private set; }

    /// <summary>The body as UTF-8, empty until all of it is there.</summary>
    public string Text => IsDone ? _text ??= Decode(_bytes) : "";

    /// <summary>The body, empty when it went to a file.</summary>
    public byte[] Bytes => _bytes;

    public bool IsDone => _done.IsSet;

    /// <summary>
    /// Reads an address. In a file address every character stands for itself, blanks, "%" and "#" too.
    /// </summary>
    /// <param name="maxBytes">A longer body is an error.</param>
    /// <param name="toFile">Takes the body, and appears only when it is complete.</param>
    public static WebRequest Get(string address, long maxBytes = 1 << 20, string? toFile = null) =>
        new(address, null, maxBytes, toFile);

    public static WebRequest PostForm(string address, params (string, string)[] fields)
    {
        var form = new KeyValuePair<string, string>[fields.Length];
        for (var i = 0; i < fields.Length; i++)
            form[i] = new KeyValuePair<string, string>(fields[i].Item1, fields[i].Item2);

        return new WebRequest(address, new FormUrlEncodedContent(form), 1 << 20, null);
    }

    /// <summary>One that is not made at all.</summary>
    public static WebRequest Failed(string error) => new(error);

    /// <summary>Of a file address. On Windows a slash stands before the drive: file:///C:/...</summary>
    public static string PathIn(string address) =>
        OperatingSystem.IsWindows() ? address[FileScheme.Length..].TrimStart('/') : address[FileScheme.Length..];

    /// <summary>Blocks this thread until the request is done; false when that takes longer.</summary>
    public bool WaitHere(float seconds = 30) => _done.Wait(TimeSpan.FromSeconds(seconds));

    /// <summary>Gives up a running request: it is done then, with an error.</summary>
    public void Dispose()
    {
        _giveUp.Cancel();
        _bytes = [];
        _text = null;
    }

    private async Task Run(HttpContent? form)
    {
        try
        {
            _giveUp.CancelAfter(MostSilence);
            if (form is null && _address.StartsWith(FileScheme, StringComparison.OrdinalIgnoreCase))
                await ReadFile();
            else
                await ReadWeb(form);

            _progress = 1;
        }
        catch (OperationCanceledException)
        {
            _error = $"No answer from {_address}";
        }
        catch (Exception e)
        {
            IsDiskFull = StoredFile.IsDiskFull(e);
            _error = $"{_address}: {e.Message}";
        }

        _giveUp.CancelAfter(Timeout.InfiniteTimeSpan);
        _done.Set();
        Interlocked.Decrement(ref _underWay);
    }

    private async Task ReadFile()
    {
        await using var file = File.OpenRead(PathIn(_address));
        await Receive(file, file.Length);
    }

    private async Task ReadWeb(HttpContent? form)
    {
        if (!Uri.TryCreate(_address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https"))
            throw new NotSupportedException("not an http, https or file address");

        using var request = new HttpRequestMessage(form is null ? HttpMethod.Get : HttpMethod.Post, uri) { Content = form };
        using var response = await Client.Value.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, _giveUp.Token);
        Status = (int)response.StatusCode;
        if (!response.IsSuccessStatusCode)
            throw new HttpRequestException($"status {Status} {response.ReasonPhrase}");

        await using var body = await response.Content.ReadAsStreamAsync(_giveUp.Token);
        await Receive(body, response.Content.Headers.ContentLength);
    }

    private async Task Receive(Stream body, long? length)
    {
        if (_toFile is null)
        {
            var memory = new MemoryStream();
            await Copy(body, memory, length);
            _bytes = memory.ToArray();
        }
        else
        {
            _isSaving = true;
            using var file = new AtomicFile(_toFile);
            _isSaving = false;
            await Copy(body, file.Stream, length);
            _isSaving = true;
            file.Commit();
        }
    }

    private async Task Copy(Stream body, Stream target, long? length)
    {
        if (length > _maxBytes)
            throw new InvalidDataException($"{length} bytes are more than {_maxBytes}");

        var part = new byte[64 * 1024];
        var total = 0L;
        for (int count; (count = await body.ReadAsync(part, _giveUp.Token)) > 0;)
        {
            total += count;
            if (total > _maxBytes)
                throw new InvalidDataException($"more than {_maxBytes} bytes");

            _isSaving = _toFile is not null;
            await target.WriteAsync(part.AsMemory(0, count), _giveUp.Token);
            _isSaving = false;
            _giveUp.CancelAfter(MostSilence);
            if (length > 0)
                _progress = (float)total / length.Value;
        }
    }

    private static string Decode(byte[] bytes)
    {
        var text = Encoding.UTF8.GetString(bytes);
        return text.StartsWith('\uFEFF') ? text[1..] : text; // the mark that some editors write first
    }
}
