using System.Net;
using System.Net.Sockets;

namespace Meridel;

/// <summary>The socket of one attempt to connect, and what it needs while it lives.</summary>
internal sealed class SocketContext(Socket socket, int id)
{
    private const int BufferSize = 32768; // bytes

    /// <summary>For the log.</summary>
    public readonly int Id = id;

    public readonly Socket Socket = socket;

    public volatile bool IsConnected;

    /// <summary>This machine's end, and whether the machine was seen to have it.</summary>
    public IPAddress? Address;
    public bool HadAddress;
    public int ChangesSeen = -1; // of App.NetworkChanges

    /// <summary>What came in. The first <see cref="Held"/> bytes are the beginning of a packet.</summary>
    public readonly byte[] Stream = new byte[BufferSize];
    public int Held;

    /// <summary>What goes out with the present write: so many bytes of it, or 0 while there is none.</summary>
    public readonly byte[] Batch = new byte[PacketManager.LargestBatch];
    public int SendMsgLength;

    /// <summary>Small packets leave at once, and neither reading nor closing ever blocks.</summary>
    public void SetOptions()
    {
        Socket.Blocking = false;
        Socket.NoDelay = true;
        Socket.LingerState = new LingerOption(false, 0);
    }

    /// <summary>What was sent still arrives. Ends an attempt that is under way, too.</summary>
    public void Release()
    {
        try
        {
            if (Socket.Connected)
                Socket.Shutdown(SocketShutdown.Both);
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            // The other side was faster, or another thread.
            if (Repo.IsLog)
                Repo.Log(ELogType.NetDetail, "mSocket.Shutdown exception =" + e.Message);
        }

        Socket.Dispose();
    }
}
