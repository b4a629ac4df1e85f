namespace Meridel.Server;

/// <summary>A port to which games connect, and what is said there.</summary>
internal abstract class GameService
{
    private readonly Listener _listener;
    private int _count;

    protected GameService(PracticeServer server, Service service)
    {
        Host = server;
        _listener = new Listener(server, service, socket => new Peer(server, this, $"{_listener!.Name} {++_count}", socket));
    }

    public int Port => _listener.Port;

    protected PracticeServer Host { get; }

    /// <summary>A message that is not what it should be raises <see cref="InvalidDataException"/>.</summary>
    public abstract void Receive(Peer peer, ushort id, ByteBuffer body);

    /// <summary>Comes once for every peer, however it has gone, and never in the middle of other work.</summary>
    public virtual void OnLost(Peer peer) { }
}
