using System.Net;
using System.Net.Sockets;

namespace Meridel.Server;

/// <summary>A connection of any kind, as the <see cref="Gate"/> sees it.</summary>
internal abstract class Visitor(Socket socket, TimeSpan now)
{
    public IPAddress From { get; } = ((IPEndPoint)socket.RemoteEndPoint!).Address;

    /// <summary>Of this machine, as the other side reaches it.</summary>
    public IPAddress Address { get; } = ((IPEndPoint)socket.LocalEndPoint!).Address;

    /// <summary>It has shown a ticket or a token.</summary>
    public bool IsKnown { get; protected set; }

    /// <summary>When a stranger came, and when one who is known last said something sound.</summary>
    public TimeSpan LastHeard { get; protected set; } = now;

    /// <summary>After so much silence it is dropped.</summary>
    public TimeSpan Patience { get; protected set; } = TimeSpan.MaxValue;

    /// <summary>File handles that it may need.</summary>
    public virtual int Handles => 1;

    /// <summary>Leaves the gate at once.</summary>
    public abstract void Close(string reason);
}
