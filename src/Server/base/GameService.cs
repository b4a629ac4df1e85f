using System.Net.Sockets;

namespace Meridel.Server;

/// <summary>A port to which games connect, and what is said there.</summary>
internal abstract class GameService : IDisposable
{
    private readonly string _name;
    private readonly TimeSpan _mostSilence;
    private readonly Listener _listener;
    private readonly List<Peer> _peers = [];
    private int _count;

    /// <param name="mostSilence">Who says nothing for so long is dropped.</param>
    protected GameService(PracticeServer server, ServerOptions options, string name, int port, TimeSpan mostSilence)
    {
        Host = server;
        _name = name;
        _mostSilence = mostSilence;
        _listener = new Listener(options.Address, port, socket => server.Post(() => Accept(socket)));
    }

    public int Port => _listener.Port;

    public bool HasPeers => _peers.Count > 0;

    protected PracticeServer Host { get; }

    protected IReadOnlyList<Peer> Peers => _peers;

    /// <summary>A message that is not what it should be raises <see cref="InvalidDataException"/>.</summary>
    public abstract void Receive(Peer peer, ushort id, ByteBuffer body);

    /// <summary>False when it was forgotten before.</summary>
    public bool Forget(Peer peer) => _peers.Remove(peer);

    public void Flush()
    {
        foreach (var peer in _peers)
            peer.Flush();
    }

    public void DropSilent()
    {
        foreach (var peer in _peers)
        {
            if (Host.Timers.Now - peer.LastHeard > _mostSilence)
                peer.Close("is silent");
        }
    }

    public void Dispose()
    {
        _listener.Dispose();
        foreach (var peer in _peers)
            peer.Close("server ends");
    }

    private void Accept(Socket socket)
    {
        if (Host.Faults.Take(_name) is not null)
            socket.Dispose();
        else
            _peers.Add(new Peer(Host, this, $"{_name} {++_count}", socket));
    }
}
