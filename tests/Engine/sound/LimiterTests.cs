/*
 * Sends sums of sine tones through a Limiter in blocks of 10 ms and compares what comes out with
 * what went in. Pass keeps the limiter's state from block to block, and its output is one block
 * late, so the tests shift the input by one block before they compare. They demand one steady gain
 * for loud sound, an unchanged signal for quiet sound, and a gain that waits after a blast before
 * it rises again.
 */
namespace Engine.Tests;

public sealed class LimiterTests
{
    private const int Block = 480; // samples of one side, 10 ms

    /// <summary>
    /// The size counts both sides: 480 left and 480 right samples, interleaved, make 960.
    /// </summary>
    private readonly Limiter _limiter = new(2 * Block);

    [Theory]
    [InlineData(1.02f, new[] { 440f, 445f })]
    [InlineData(10f, new[] { 440f, 441f })]
    [InlineData(3f, new[] { 40f })]
    [InlineData(1.3f, new[] { 50f, 61.3f, 75f, 97f, 110f, 131f })]
    [InlineData(5f, new[] { 55f, 110f, 220f, 330f, 440f, 550f, 660f, 770f, 880f, 990f, 1234f, 1567f, 2345f, 3456f, 4567f })]
    public void Loud_tones_stay_the_same_tones(float level, float[] pitches)
    {
        var tones = Tones(pitches, seconds: 6);
        // Brings the highest peak to exactly the level, where 1 is full: level 10 is ten times too
        // loud.
        var scale = level / tones.Max(MathF.Abs);

        var heard = Pass(tones, scale);

        // After the first moment one gain holds for all that follows: no other tone can come of that.
        const int Moment = 5 * Block;
        // heard[i] belongs to tones[i - Block], so the input slice starts and ends one block
        // earlier. Tones such as 440 and 441 Hz swell together once a second, and the gain must
        // not follow that.
        var gain = Strength(heard[Moment..]) / Strength(tones[(Moment - Block)..^Block]);
        var other = heard.Skip(Moment).Zip(tones.Skip(Moment - Block), (sample, tone) => sample - tone * gain);
        Assert.InRange(heard.Max(MathF.Abs), 0.4f, 1);
        // What is left after taking away the scaled input is distortion. It may have at most 0.2
        // percent of the strength of the sound.
        Assert.InRange(Strength([.. other]), 0, 0.002f * Strength(heard));
    }

    [Fact]
    public void What_is_not_loud_passes_as_it_is()
    {
        var tones = Tones([440, 445], seconds: 2);

        // Two tones add up to 2 at most, so the peak is at most 0.7. The comparison is exact: even
        // a tiny change of gain fails.
        Assert.Equal(tones[..^Block].Select(tone => tone * 0.35f), Pass(tones, 0.35f)[Block..]);
    }

    [Theory]
    [InlineData(0.4f, 10)]
    [InlineData(0.7f, 1.5f)]
    public void After_a_blast_the_music_waits_and_then_swells(float volume, float blast)
    {
        var music = Tones([300], seconds: 8);
        // Blocks 100 to 129 are the blast, from 1.0 s to 1.3 s. It peaks at 0.4 * 10 = 4 in one
        // case and 0.7 * 1.5 = 1.05 in the other.
        var heard = Pass([.. music.Select((tone, i) => i / Block is >= 100 and < 130 ? tone * blast : tone)], volume);

        var peaks = heard.Chunk(Block).Select(block => block.Max()).ToArray(); // 300 Hz has its peaks in each block
        Assert.InRange(peaks.Max(), 0.45f, 1);
        // The gain is still held 0.8 s later, and by the last block the music is back at its own
        // volume.
        Assert.Equal(peaks[140], peaks[220], 3);
        Assert.Equal(volume, peaks[^1], 3);
        for (var i = 141; i < peaks.Length; i++)
            Assert.InRange(peaks[i] / peaks[i - 1], 0.999f, 1.01f);
    }

    private static float[] Tones(float[] pitches, int seconds) =>
        [.. Enumerable.Range(0, seconds * 100 * Block).Select(i => pitches.Sum(pitch => MathF.Sin((float)(i * (double)pitch / 48000 % 1) * MathF.Tau)))];

    private static float Strength(float[] samples) => MathF.Sqrt((float)samples.Average(sample => (double)sample * sample));

    /// <summary>The left side of what comes out. The right one is silent.</summary>
    private float[] Pass(float[] samples, float scale)
    {
        var heard = new float[samples.Length];
        var block = new float[2 * Block];
        // The length must be a multiple of Block, or the inner loop reads past the end. Tones
        // gives whole seconds, which fit.
        for (var at = 0; at < samples.Length; at += Block)
        {
            for (var i = 0; i < Block; i++)
                (block[2 * i], block[2 * i + 1]) = (samples[at + i] * scale, 0);

            // The limiter changes the block in place, so the same array is read back.
            _limiter.Pass(block);
            for (var i = 0; i < Block; i++)
                heard[at + i] = block[2 * i];
        }

        return heard;
    }
}
