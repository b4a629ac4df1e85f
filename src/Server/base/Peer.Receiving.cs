using System.Buffers.Binary;
using System.Net.Sockets;

namespace Meridel.Server;

internal sealed partial class Peer
{
    private const int Share = 16; // packets in a turn
    private const int MostOffences = 100;
    private const int LargestMessage = 16_384; // bytes; a slice of a shared replay is the largest

    private readonly byte[] _input = new byte[Share * PacketManager.LargestPacket];
    private readonly List<ByteBuffer> _messages = [];
    private int _inputStart, _inputEnd;
    private int _offences;

    /// <summary>While it is set, his next messages wait: so answers keep their order, and he cannot pile up work.</summary>
    public bool IsHeld { get; set; }

    public bool WantsInput => IsOpen && !IsHeld && !IsBehind;

    public bool HasWork => WantsInput && HasPacket;

    private Span<byte> Input => _input.AsSpan(_inputStart.._inputEnd);

    private int NextLength => BinaryPrimitives.ReadUInt16LittleEndian(Input);

    // A length that no packet can have needs no waiting for the rest.
    private bool HasPacket =>
        Input.Length >= sizeof(ushort) && (NextLength <= Input.Length || NextLength > PacketManager.LargestPacket);

    public void Serve()
    {
        Flush();
        if (WantsInput && !HasPacket)
            Read();

        for (var i = 0; i < Share && HasWork; i++)
            TakePacket();
    }

    private void Read()
    {
        Input.CopyTo(_input);
        _inputEnd -= _inputStart;
        _inputStart = 0;

        var count = Socket.Receive(_input.AsSpan(_inputEnd), SocketFlags.None, out var error);
        if (count > 0)
            _inputEnd += count;
        else if (error != SocketError.WouldBlock)
            Drop();
    }

    private void TakePacket()
    {
        if (NextLength > PacketManager.LargestPacket)
        {
            Close($"a packet of {NextLength} bytes");
            return;
        }

        var packet = new ByteBuffer(NextLength);
        packet.Write(Input[..NextLength]);
        _inputStart += packet.Length;

        // Who has not said who he is has nothing to say that needs slices.
        _packets.LargestSliced = IsKnown ? LargestMessage : 0;
        if (!_packets.ReceivePacket(packet))
        {
            Close("a broken packet");
            return;
        }

        _messages.Clear();
        _packets.GetReceivePacket(_messages);
        if (_messages is [var message])
            Receive(message);
    }

    private void Receive(ByteBuffer body)
    {
        PacketManager.SkipPacketHeader(body, out var id, out _);
        Note($"got {id}", body.Length);
        try
        {
            _service.Receive(this, id, body);
            if (IsKnown)
                LastHeard = _server.Timers.Now;
        }
        catch (Exception e)
        {
            Note($"dropped {id}: {(e is InvalidDataException ? e.Message : e)}", body.Length);
            if (++_offences == MostOffences)
                Close("too many broken messages");
        }
    }
}
