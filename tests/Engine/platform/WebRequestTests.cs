/*
 * Runs WebRequest against a one-shot HTTP server on the loopback address and against files in a
 * temporary folder. A test starts a TinyServer with a fixed answer, begins a request to its
 * Address, blocks in WaitHere, and then looks at the error, the body or the files left behind. The
 * server works on its own thread and keeps the text it received, so a test can also check what was
 * sent. MostSilence is static and thus shared between tests, which is why Dispose sets it again
 * after each one.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using WebRequest = Engine.WebRequest;

namespace Engine.Tests;

public sealed class WebRequestTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test case, so each case has an empty folder of its own
    /// and can count the files in it.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;

    public void Dispose()
    {
        // One test lowers this static limit to 50 ms. Left so, it would cut off slow answers in
        // tests that run later.
        WebRequest.MostSilence = TimeSpan.FromSeconds(30);
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void A_body_is_read_without_frames()
    {
        // TinyServer writes one byte for each character, so the escapes are raw UTF-8: three bytes
        // of byte order mark, one for h, two for ë and one for the exclamation mark make the 7 of
        // Content-Length.
        using var server = new TinyServer("HTTP/1.1 200 OK\r\nContent-Length: 7\r\n\r\n\u00EF\u00BB\u00BFh\u00C3\u00AB!");
        using var request = WebRequest.Get(server.Address + "list?a=1");

        Assert.True(request.WaitHere());

        Assert.Null(request.Error);
        Assert.Equal(7, request.Bytes.Length);
        Assert.Equal("hë!", request.Text); // without the mark at its start
        Assert.Equal(1, request.Progress);
        Assert.StartsWith("GET /list?a=1 ", server.Request);
    }

    [Fact]
    public void A_form_is_posted_in_order()
    {
        using var server = new TinyServer("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
        using var request = WebRequest.PostForm(server.Address, ("code", "200"), ("msg", "a b&c=ü"), ("id", "-1"));

        Assert.True(request.WaitHere());

        Assert.Null(request.Error);
        Assert.StartsWith("POST / ", server.Request);
        Assert.Contains("Content-Type: application/x-www-form-urlencoded", server.Request);
        // A space turns into a plus, & and = inside a value are escaped so that they can't split
        // the form, and ü is escaped as its two UTF-8 bytes. The pairs keep the order of the
        // arguments.
        Assert.EndsWith("\r\n\r\ncode=200&msg=a+b%26c%3D%C3%BC&id=-1", server.Request);
    }

    [Theory]
    [InlineData("HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\nnone", "404")]
    [InlineData("HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n", "")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 11\r\n\r\n01234567890", "11 bytes")]
    [InlineData("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n01234567890", "more than 10")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\n0123", "")] // the connection breaks off
    [InlineData("", "")]
    public void Failures_are_told_and_leave_no_file(string answer, string reason)
    {
        var file = Path.Combine(_folder, "body");
        using var server = new TinyServer(answer);
        // The limit of 10 bytes is met in two ways: 11 bytes announced by Content-Length, and 11
        // bytes that arrive with no length given, where only counting while reading can tell.
        using var request = WebRequest.Get(server.Address, maxBytes: 10, toFile: file);

        Assert.True(request.WaitHere());

        Assert.Contains(reason, request.Error);
        Assert.Empty(request.Bytes);
        // The whole folder is checked and not just the target, so a partly written file under
        // another name would fail here too.
        Assert.Empty(Directory.GetFiles(_folder));
    }

    [Fact]
    public void Silence_of_the_server_ends_a_request()
    {
        // Set before the request begins, so that the short limit holds for it from the start.
        WebRequest.MostSilence = TimeSpan.FromMilliseconds(50);
        using var server = new TinyServer(null);
        using var request = WebRequest.Get(server.Address);

        Assert.True(request.WaitHere());
        Assert.Contains(server.Address, request.Error);
    }

    [Fact]
    public void A_disposed_request_is_done()
    {
        using var server = new TinyServer(null);
        var request = WebRequest.Get(server.Address);
        // The server keeps the connection open without a word, so the request can't have finished
        // by itself before Dispose.
        Assert.False(request.IsDone);

        request.Dispose();

        Assert.True(request.WaitHere());
        Assert.NotNull(request.Error);
    }

    [Fact]
    public void File_addresses_are_taken_literally()
    {
        // A parser of web addresses would decode %20 and cut the path at # or ?. The name is
        // therefore joined to the scheme unescaped. Windows does not allow a question mark in file
        // names.
        var name = Path.Combine(_folder, "a b%20#1?.txt");
        File.WriteAllText(name, "content");

        using var found = WebRequest.Get("file://" + name);
        using var missing = WebRequest.Get("file://" + name + "2");
        // The folder "new" does not exist yet, so the request has to make it before it can write
        // the copy.
        using var copied = WebRequest.Get("file://" + name, toFile: Path.Combine(_folder, "new", "copy"));

        Assert.True(found.WaitHere() && missing.WaitHere() && copied.WaitHere());
        Assert.Equal("content", found.Text);
        Assert.NotNull(missing.Error);
        Assert.Null(copied.Error);
        Assert.Equal("content", File.ReadAllText(Path.Combine(_folder, "new", "copy")));
    }

    [Theory]
    [InlineData("ftp://127.0.0.1/file")]
    [InlineData("/etc/hostname")]
    [InlineData("")]
    public void Other_addresses_are_refused(string address)
    {
        using var request = WebRequest.Get(address);

        Assert.True(request.WaitHere());
        Assert.NotNull(request.Error);
    }

    /// <summary>Answers one request with fixed bytes, then closes. Null: never answers.</summary>
    private sealed class TinyServer : IDisposable
    {
        /// <summary>
        /// Port 0 lets the system choose a free port, so servers of several tests don't collide.
        /// </summary>
        private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
        private readonly string? _answer;

        public TinyServer(string? answer)
        {
            _answer = answer;
            _listener.Start();
            // The chosen port is known only after Start, so the address can't be built earlier.
            Address = $"http://{_listener.LocalEndpoint}/";
            // A background thread does not keep the test process alive if it still waits for a
            // client.
            new Thread(Serve) { IsBackground = true }.Start();
        }

        public string Address { get; }

        /// <summary>
        /// Set on the server's thread before the answer is written, so a test that has received the
        /// answer finds the full request here.
        /// </summary>
        public string Request { get; private set; } = "";

        /// <summary>
        /// Stopping also ends an AcceptTcpClient that still waits. It throws a SocketException,
        /// which Serve catches.
        /// </summary>
        public void Dispose() => _listener.Stop();

        private void Serve()
        {
            try
            {
                using var client = _listener.AcceptTcpClient();
                _listener.Stop(); // a second try is refused at once
                if (_answer is null)
                {
                    client.GetStream().CopyTo(Stream.Null); // until the other side gives up
                    return;
                }

                // The request is read to its end before the answer goes out. Closing a socket with
                // unread bytes can reset the connection and lose the answer.
                Request = Read(client.GetStream());
                client.GetStream().Write(Encoding.Latin1.GetBytes(_answer));
            }
            catch (Exception e) when (e is SocketException or IOException)
            {
                // The test is over.
            }
        }

        private static string Read(NetworkStream stream)
        {
            // Latin-1 gives one character for each byte, so text.Length can be compared with
            // Content-Length, and a character split between two reads does no harm.
            var text = "";
            var part = new byte[4096];
            while (!IsComplete(text))
                text += Encoding.Latin1.GetString(part, 0, stream.Read(part));

            return text;
        }

        private static bool IsComplete(string text)
        {
            const string Length = "Content-Length: ";
            // A missing blank line gives -1 + 4 = 3, which fails the test for at least 4: the
            // headers are not complete yet.
            var body = text.IndexOf("\r\n\r\n", StringComparison.Ordinal) + 4;
            // The label has 16 characters, so a missing one gives 15 and the request counts as
            // complete at the blank line. For the posted form the number is 35, and reading goes
            // on until 35 characters follow the blank line.
            var at = text.IndexOf(Length, StringComparison.Ordinal) + Length.Length;
            return body >= 4 && (at < Length.Length || text.Length - body >= int.Parse(text[at..text.IndexOf('\r', at)]));
        }
    }
}
