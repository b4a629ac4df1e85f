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
/// all but the main thread's own part.
/// </summary>
internal sealed class Voice
{
    private short[] _samples = [];
    private int _channels, _frames;
    private double _step; // recorded samples for each one played, at pitch 1
    private double _position;
    private float _left, _right;
    private Levels _levels;
    private bool _isPlaying, _hasEnded;

    // Of the main thread.
    public SoundSource? Source;
    public Levels? Sent;

    public bool HasEnded => Volatile.Read(ref _hasEnded);

    /// <summary>In recorded samples.</summary>
    public double Position => Volatile.Read(ref _position);

    public void Prepare(SoundSource source, Sound sound, double position, int rate)
    {
        Source = source;
        _samples = sound.Samples;
        _channels = sound.Channels;
        _frames = sound.FrameCount;
        _step = (double)sound.Rate / rate;
        _position = position;
        _isPlaying = _hasEnded = false;
        Sent = null;
    }

    /// <summary>True when this is the first command: the voice begins.</summary>
    public bool Apply(in Levels levels)
    {
        _levels = levels;
        if (_isPlaying)
            return false;

        _isPlaying = true;
        if (_position == 0)
            (_left, _right) = (levels.Left, levels.Right); // the attack of a hit stays sharp
        else
            _left = _right = 0;

        return true;
    }

    /// <summary>Adds a block to the sums. False after the last one.</summary>
    public bool Mix(Span<float> left, Span<float> right, Span<float> scratchLeft, Span<float> scratchRight)
    {
        var (toLeft, toRight) = _levels.Stop ? (0, 0) : (_levels.Left, _levels.Right);
        bool goesOn;
        if (_left == 0 && _right == 0 && toLeft == 0 && toRight == 0)
        {
            goesOn = Skip(left.Length);
        }
        else
        {
            goesOn = Read(scratchLeft, scratchRight);
            Add(scratchLeft, left, _left, toLeft);
            Add(_channels == 1 ? scratchLeft : scratchRight, right, _right, toRight);
            (_left, _right) = (toLeft, toRight);
        }

        return goesOn && !_levels.Stop;
    }

    /// <summary>The mixer's last word: from here on the main thread owns the voice again.</summary>
    public void End()
    {
        _samples = [];
        Volatile.Write(ref _hasEnded, true);
    }

    private bool Skip(int count)
    {
        var position = _position + count * _step * _levels.Pitch;
        return Arrive(position);
    }

    /// <summary>Takes a new position. Behind the end a loop goes on from its start; else the voice is over.</summary>
    private bool Arrive(double position)
    {
        if (position >= _frames && _levels.Loop && _frames > 0)
            position %= _frames;

        Volatile.Write(ref _position, position);
        return position < _frames;
    }

    private bool Read(Span<float> left, Span<float> right)
    {
        var step = _step * _levels.Pitch;
        var position = _position;
        for (var i = 0; i < left.Length;)
        {
            if (position >= _frames)
            {
                if (!_levels.Loop || _frames == 0)
                {
                    left[i..].Clear();
                    right[i..].Clear();
                    break;
                }

                position %= _frames;
            }

            // Between the edges all four neighbours of a place exist, so the inner loop asks nothing.
            var inner = position < 1 ? 0 : Math.Min((_frames - 3 - position) / step, left.Length - i);
            if (inner >= 1)
            {
                var count = (int)inner;
                Interpolate(left.Slice(i, count), position, step, 0);
                if (_channels == 2)
                    Interpolate(right.Slice(i, count), position, step, 1);

                position += count * step;
                i += count;
            }
            else
            {
                left[i] = AtEdge(position, 0);
                right[i] = AtEdge(position, _channels - 1);
                position += step;
                i++;
            }
        }

        return Arrive(position);
    }

    private void Interpolate(Span<float> into, double position, double step, int channel)
    {
        ReadOnlySpan<short> samples = _samples;
        var channels = _channels;
        for (var i = 0; i < into.Length; i++)
        {
            var place = position + i * step;
            var index = (int)place;
            var four = samples.Slice((index - 1) * channels + channel, 3 * channels + 1);
            into[i] = Between(four[0], four[channels], four[2 * channels], four[3 * channels], (float)(place - index));
        }
    }

    private float AtEdge(double position, int channel)
    {
        var index = (int)position;
        return Between(
            Sample(index - 1, channel), Sample(index, channel), Sample(index + 1, channel), Sample(index + 2, channel),
            (float)(position - index));
    }

    /// <summary>Outside of the recording there is silence, or in a loop its other end.</summary>
    private float Sample(int index, int channel)
    {
        if (_levels.Loop)
            index = (index + _frames) % _frames;

        return index >= 0 && index < _frames ? _samples[index * _channels + channel] : 0;
    }

    /// <summary>A smooth curve through four samples, between the inner two. A straight line would sound dull and harsh at once.</summary>
    private static float Between(float a, float b, float c, float d, float t) =>
        b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));

    private static void Add(ReadOnlySpan<float> samples, Span<float> sum, float from, float to)
    {
        const float Full = 1 / 32768f;
        from *= Full;
        to *= Full;
        var slope = (to - from) / sum.Length;

        // The last sample of the block has the new gain.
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
