using System.Net;
using System.Net.Sockets;

namespace Meridel.Server.Scripted;

/// <summary>A game's connection without a game, and without a thread of its own.</summary>
/// <param name="serve">Gives the server a turn, where it has no thread either.</param>
internal sealed class ScriptedLink(int port, Action serve, IPAddress? from = null) : IDisposable
{
    private readonly PacketManager _packets = new();
    private readonly byte[] _input = new byte[8192];
    private int _held;

    public Socket Socket { get; } = Connect(port, from);

    /// <summary>What has come and has not been taken, oldest first.</summary>
    public List<(ushort Id, ByteBuffer Body)> Inbox { get; } = [];

    public bool IsClosed { get; private set; }

    /// <param name="from">Another address of this machine.</param>
    public static Socket Connect(int port, IPAddress? from = null)
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        if (from is not null)
            socket.Bind(new IPEndPoint(from, 0));

        socket.Connect(IPAddress.Loopback, port);
        return socket;
    }

    /// <summary>A message as it travels.</summary>
    public static byte[] Packets(ushort id, Action<ByteBuffer>? write = null)
    {
        var body = new ByteBuffer();
        write?.Invoke(body);
        var packets = new PacketManager();
        packets.SendPacket(id, body, 0);

        var bytes = new List<byte>();
        var batch = new byte[PacketManager.LargestBatch];
        for (int length; (length = packets.GetSendPacket(batch)) > 0; packets.SendPacketComplete())
            bytes.AddRange(batch.AsSpan(0, length));

        return [.. bytes];
    }

    public void Send(ushort id, Action<ByteBuffer>? write = null)
    {
        Socket.Send(Packets(id, write));
        serve();
    }

    /// <summary>Waits for the oldest message of this id, and takes it. Others stay.</summary>
    public T Take<T>(int id, Func<ByteBuffer, T> read)
    {
        Until(() => Inbox.Exists(message => message.Id == id), $"message {id}");
        var place = Inbox.FindIndex(message => message.Id == id);
        var body = Inbox[place].Body;
        Inbox.RemoveAt(place);
        return Check.Read(body, read);
    }

    /// <summary>The same for its bytes, as hexadecimal text.</summary>
    public string Take(int id) => Take(id, body =>
    {
        body.Postion = body.Length;
        return Convert.ToHexString(body.Span);
    });

    /// <summary>Those of this id that have come by now.</summary>
    public List<T> TakeAll<T>(int id, Func<ByteBuffer, T> read) => [.. Ids().Where(other => other == id).Select(_ => Take(id, read))];

    /// <summary>Of all that has come by now.</summary>
    public int[] Ids()
    {
        serve();
        Receive();
        return [.. Inbox.Select(message => (int)message.Id)];
    }

    /// <summary>Forgets all that has come by now.</summary>
    public void Clear() => Inbox.RemoveRange(0, Ids().Length);

    public void AwaitEnd() => Until(() => IsClosed, "the end of the connection");

    public void Receive()
    {
        while (!IsClosed && Socket.Poll(0, SelectMode.SelectRead))
        {
            var count = Socket.Receive(_input.AsSpan(_held), SocketFlags.None, out _);
            IsClosed = count <= 0;
            Cut(_input.AsSpan(0, _held + Math.Max(count, 0)));
        }
    }

    public void Dispose()
    {
        Socket.Dispose();
        IsClosed = true;
    }

    private void Until(Func<bool> isSo, string what)
    {
        Patience.Comes(() => isSo() || IsClosed, () => Ids(), pause: 0);
        if (!isSo())
            throw new TimeoutException($"Waited in vain for {what}; there is {string.Join(' ', Ids())}");
    }

    private void Cut(Span<byte> stream)
    {
        Check.That(_packets.ReceivePackets(ref stream), "the server has sent a broken packet");
        stream.CopyTo(_input);
        _held = stream.Length;

        var messages = new List<ByteBuffer>();
        _packets.GetReceivePacket(messages);
        foreach (var message in messages)
        {
            PacketManager.SkipPacketHeader(message, out var id, out _);
            Inbox.Add((id, message));
        }
    }
}
