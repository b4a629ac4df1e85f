namespace Engine;

/// <summary>
/// Turns a loud sum down as a whole, before it would pass full. A gain that followed each wave would make new tones, so
/// it stands still, and is chosen anew only when the sum grows too loud for it or far softer. What is heard is one block
/// old: the gain is down already when a loud one begins.
/// </summary>
/// <param name="length">Samples in a block, both sides together.</param>
internal sealed class Limiter(int length)
{
    private const int Second = 100; // blocks

    private const float Full = 0.99f;

    /// <summary>What the peak of a loud sum becomes. Sums that stay below this pass as they are.</summary>
    private const float Loud = 0.75f;

    /// <summary>A sum whose peak stays below this for a second may have more.</summary>
    private const float Soft = 0.45f;

    /// <summary>After so many blocks without a loud one all passes as it is.</summary>
    private const int Calm = 3 * Second;

    /// <summary>In a block at most: twice as loud takes 1.4 seconds.</summary>
    private const float Rise = 1.005f;

    private readonly float[] _held = new float[length];
    private readonly float[] _peaks = new float[Second]; // of the last blocks
    private int _next;
    private int _calm;     // blocks since the last loud second
    private int _choosing; // blocks left
    private float _chosen = float.MaxValue; // nothing has been heard yet
    private float _gain = 1;

    /// <summary>Takes a block of left and right samples in turn, and leaves the one before in its place.</summary>
    public void Pass(float[] block)
    {
        _peaks[_next] = PeakOf(block);
        _next = (_next + 1) % _peaks.Length;
        var peak = MathF.Max(PeakOf(_peaks), 0.01f);
        _calm = peak > Loud ? 0 : _calm + 1;
        if (peak * _chosen is > Full or < Soft || _calm == Calm)
            _choosing = Second;

        if (_choosing > 0)
        {
            _choosing--;
            _chosen = Loud / peak;
        }

        // The held block bears the gain at both ends of the line, and so all between.
        var to = MathF.Min(MathF.Min(_chosen, 1), _gain * Rise);
        var slope = (to - _gain) / (length / 2);
        for (var i = 0; i < length; i++)
            (block[i], _held[i]) = (_held[i] * (_gain + slope * (i / 2 + 1)), block[i]);

        _gain = to;
    }

    private static float PeakOf(float[] samples)
    {
        var peak = 0f;
        foreach (var sample in samples)
            peak = MathF.Max(peak, MathF.Abs(sample));

        return peak;
    }
}
