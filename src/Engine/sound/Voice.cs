using System.Diagnostics;
using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>How a voice sounds from the next block on.</summary>
/// <param name="Left">Gain of the left side, 0 to 1.</param>
/// <param name="Right">Gain of the right side, 0 to 1.</param>
/// <param name="Pitch">Speed, 1 = as recorded.</param>
/// <param name="Loop">Starts again at the end.</param>
/// <param name="Stop">Fades out within the block and ends.</param>
internal readonly record struct Levels(float Left, float Right, float Pitch, bool Loop, bool Stop = false);

/// <summary>
/// One run of a sound. The main thread prepares it; from its first command until <see cref="HasEnded"/> the mixer owns
/// all but <see cref="Source"/> and <see cref="Sent"/>.
/// </summary>
internal sealed class Voice
{
    /// <summary>Places in a sound have 32 bits behind the point: adding them up is exact, and twice as fast as with floats.</summary>
    private const double One = 1L << 32;

    /// <summary>The inner loop loads eight samples at once, from the one before its place on.</summary>
    private const int Reach = 7;

    private short[] _samples = [];
    private int _channels, _rate;
    private long _position, _end;
    private double _step; // recorded samples for each one played, at pitch 1
    private float _left, _right;
    private Levels _levels;
    private bool _isPlaying, _hasEnded;

    /// <summary>Null: the voice is to end.</summary>
    public SoundSource? Source { get; set; }

    /// <summary>What the mixer was told last.</summary>
    public Levels? Sent { get; set; }

    public bool HasEnded => Volatile.Read(ref _hasEnded);

    /// <summary>Seconds from the start of the sound.</summary>
    public float Time => (float)(Volatile.Read(ref _position) / One / _rate);

    public void Prepare(SoundSource? source, Sound sound, float time, int rate)
    {
        Debug.Assert(!_isPlaying || HasEnded, "The mixer still owns this voice");
        Source = source;
        Sent = null;
        _samples = sound.Samples;
        _channels = sound.Channels;
        _rate = sound.Rate;
        _end = (long)sound.FrameCount << 32;
        _position = (long)Math.Round(time * (double)sound.Rate) << 32;
        _step = (double)sound.Rate / rate;
        _isPlaying = _hasEnded = false;
    }

    /// <summary>True when this is the first command: the voice begins.</summary>
    public bool Apply(in Levels levels)
    {
        _levels = levels;
        if (_isPlaying)
            return false;

        // The attack of a hit stays sharp; from its middle a sound fades in.
        _isPlaying = true;
        (_left, _right) = _position == 0 ? (levels.Left, levels.Right) : (0, 0);
        return true;
    }

    /// <summary>Adds a block to the sums. False after the last one.</summary>
    public bool Mix(Span<float> left, Span<float> right, Span<float> scratchLeft, Span<float> scratchRight)
    {
        // At pitch 0 the place all but stands still.
        var step = Math.Max((long)(_step * _levels.Pitch * One), 1);
        var (toLeft, toRight) = _levels.Stop ? (0, 0) : (_levels.Left, _levels.Right);
        if (_left == 0 && _right == 0 && toLeft == 0 && toRight == 0)
        {
            MoveTo(_position + left.Length * step);
        }
        else
        {
            Read(scratchLeft, scratchRight, step);
            Add(scratchLeft, left, _left, toLeft);
            Add(_channels == 1 ? scratchLeft : scratchRight, right, _right, toRight);
            (_left, _right) = (toLeft, toRight);
        }

        return _position < _end && !_levels.Stop;
    }

    /// <summary>The mixer's last word: from here on the main thread owns the voice again.</summary>
    public void End()
    {
        _samples = [];
        Volatile.Write(ref _hasEnded, true);
    }

    /// <summary>Behind the end a loop goes on from its start.</summary>
    private void MoveTo(long position) => Volatile.Write(ref _position, Wrap(position));

    private long Wrap(long position) => position >= _end && _levels.Loop && _end > 0 ? position % _end : position;

    private void Read(Span<float> left, Span<float> right, long step)
    {
        var position = _position;
        for (var i = 0; i < left.Length;)
        {
            position = Wrap(position);
            if (position >= _end)
            {
                left[i..].Clear();
                right[i..].Clear();
                break;
            }

            // Away from the edges all neighbours exist, so the inner loop asks nothing.
            var inside = _end - ((long)Reach << 32) - position;
            if (position >= 1L << 32 && inside >= step)
            {
                var count = (int)Math.Min(inside / step, left.Length - i);
                ReadInside(left.Slice(i, count), right.Slice(i, count), position, step);
                position += count * step;
                i += count;
            }
            else
            {
                left[i] = ReadAtEdge(position, 0);
                right[i] = ReadAtEdge(position, _channels - 1);
                position += step;
                i++;
            }
        }

        MoveTo(position);
    }

    private void ReadInside(Span<float> left, Span<float> right, long position, long step)
    {
        ReadOnlySpan<short> samples = _samples;
        for (var i = 0; i < left.Length; i++, position += step)
        {
            var weights = Weights(position);
            var near = Vector128.Create(samples[(((int)(position >> 32) - 1) * _channels)..]);
            var first = Vector128.ConvertToSingle(Vector128.WidenLower(near));
            if (_channels == 1)
            {
                left[i] = Vector128.Dot(first, weights);
                continue;
            }

            // Left and right lie in turn: two pairs in each half.
            var last = Vector128.ConvertToSingle(Vector128.WidenUpper(near));
            var sums = first * Vector128.Shuffle(weights, Vector128.Create(0, 0, 1, 1))
                + last * Vector128.Shuffle(weights, Vector128.Create(2, 2, 3, 3));
            left[i] = sums[0] + sums[2];
            right[i] = sums[1] + sums[3];
        }
    }

    private float ReadAtEdge(long position, int channel)
    {
        var index = (int)(position >> 32);
        var near = Vector128.Create(
            Sample(index - 1, channel), Sample(index, channel), Sample(index + 1, channel), Sample(index + 2, channel));
        return Vector128.Dot(near, Weights(position));
    }

    /// <summary>Outside of the recording there is silence, or in a loop its other end.</summary>
    private float Sample(int index, int channel)
    {
        var count = (int)(_end >> 32);
        if (_levels.Loop)
            index = (index + count) % count;

        return index >= 0 && index < count ? _samples[index * _channels + channel] : 0;
    }

    /// <summary>
    /// The shares of four neighbours in a smooth curve, for a place between the middle two. A straight line would make
    /// low rates sound dull and harsh at once.
    /// </summary>
    private static Vector128<float> Weights(long position)
    {
        var t = (uint)position * (float)(1 / One);
        return Vector128.Create(0, 1f, 0, 0)
            + t * (Vector128.Create(-0.5f, 0, 0.5f, 0)
            + t * (Vector128.Create(1, -2.5f, 2, -0.5f)
            + t * Vector128.Create(-0.5f, 1.5f, -1.5f, 0.5f)));
    }

    /// <summary>Adds a block whose gain goes evenly from one value to another; its last sample has the new one.</summary>
    private static void Add(ReadOnlySpan<float> samples, Span<float> sum, float from, float to)
    {
        const float Full = 1 / 32768f;
        var slope = (to - from) / sum.Length * Full;
        from *= Full;

        var lanes = Vector<float>.Count;
        var gain = new Vector<float>(from) + slope * (Vector<float>.Indices + Vector<float>.One);
        var i = 0;
        for (; i <= sum.Length - lanes; i += lanes)
        {
            var mixed = new Vector<float>(sum[i..]) + new Vector<float>(samples[i..]) * gain;
            mixed.CopyTo(sum[i..]);
            gain += new Vector<float>(slope * lanes);
        }

        for (; i < sum.Length; i++)
            sum[i] += samples[i] * (from + slope * (i + 1));
    }
}
