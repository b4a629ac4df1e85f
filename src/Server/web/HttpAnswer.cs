/*
 * Holds a status, a type and a body stream, and writes them out as one HTTP response, copying the
 * body in pieces so that a large file is not held in memory.
 */
using System.Text;

namespace Meridel.Server;

/// <summary>An answer, after which the connection ends.</summary>
internal sealed record HttpAnswer(int Status, string Type, Stream Body) : IDisposable
{
    public static HttpAnswer Text(string text, string type = "text/plain", int status = 200) =>
        new(status, type + "; charset=utf-8", new MemoryStream(Encoding.UTF8.GetBytes(text)));

    /// <summary>
    /// A new answer each time, since writing uses up the body and Dispose closes it.
    /// </summary>
    public static HttpAnswer NotFound => Text("There is nothing here", status: 404);

    /// <param name="most">Bytes of the body after which the connection breaks.</param>
    public async Task Write(Stream stream, long most, CancellationToken giveUp)
    {
        var reason = Status == 200 ? "OK" : "Error";
        // The length is that of the whole body, even when most cuts it short, so the receiver can
        // tell that bytes are missing.
        var head = $"HTTP/1.1 {Status} {reason}\r\nContent-Type: {Type}\r\nContent-Length: {Body.Length}\r\nConnection: close\r\n\r\n";
        await stream.WriteAsync(Encoding.ASCII.GetBytes(head), giveUp);

        var part = new byte[16 << 10];
        while (most > 0)
        {
            var count = await Body.ReadAsync(part.AsMemory(0, (int)Math.Min(most, part.Length)), giveUp);
            if (count == 0)
                return;

            await stream.WriteAsync(part.AsMemory(0, count), giveUp);
            most -= count;
        }
    }

    public void Dispose() => Body.Dispose();
}
