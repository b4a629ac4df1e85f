/*
 * Gives a value for any time: keys are copied and sorted once, then each lookup blends the two
 * around that time.
 */
namespace Engine;

public record struct CurveKey(float Time, float Value, float SlopeIn = 0, float SlopeOut = 0);

/// <summary>A cubic Hermite curve, constant outside its keys.</summary>
public sealed class Curve
{
    private readonly CurveKey[] _keys;

    public Curve(params CurveKey[] keys)
    {
        _keys = [.. keys];
        _keys.AsSpan().Sort(static (a, b) => a.Time.CompareTo(b.Time));
    }

    public IReadOnlyList<CurveKey> Keys => _keys;

    public float At(float time)
    {
        if (_keys.Length == 0)
            return 0;

        var next = 0;
        // A key at exactly this time counts as passed, so length below is above 0.
        while (next < _keys.Length && _keys[next].Time <= time)
            next++;

        if (next == 0)
            return _keys[0].Value;
        if (next == _keys.Length)
            return _keys[^1].Value;

        ref readonly var a = ref _keys[next - 1];
        ref readonly var b = ref _keys[next];
        var length = b.Time - a.Time;
        var t = (time - a.Time) / length;
        var rest = 1 - t;
        // Slopes are per unit of time, hence times length. Flat keys (0, 0) and (2, 10) give 5 at
        // time 1.
        return rest * rest * ((1 + 2 * t) * a.Value + t * length * a.SlopeOut)
            + t * t * ((1 + 2 * rest) * b.Value - rest * length * b.SlopeIn);
    }
}
