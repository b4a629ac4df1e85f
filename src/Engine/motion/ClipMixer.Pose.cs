namespace Engine;

internal sealed partial class ClipMixer
{
    /// <summary>A value that clips move.</summary>
    private struct Slot
    {
        public object Owner; // the node or component
        public Action<object, Vector4> Write;
        public bool IsTurn;
        public bool IsMoved;

        /// <summary>
        /// The pose of a node before any clip moved it. Models' clips leave out what they want there. Null for members:
        /// they keep what the last clip gave them.
        /// </summary>
        public Vector4? Rest;
    }

    // Work space, as one mixer runs at a time.
    private static Vector4[] _values = new Vector4[256];
    private static Vector4[] _sums = new Vector4[256];
    private static float[] _weights = new float[256];

    private Slot[] _slots = [];
    private int _slotCount;
    private bool _isSettled; // only one run moves the slots, and what others moved is back at rest

    private int[] Bind(Clip clip)
    {
        var slots = new int[clip.Tracks.Length];
        Array.Resize(ref _values, Math.Max(_values.Length, slots.Length));

        var slot = -1;
        var (path, node) = ("", root); // the tracks of a node mostly stand together
        for (var i = 0; i < slots.Length; i++)
        {
            var track = clip.Tracks[i];
            if (track.Path != path)
                (path, node) = (track.Path, track.Path == "." ? root : root.Find(track.Path));

            slots[i] = SlotOf(node, track.Member, slot + 1);
            if (slots[i] >= 0)
                slot = slots[i];
            else
                TellMisfit(clip, track);
        }

        return slots;
    }

    /// <summary>The place of this value, or -1. Clips of one model list their tracks alike, so the guess is mostly right.</summary>
    private int SlotOf(Node? node, string member, int guess)
    {
        var (type, name) = member switch
        {
            ClipTrack.Position => (nameof(Node), nameof(Node.LocalPosition)),
            ClipTrack.Rotation or ClipTrack.Angles => (nameof(Node), nameof(Node.LocalRotation)),
            ClipTrack.Scale => (nameof(Node), nameof(Node.LocalScale)),
            _ when member.Split('.') is [var before, var after] => (before, after),
            _ => ("", ""),
        };
        object? owner = type == nameof(Node) ? node : node?.Get(type);
        if (owner is null || ClipMember.Writer(owner.GetType(), name) is not { } write)
            return -1;

        for (var i = 0; i < _slotCount; i++)
        {
            var slot = (guess + i) % _slotCount;
            if (_slots[slot].Owner == owner && _slots[slot].Write == write)
                return slot;
        }

        return AddSlot(new Slot
        {
            Owner = owner,
            Write = write,
            IsTurn = name == nameof(Node.LocalRotation),
            Rest = name switch
            {
                nameof(Node.LocalPosition) => new Vector4(node!.LocalPosition, 0),
                nameof(Node.LocalRotation) => node!.LocalRotation.AsVector4(),
                nameof(Node.LocalScale) => new Vector4(node!.LocalScale, 0),
                _ => null,
            },
        });
    }

    private int AddSlot(Slot slot)
    {
        if (_slotCount == _slots.Length)
        {
            Array.Resize(ref _slots, Math.Max(32, _slotCount * 2));
            Array.Resize(ref _sums, Math.Max(_sums.Length, _slots.Length));
            Array.Resize(ref _weights, _sums.Length);
        }

        _slots[_slotCount] = slot;
        return _slotCount++;
    }

    private void TellMisfit(Clip clip, ClipTrack track)
    {
        if (clip.IsMisfitTold)
            return;

        clip.IsMisfitTold = true;
        EngineLog.Write(
            LogKind.Error, $"Clip {clip.Name} does not move {track.Member} of \"{track.Path}\": {root.Name} has no such thing");
    }

    /// <summary>Shows the runs where they are. No time passes and no event is raised.</summary>
    public void WritePose()
    {
        var count = 0;
        ClipState? last = null;
        foreach (var run in _active)
        {
            if (!run.IsActive)
                continue;

            count++;
            last = run;
        }

        if (count == 1 && _isSettled)
            Show(last!);
        else if (count > 0)
            Blend(count);
    }

    private void Show(ClipState run)
    {
        run.Clip.Read(run.Time, _values);
        for (var i = 0; i < run.Slots.Length; i++)
        {
            if (run.Slots[i] < 0)
                continue;

            ref readonly var slot = ref _slots[run.Slots[i]];
            slot.Write(slot.Owner, _values[i]);
        }
    }

    private void Blend(int count)
    {
        Array.Clear(_sums, 0, _slotCount);
        Array.Clear(_weights, 0, _slotCount);
        var total = 0f;
        foreach (var run in _active)
        {
            if (!run.IsActive)
                continue;

            var weight = count == 1 ? 1 : run.Weight;
            total += weight;
            run.Clip.Read(run.Time, _values);
            for (var i = 0; i < run.Slots.Length; i++)
            {
                if (run.Slots[i] >= 0)
                    Sum(run.Slots[i], _values[i], weight);
            }
        }

        if (total <= 0)
            return;

        for (var i = 0; i < _slotCount; i++)
        {
            ref var slot = ref _slots[i];
            if (_weights[i] == 0 && !slot.IsMoved)
                continue;

            slot.IsMoved = _weights[i] > 0;
            if (slot.Rest is { } rest)
                Sum(i, rest, total - _weights[i]);

            if (_weights[i] > 0)
                slot.Write(slot.Owner, _sums[i] / _weights[i]);
        }

        _isSettled = count == 1;
    }

    private void Sum(int slot, Vector4 value, float weight)
    {
        // A turn and its negative are the same turn; the sum needs the nearer one.
        if (_slots[slot].IsTurn && Vector4.Dot(_sums[slot], value) < 0)
            value = -value;

        _sums[slot] += value * weight;
        _weights[slot] += weight;
    }
}
