namespace Engine;

internal sealed partial class ClipMixer
{
    /// <summary>A value that clips move.</summary>
    private struct Slot
    {
        public object Owner;      // the node or component
        public ClipMember Member;
        public Vector4 Rest;      // before any clip moved it
        public bool IsTurn, IsMoved;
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
        if (_values.Length < slots.Length)
            _values = new Vector4[slots.Length];

        var slot = -1;
        for (var i = 0; i < slots.Length; i++)
        {
            var track = clip.Tracks[i];
            if (Find(track) is var (owner, member))
                slots[i] = slot = SlotOf(owner, member, track.IsTurn, slot + 1);
            else
                slots[i] = -1;
        }

        return slots;
    }

    /// <summary>Clips that come from one model list their tracks alike: the guess is mostly right.</summary>
    private int SlotOf(object owner, ClipMember member, bool isTurn, int guess)
    {
        for (var i = 0; i < _slotCount; i++)
        {
            var slot = (guess + i) % _slotCount;
            if (_slots[slot].Owner == owner && _slots[slot].Member == member)
                return slot;
        }

        if (_slotCount == _slots.Length)
        {
            Array.Resize(ref _slots, Math.Max(32, _slotCount * 2));
            if (_sums.Length < _slots.Length)
            {
                _sums = new Vector4[_slots.Length];
                _weights = new float[_slots.Length];
            }
        }

        _slots[_slotCount] = new Slot { Owner = owner, Member = member, Rest = member.Read(owner), IsTurn = isTurn };
        return _slotCount++;
    }

    private (object Owner, ClipMember Member)? Find(ClipTrack track)
    {
        var node = track.Path is "" or "." ? root : root.Find(track.Path);
        var dot = track.Member.IndexOf('.');
        var type = dot < 0 ? "Node" : track.Member[..dot];
        object? owner = type == "Node" ? node : node?.Get(type);
        var name = track.Member switch
        {
            ClipTrack.Position => nameof(Node.LocalPosition),
            ClipTrack.Rotation or ClipTrack.Angles => nameof(Node.LocalRotation),
            ClipTrack.Scale => nameof(Node.LocalScale),
            var member => member[(dot + 1)..],
        };
        if (owner is not null && ClipMember.Of(owner.GetType(), name) is { } found)
            return (owner, found);

        return null;
    }

    private void WritePose()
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
            slot.Member.Write(slot.Owner, _values[i]);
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

            total += run.Weight;
            run.Clip.Read(run.Time, _values);
            for (var i = 0; i < run.Slots.Length; i++)
            {
                if (run.Slots[i] >= 0)
                    Sum(run.Slots[i], _values[i], run.Weight);
            }
        }

        if (total <= 0)
            return;

        for (var i = 0; i < _slotCount; i++)
        {
            ref var slot = ref _slots[i];
            var moved = _weights[i] > 0;
            if (!moved && !slot.IsMoved)
                continue;

            // Clips that leave it alone want it at rest.
            slot.IsMoved = moved;
            Sum(i, slot.Rest, total - _weights[i]);
            slot.Member.Write(slot.Owner, _sums[i] / total);
        }

        _isSettled = count == 1;
    }

    private void Sum(int slot, Vector4 value, float weight)
    {
        // A turn and its negative are the same turn; the sum needs the nearer one.
        if (_slots[slot].IsTurn && Vector4.Dot(_sums[slot], value) < 0)
            weight = -weight;

        _sums[slot] += value * weight;
        _weights[slot] += MathF.Abs(weight);
    }
}
