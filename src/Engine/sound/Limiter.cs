namespace Engine;

/// <summary>
/// Turns a loud sum down as a whole, before it would pass full. A gain that followed each wave would make new tones, so
/// it falls at once, with room for higher peaks, and then stands still for as long as it is needed. What is heard is one
/// block old: the gain is down already when a loud one begins.
/// </summary>
/// <param name="length">Samples in a block, both sides together.</param>
internal sealed class Limiter(int length)
{
    private const float Full = 0.99f;

    /// <summary>What the peak becomes of a sum that would pass full.</summary>
    private const float Loud = 0.75f;

    /// <summary>The same for one that would leap far beyond: its highest peaks are still to come.</summary>
    private const float LoudAfterLeap = 0.5f, Leap = 1.5f;

    /// <summary>A sum whose peak stays below this is turned down more than it needs.</summary>
    private const float Soft = 0.3f;

    /// <summary>Blocks before the gain rises again: near tones are loud and soft in turn.</summary>
    private const int Wait = 150;

    /// <summary>In a block: twice as loud takes 1.4 seconds.</summary>
    private const float Rise = 1.005f;

    private readonly float[] _held = new float[length];
    private float _gain = 1;
    private int _unneeded; // blocks for which the gain could have been higher

    /// <summary>Takes a block of left and right samples in turn, and leaves the one before in its place.</summary>
    public void Pass(float[] block)
    {
        var highest = 0f;
        foreach (var sample in block)
            highest = MathF.Max(highest, MathF.Abs(sample));

        // Once the gain rises, it does so until the sum is loud again.
        var peak = highest * _gain;
        var isRising = _unneeded > Wait;
        _unneeded = highest > Loud && peak > (isRising ? Loud : Soft) ? 0 : _unneeded + 1;

        var to = isRising ? MathF.Min(_gain * Rise, 1) : _gain;
        if (peak > Full)
            to = (peak > Leap ? LoudAfterLeap : Loud) / highest;

        // The held block bears the gain at both ends of the line, and so all between.
        var slope = (to - _gain) / (length / 2);
        for (var i = 0; i < length; i++)
            (block[i], _held[i]) = (_held[i] * (_gain + slope * (i / 2 + 1)), block[i]);

        _gain = to;
    }
}
