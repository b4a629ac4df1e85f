/*
 * Times how the mixer fills one block against a bare loop that adds up as many voices by hand.
 * Play starts voices that loop, with pitches from 0.9 to 1.53, so they do not run out however
 * often Fill is called. BareLoop keeps no places and starts each voice at the first sample every
 * time.
 */
namespace Benchmarks;

/// <summary>A block of 10 ms with 64 voices. Goal: 0.2 ms and 0 bytes.</summary>
[MemoryDiagnoser]
public class MixerBenchmark
{
    private const int Rate = 48_000, Voices = 64;

    private readonly Mixer _mixer = new(Rate);
    /// <summary>
    /// Left and right in turn: 48,000 / 100 * 2 = 960 values for 480 moments.
    /// </summary>
    private readonly float[] _block = new float[Rate / 100 * 2];
    private readonly short[] _samples = new short[Rate];

    [GlobalSetup]
    public void Play()
    {
        for (var i = 0; i < _samples.Length; i++)
            _samples[i] = (short)(500 * MathF.Sin(i * 0.05f));

        var sound = new Sound("Horn", _samples, channels: 1, rate: 22_050);
        for (var i = 0; i < Voices; i++)
        {
            var voice = new Voice();
            voice.Prepare(null, sound, time: 0, Rate);
            _mixer.Send(voice, new Levels(Left: 0.5f, Right: 0.4f, Pitch: 0.9f + i * 0.01f, Loop: true));
        }
    }

    /// <summary>Straight lines between samples, one at a time.</summary>
    [Benchmark(Baseline = true)]
    public void BareLoop()
    {
        Array.Clear(_block);
        for (var voice = 0; voice < Voices; voice++)
        {
            // The fastest voice steps 0.459 * 1.53 = 0.70 samples, so it ends near sample 337 and
            // index + 1 stays inside the array.
            var (place, step) = (0f, 22_050f / Rate * (0.9f + voice * 0.01f));
            for (var i = 0; i < _block.Length; i += 2, place += step)
            {
                var index = (int)place;
                var sample = (_samples[index] + (_samples[index + 1] - _samples[index]) * (place - index)) / 32768f;
                _block[i] += sample * 0.5f;
                _block[i + 1] += sample * 0.4f;
            }
        }
    }

    [Benchmark]
    public void Fill() => _mixer.Fill(_block);
}
