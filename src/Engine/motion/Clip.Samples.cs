namespace Engine;

public sealed partial class Clip
{
    private const int MostSamples = 1 << 22; // 64 MB

    // One row for each frame and one more for the end, in it one value for each track.
    private readonly Vector4[] _samples;
    private readonly int _intervals;
    private readonly List<int> _stepped = []; // tracks whose values jump

    private Clip(string name, float length, float frameRate, bool loops, ClipTrack[] tracks)
    {
        Name = name;
        if (frameRate is not (> 0.01f and < 1000))
            throw Fault($"frame rate {frameRate}");

        if (length is not (>= 0 and < 100_000))
            throw Fault($"length {length}");

        Length = Math.Max(length, 1 / frameRate);
        FrameRate = frameRate;
        Loops = loops;
        Tracks = tracks;

        _intervals = Math.Max((int)MathF.Round(Length * frameRate), 1);
        if ((long)_intervals * tracks.Length > MostSamples)
            throw Fault($"{tracks.Length} tracks of {Length} s are too long");

        _samples = new Vector4[(_intervals + 1) * tracks.Length];
        for (var i = 0; i < tracks.Length; i++)
        {
            CheckKeys(tracks[i]);
            Sample(tracks[i], i);
            if (tracks[i].Blend == KeyBlend.Steps)
                _stepped.Add(i);
        }
    }

    internal ClipTrack[] Tracks { get; }

    /// <summary>A track without its node has been reported; the many players of a clip need not repeat it.</summary>
    internal bool IsMisfitTold { get; set; }

    /// <summary>Throws InvalidDataException, naming clip and track, when the numbers make no sense.</summary>
    internal static Clip FromTracks(string name, float length, float frameRate, bool loops, ClipTrack[] tracks) =>
        new(name, length, frameRate, loops, tracks);

    /// <summary>One value for each track.</summary>
    internal void Read(float time, Span<Vector4> into)
    {
        var passes = time / Length;
        var place = (Loops ? passes - MathF.Floor(passes) : Math.Clamp(passes, 0, 1)) * _intervals;
        var row = Math.Min((int)place, _intervals - 1);
        var part = place - row;

        var count = Tracks.Length;
        var before = _samples.AsSpan(row * count, count);
        var after = _samples.AsSpan((row + 1) * count, count);
        into = into[..count];
        for (var i = 0; i < into.Length; i++)
            into[i] = before[i] + (after[i] - before[i]) * part;

        foreach (var i in _stepped)
            into[i] = part < 0.999f ? before[i] : after[i];
    }

    private void Sample(ClipTrack track, int column)
    {
        var key = 0;
        var last = Vector4.Zero;
        for (var row = 0; row <= _intervals; row++)
        {
            var time = Length * row / _intervals;

            // Rounding must not move a key to the next frame.
            while (key + 1 < track.Keys.Length && track.Keys[key + 1].Time <= time + 0.0001f)
                key++;

            var value = Between(track, key, time);

            // A turn and its negative are the same turn; between neighbours the short way must be the straight one.
            if (track.IsTurn && Vector4.Dot(last, value) < 0)
                value = -value;

            last = value;
            _samples[row * Tracks.Length + column] = value;
        }
    }

    private static Vector4 Between(ClipTrack track, int key, float time)
    {
        var from = track.Keys[key];
        var to = track.Keys[Math.Min(key + 1, track.Keys.Length - 1)];
        var part = to.Time > from.Time ? Math.Clamp((time - from.Time) / (to.Time - from.Time), 0, 1) : 0;
        part = track.Blend switch
        {
            KeyBlend.Steps => 0,
            KeyBlend.Smooth => part * part * (3 - 2 * part),
            _ => part,
        };
        if (track.Member == ClipTrack.Rotation)
            return SameMath.Slerp(from.Value.AsQuaternion(), to.Value.AsQuaternion(), part).AsVector4();

        var value = from.Value + (to.Value - from.Value) * part;
        return track.Member == ClipTrack.Angles ? SameMath.Turn(value.AsVector3()).AsVector4() : value;
    }

    private void CheckKeys(ClipTrack track)
    {
        if (track.Keys.Length == 0)
            throw Fault($"track {track.Path}:{track.Member} has no keys");

        var last = float.NegativeInfinity;
        foreach (var (time, value) in track.Keys)
        {
            var size = value.LengthSquared();
            var turnsNowhere = size == 0 && track.Member == ClipTrack.Rotation; // a rotation of length 0 is none
            if (!float.IsFinite(time) || time < last || !float.IsFinite(size) || turnsNowhere)
                throw Fault($"track {track.Path}:{track.Member} has a bad key at {time} s");

            last = time;
        }
    }

    private InvalidDataException Fault(string fault) => new($"Clip {Name}: {fault}");
}
