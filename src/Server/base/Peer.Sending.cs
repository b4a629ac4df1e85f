/*
 * Queues messages for a peer and writes them to its non-blocking socket in batches. Send first
 * asks whether a fault is set for the id; without one, the message goes to Queue, which has the
 * server flush soon. Flush moves packets through _batch to the socket, and what the system does
 * not take stays in _unsent until the Poller finds the socket writable and Serve flushes again.
 */
using System.Globalization;
using System.Net.Sockets;

namespace Meridel.Server;

internal sealed partial class Peer
{
    // Packets that the game does not take.
    private const int ManyWaiting = 32, MostWaiting = 1000;

    private readonly byte[] _batch = new byte[PacketManager.LargestBatch];
    private Memory<byte> _unsent; // of the batch
    private bool _isFlushDue, _isSilent;

    public bool HasOutput => _unsent.Length > 0;

    /// <summary>
    /// From the 33rd waiting packet on, WantsInput is false, so a peer that takes no answers cannot
    /// ask for more.
    /// </summary>
    private bool IsBehind => _packets.Waiting > ManyWaiting;

    public void Send(ushort id, Action<ByteBuffer>? write = null)
    {
        var body = new ByteBuffer();
        write?.Invoke(body);
        Send(id, body);
    }

    /// <summary>The body must not change afterwards. A peer that has gone is sent nothing.</summary>
    public void Send(ushort id, ByteBuffer body)
    {
        var fault = _server.Faults.Take(id.ToString(CultureInfo.InvariantCulture));
        switch (fault?.Kind)
        {
            case "skip":
                break;
            case "silence":
                _isSilent = true;
                break;
            case "drop":
                Close("on demand");
                break;
            case "delay":
                // Messages sent meanwhile overtake this one. Queue checks only when the time comes
                // whether the peer is still open.
                _server.Timers.After(TimeSpan.FromMilliseconds(fault.Value), () => Queue(id, body));
                break;
            case "length" when IsOpen:
                Flush();
                Socket.Send([0, 0], SocketFlags.None, out _);
                break;
            case "end":
                Queue(id, body);
                _server.Post(() => Seat?.Battle.EndInDraw());
                break;
            default:
                Queue(id, body);
                break;
        }
    }

    /// <summary>Hands the system as much as it takes.</summary>
    public void Flush()
    {
        _isFlushDue = false;
        // HasOutput must come first: TakeBatch overwrites _batch, and with it any unsent rest.
        while (IsOpen && (HasOutput || TakeBatch()))
        {
            var count = Socket.Send(_unsent.Span, SocketFlags.None, out var error);
            // If 600 of 1000 bytes go, 400 remain and the batch is not yet complete.
            _unsent = _unsent[Math.Max(count, 0)..];
            if (!HasOutput)
                _packets.SendPacketComplete();

            if (error == SocketError.WouldBlock)
                return;

            if (error != SocketError.Success)
                Drop();
        }
    }

    private bool TakeBatch()
    {
        _unsent = _batch.AsMemory(0, _packets.GetSendPacket(_batch));
        return HasOutput;
    }

    private void Queue(ushort id, ByteBuffer body)
    {
        if (_isSilent || !IsOpen)
            return;

        Note($"sent {id}", body.Length);
        _packets.SendPacket(id, body, 0);
        if (_packets.Waiting > MostWaiting)
            Close("takes nothing");

        // However many messages are queued before the next Flush, they ask for it once.
        if (!_isFlushDue)
            _server.FlushSoon(this);

        _isFlushDue = true;
    }
}
