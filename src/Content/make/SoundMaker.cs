/*
 * Synthesises recipes as float samples and packs them into the bytes of a WAV file. A sound mixes
 * its layers straight into a buffer; a piece has each part look up an instrument and play its
 * signs, and then gets its echoes. Both ways meet in Add, which mixes a single voice, and in
 * WriteWav, which scales the finished buffer as a whole. Gains in a recipe therefore only set the
 * balance within one sound or piece, not its final level.
 */
namespace Meridel.Content;

/// <summary>Plays recipes into .wav files: 22 kHz, one channel, 16 bits.</summary>
internal sealed class SoundMaker(SoundBook book)
{
    private const int Rate = 22050;

    /// <summary>Leaves room for others: in a fight many sound at once.</summary>
    private const float Peak = 0.4f;

    /// <summary>The most that a sound may have: a long tone is far louder than a knock with the same peak.</summary>
    private const float Strength = 0.048f;

    public IEnumerable<string> Sounds => book.Sounds.Keys;
    public IEnumerable<string> Music => book.Music.Keys;

    public byte[] MakeSound(string name)
    {
        var layers = book.Sounds[name];
        // The buffer reaches to the latest End of the layers: one with At 0.1 and otherwise
        // default times ends at 0.302 s, which gives 6659 samples.
        var samples = new float[(int)(layers.Max(layer => layer.End) * Rate)];
        foreach (var layer in layers)
            Add(layer, layer.Pitch?[0] ?? 0, 1, 0, samples);

        return WriteWav(samples);
    }

    public byte[] MakeMusic(string name)
    {
        var piece = book.Music[name];
        var samples = new float[(int)(piece.Seconds * Rate)];
        foreach (var part in piece.Parts)
            Play(part, piece, samples);

        return WriteWav(AddRoom(samples, piece.Room));
    }

    private void Play(Part part, Piece piece, float[] samples)
    {
        if (!book.Instruments.TryGetValue(part.Instrument, out var layers))
            throw new RecipeException($"there is no instrument \"{part.Instrument}\"");

        // Joining first lets one string hold a single sign or a whole bar. The "|" is dropped
        // here, so it takes up no beat.
        var signs = string.Join(' ', part.Notes).Split([' ', '|'], StringSplitOptions.RemoveEmptyEntries);
        var secondsPerBeat = piece.Seconds / piece.Beats;
        // Signs start until the beats are used up: 8 beats with a Step of 0.5 make 16 turns, so a
        // part of four signs is heard four times.
        for (var i = 0; i * part.Step < piece.Beats; i++)
        {
            var sign = signs[i % signs.Length];
            if (sign == ".")
                continue;

            foreach (var note in sign.Split('+'))
            {
                // A drum keeps the layer's own first pitch, or 0 where it has none; a note sets
                // the pitch and the layer's Ratio multiplies it.
                foreach (var layer in layers)
                    Add(
                        layer,
                        note == "x" ? layer.Pitch?[0] ?? 0 : PitchOf(note) * layer.Ratio,
                        part.Gain,
                        i * part.Step * secondsPerBeat,
                        samples);
            }
        }
    }

    /// <summary>"A4" is 440 Hz.</summary>
    private static float PitchOf(string note)
    {
        // The place in this string is the number of semitones above C, with blanks where the
        // sharps lie: C 0, D 2, E 4, F 5, G 7, A 9, B 11.
        var step = "C D EF G A B".IndexOf(note[0]);
        var isSharp = note.Length == 3 && note[1] == '#';
        if (step < 0 || !char.IsAsciiDigit(note[^1]) || note.Length != (isSharp ? 3 : 2))
            throw new RecipeException($"there is no note \"{note}\"");

        // Semitones count from A and octaves from 4: "C4" gives -9 / 12 = -0.75, about 261.6 Hz,
        // and "F#3" gives -3 / 12 - 1 = -1.25, about 185 Hz.
        return 440 * MathF.Pow(2, (step + (isSharp ? 1 : 0) - 9) / 12f + (note[^1] - '4'));
    }

    /// <summary>Adds one voice. What runs beyond the end goes on at the beginning, so that loops have no seam.</summary>
    private static void Add(Layer layer, float pitch, float gain, float at, float[] samples)
    {
        var wave = new Oscillator(layer, pitch, Rate);
        var filter = new Filter(Rate);
        var start = (int)((at + layer.At) * Rate);
        var length = (int)((layer.Attack + layer.Hold + layer.Decay) * Rate);
        for (var i = 0; i < length; i++)
        {
            var time = (float)i / Rate;
            var slide = MathF.Min(time / layer.Slide, 1);
            // Two values glide by equal ratios, not equal steps: from 4000 to 1000, the cut is at
            // 2000 halfway through the slide.
            var low = layer.Low switch { null => 0, [var one] => one, var both => both[0] * MathF.Pow(both[1] / both[0], slide) };
            var sample = filter.Next(wave.Next(time, slide), low, layer.High);
            samples[(start + i) % samples.Length] += sample * Loudness(layer, time) * layer.Gain * gain;
        }
    }

    /// <summary>
    /// Rises in a straight line, stays at 1 during Hold, then falls exponentially: halfway through
    /// Decay about 0.032 is left. An Attack of 0 skips the division, as no time is below it.
    /// </summary>
    private static float Loudness(Layer layer, float time)
    {
        if (time < layer.Attack)
            return time / layer.Attack;

        var fading = time - layer.Attack - layer.Hold;
        return fading <= 0 ? 1 : MathF.Pow(0.001f, fading / layer.Decay);
    }

    /// <summary>Echoes of a small hall. The loop runs through it twice: the second time its own end still rings.</summary>
    private static float[] AddRoom(float[] dry, float share)
    {
        // Lengths in samples, about 29 to 41 ms. They are primes, so the echoes of the four lines
        // seldom fall together.
        int[] delays = [647, 743, 821, 907];
        var lines = delays.Select(delay => new float[delay]).ToArray();
        var dull = new float[delays.Length];
        var wet = new float[dry.Length];
        for (var i = 0; i < dry.Length * 2; i++)
        {
            var echo = 0f;
            for (var line = 0; line < lines.Length; line++)
            {
                // This slot holds what was written one delay ago. It is a reference, so it must be
                // read before it is overwritten below. Each trip round loses highs through the
                // running average and level through the factor 0.78, so the echo dies away.
                ref var place = ref lines[line][i % delays[line]];
                echo += place;
                dull[line] += (place - dull[line]) * 0.45f;
                place = dry[i % dry.Length] + dull[line] * 0.78f;
            }

            wet[i % dry.Length] = dry[i % dry.Length] + echo * share / lines.Length;
        }

        return wet;
    }

    /// <summary>
    /// How loud ears find a sound: the root mean square of its strongest 0.4 seconds, without the lowest tones and with more
    /// of the high ones. That is within 0.7 dB of the usual K-weighting.
    /// </summary>
    private static float StrengthOf(float[] samples)
    {
        const int Length = Rate * 2 / 5;
        var (first, second, highs) = (new Filter(Rate), new Filter(Rate), new Filter(Rate));
        var squares = new float[samples.Length];
        double sum = 0, most = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            var heard = second.Next(first.Next(samples[i], low: 0, high: 38), low: 0, high: 38);
            heard += 0.6f * highs.Next(heard, low: 0, high: 1500);
            squares[i] = heard * heard;
            // A running sum over a window of 8820 samples: the newest square enters, the one that
            // is too old leaves. A shorter sound is still divided by the full window, so a tone of
            // 0.1 s measures half as strong as the same tone lasting 0.4 s.
            sum += squares[i] - (i < Length ? 0 : squares[i - Length]);
            most = Math.Max(most, sum);
        }

        return (float)Math.Sqrt(most / Length);
    }

    private static byte[] WriteWav(float[] samples)
    {
        // The stricter limit wins: a peak of 1 allows 0.4 and a strength of 0.2 allows 0.24, so
        // the gain is 0.24.
        var gain = MathF.Min(Peak / samples.Max(MathF.Abs), Strength / StrengthOf(samples));
        var bytes = new MemoryStream();
        var writer = new BinaryWriter(bytes);
        writer.Write("RIFF"u8);
        // Counts the bytes after this field: 36 of header and two for each sample.
        writer.Write(36 + samples.Length * 2);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)1);
        writer.Write(Rate);
        writer.Write(Rate * 2);
        writer.Write((short)2);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(samples.Length * 2);
        foreach (var sample in samples)
            writer.Write((short)MathF.Round(sample * gain * short.MaxValue));

        return bytes.ToArray();
    }
}
