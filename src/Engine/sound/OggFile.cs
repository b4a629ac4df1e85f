/*
 * Turns a whole Ogg file in memory into a Sound of 16-bit samples, read piece by piece through
 * NVorbis, and reports a failed decode as InvalidDataException.
 */
using NVorbis;

namespace Engine;

internal static class OggFile
{
    public static Sound Decode(string name, byte[] file)
    {
        try
        {
            using var reader = new VorbisReader(new MemoryStream(file));
            var channels = reader.Channels;
            var kept = Math.Min(channels, 2);
            // A whole number of frames, so that each piece starts with the first channel and i %
            // channels below tells the channel.
            var part = new float[channels * 4096];
            var samples = new List<short>();
            for (int count; (count = reader.ReadSamples(part, 0, part.Length)) > 0;)
            {
                for (var i = 0; i < count; i++)
                {
                    // Decoded peaks can pass 1, and without the clamp they would not fit a short.
                    if (i % channels < kept)
                        samples.Add((short)(Math.Clamp(part[i], -1, 1) * short.MaxValue));
                }
            }

            return new Sound(name, samples.ToArray(), kept, reader.SampleRate);
        }
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            // The decoder meets damaged files with whatever exception it runs into.
            throw new InvalidDataException($"Sound {name} could not be decoded: {e.Message}", e);
        }
    }
}
