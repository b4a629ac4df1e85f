namespace Meridel.Server;

/// <summary>
/// The three blocks of a replay that grow with the battle. Each is a run of records: a frame, a count of one byte, and as
/// many items. What does not fit into a block any more is left out.
/// </summary>
internal sealed class Recording
{
    /// <summary>Bytes of a block that go into one message.</summary>
    public const int MostInMessage = 32_000;

    private const int LargestBlock = 100_000; // bytes
    private const int LeastGap = 30; // frames between two records of units; games report every 60

    private readonly List<(int Number, int Start)> _keyFrames = [];
    private int _unitsFrame = -LeastGap, _handsFrame = -1; // of the last records
    private int _unitsStart;
    private int _handsCountAt;

    public ByteBuffer KeyFrames { get; } = new();

    /// <summary>Items are a player and the facts of one of his units.</summary>
    public ByteBuffer Units { get; } = new();

    /// <summary>Items are messages about cards and energy: an id, a length of one byte, the body.</summary>
    public ByteBuffer Hands { get; } = new();

    public void AddKeyFrame(int number, ByteBuffer body)
    {
        _keyFrames.Add((number, KeyFrames.Length));
        KeyFrames.WriteByteBuffer(body);
    }

    /// <summary>End to end, in as few messages as will do, but at least one.</summary>
    public List<ByteBuffer> KeyFramesAfter(int number)
    {
        List<ByteBuffer> messages = [new()];
        for (var i = 0; i < _keyFrames.Count; i++)
        {
            if (_keyFrames[i].Number <= number)
                continue;

            if (messages[^1].Length > MostInMessage)
                messages.Add(new ByteBuffer());

            var start = _keyFrames[i].Start;
            var end = i + 1 < _keyFrames.Count ? _keyFrames[i + 1].Start : KeyFrames.Length;
            messages[^1].WriteBytes(KeyFrames, start, end - start);
        }

        return messages;
    }

    /// <summary>One that comes soon after another takes its place, for the last one shows how the battle ends.</summary>
    public void AddUnits(int frame, IEnumerable<Piece> pieces, int reporter)
    {
        if (frame - _unitsFrame < LeastGap)
            Units.Data.RemoveRange(_unitsStart, Units.Length - _unitsStart);
        else
            _unitsFrame = frame;

        _unitsStart = Units.Length;
        var record = new ByteBuffer();
        record.WriteUShort((ushort)frame);
        record.WriteList([.. pieces.Where(piece => piece.IsReportedBy(reporter)).Take(byte.MaxValue)], piece =>
        {
            record.WriteByte(piece.Player);
            piece.AsSeenBy(reporter).Write(record);
        });
        if (Units.Length + record.Length <= LargestBlock)
            Units.WriteByteBuffer(record);
    }

    public void AddHandMessage(int frame, ushort id, ByteBuffer body)
    {
        const int Heads = 6; // bytes, of the record and of the item

        if (Hands.Length + Heads + body.Length > LargestBlock)
            return;

        if (frame != _handsFrame || Hands.Span[_handsCountAt] == byte.MaxValue)
        {
            _handsFrame = frame;
            Hands.WriteUShort((ushort)frame);
            _handsCountAt = Hands.Length;
            Hands.WriteByte(0);
        }

        Hands.Span[_handsCountAt]++;
        Hands.WriteUShort(id);
        Hands.WriteByte((byte)body.Length);
        Hands.WriteByteBuffer(body);
    }
}
