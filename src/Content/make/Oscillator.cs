namespace Meridel.Content;

/// <summary>The raw wave of a layer.</summary>
internal sealed class Oscillator(Layer layer, float pitch, int rate)
{
    private readonly float[] _string = layer.Wave == "string" ? Pluck(pitch, rate) : [];
    private uint _noise = 22222;
    private float _phase, _before, _passed;
    private int _place;

    public float Next(float time, float slide)
    {
        if (layer.Wave == "noise")
            return Noise(ref _noise);

        if (_string.Length > 0)
            return NextOfString();

        var now = layer.Pitch is [var from, var to] ? pitch * MathF.Pow(to / from, slide) : pitch;
        if (layer.Vibrato is [var depth, var speed])
            now *= 1 + depth * MathF.Sin(time * speed * MathF.Tau);

        _phase = (_phase + now / rate) % 1;
        return layer.Wave switch
        {
            "sine" => MathF.Sin(_phase * MathF.Tau),
            "triangle" => 1 - 4 * MathF.Abs(_phase - 0.5f),
            "square" => _phase < 0.5f ? 0.7f : -0.7f,
            "saw" => 1 - 2 * _phase,
            _ => throw new RecipeException($"there is no wave \"{layer.Wave}\""),
        };
    }

    // The same noise each time.
    private static float Noise(ref uint state)
    {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return state / (float)uint.MaxValue * 2 - 1;
    }

    // A string holds one period of noise, which smooths itself on every way round. Its mean would never fade: it is no
    // tone, and each note would thump and leave less room for the others.
    private static float[] Pluck(float pitch, int rate)
    {
        var period = new float[(int)(rate / pitch + 0.4f)];
        var state = 4711u;
        var smooth = 0f;
        for (var i = 0; i < period.Length; i++)
            period[i] = smooth += (Noise(ref state) - smooth) * 0.6f;

        var mean = period.Average();
        for (var i = 0; i < period.Length; i++)
            period[i] -= mean;

        return period;
    }

    // The mean of two neighbours dulls the tone as it rings. It also shortens the way round by half a sample; what is
    // then missing to the true pitch, a part of a sample, is the delay of the all-pass.
    private float NextOfString()
    {
        var next = (_place + 1) % _string.Length;
        var sample = _string[_place];
        var dulled = (sample + _string[next]) / 2;
        var missing = rate / pitch - _string.Length + 0.5f;
        var share = (1 - missing) / (1 + missing);
        _passed = share * dulled + _before - share * _passed;
        _before = dulled;
        _string[_place] = _passed * 0.998f;
        _place = next;
        return sample;
    }
}
