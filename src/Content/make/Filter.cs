namespace Meridel.Content;

/// <summary>Cuts highs and lows, 12 and 6 dB per octave.</summary>
internal sealed class Filter(int rate)
{
    private float _first, _second, _below;

    /// <param name="low">Highs above are cut, 0 = none.</param>
    /// <param name="high">Lows below are cut, 0 = none.</param>
    public float Next(float sample, float low, float high)
    {
        if (low > 0)
        {
            var share = 1 - MathF.Exp(-MathF.Tau * low / rate);
            _first += (sample - _first) * share;
            _second += (_first - _second) * share;
            sample = _second;
        }

        if (high <= 0)
            return sample;

        _below += (sample - _below) * (1 - MathF.Exp(-MathF.Tau * high / rate));
        return sample - _below;
    }
}
