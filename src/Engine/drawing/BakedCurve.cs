namespace Engine;

/// <summary>A curve over a particle's life as a short table, since thousands ask in every frame. Without a curve it is 1, and never below 0.</summary>
internal sealed class BakedCurve
{
    private const int Steps = 32;

    private readonly float[] _values = new float[Steps + 2]; // one more, so that the end needs no test
    private Curve? _curve;
    private bool _isBaked;

    public float Highest { get; private set; } = 1;

    public void Bake(Curve? curve)
    {
        if (_isBaked && curve == _curve)
            return;

        (_curve, _isBaked, Highest) = (curve, true, 0);
        for (var i = 0; i < _values.Length; i++)
        {
            _values[i] = MathF.Max(curve?.At(MathF.Min((float)i / Steps, 1)) ?? 1, 0);
            Highest = MathF.Max(Highest, _values[i]);
        }
    }

    /// <param name="life">From 0 to 1.</param>
    public float At(float life)
    {
        var place = life * Steps;
        var step = (int)place;
        return _values[step] + (_values[step + 1] - _values[step]) * (place - step);
    }
}
