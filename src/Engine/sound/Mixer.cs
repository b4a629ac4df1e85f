namespace Engine;

/// <summary>
/// Adds the voices up, a block of 10 ms at a time, on the thread of the sound device. The main thread talks to it
/// through a ring of commands; neither ever waits for the other.
/// </summary>
internal sealed class Mixer(int rate)
{
    private readonly CommandRing _commands = new();
    private readonly List<Voice> _voices = new(256);
    private readonly float[] _left = new float[rate / 100], _right = new float[rate / 100];
    private readonly float[] _scratchLeft = new float[rate / 100], _scratchRight = new float[rate / 100];
    private readonly Limiter _limiter = new(rate / 100 * 2);
    private volatile bool _closed;

    public int Rate => rate;

    /// <summary>False when the mixer is so far behind that the command must be sent again later.</summary>
    public bool Send(Voice voice, in Levels levels) => _commands.TryAdd(voice, levels);

    /// <summary>The world has ended: from now on there is silence.</summary>
    public void Close() => _closed = true;

    /// <summary>Fills a block with left and right samples in turn.</summary>
    public void Fill(float[] block)
    {
        if (_closed)
        {
            Array.Clear(block);
            return;
        }

        while (_commands.TryTake(out var voice, out var levels))
        {
            if (voice.Apply(levels))
                _voices.Add(voice);
        }

        Array.Clear(_left);
        Array.Clear(_right);
        for (var i = _voices.Count - 1; i >= 0; i--)
        {
            var voice = _voices[i];
            if (voice.Mix(_left, _right, _scratchLeft, _scratchRight))
                continue;

            _voices[i] = _voices[^1];
            _voices.RemoveAt(_voices.Count - 1);
            voice.End();
        }

        for (var i = 0; i < _left.Length; i++)
            (block[2 * i], block[2 * i + 1]) = (_left[i], _right[i]);

        _limiter.Pass(block);
    }
}
