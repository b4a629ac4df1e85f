namespace Engine;

/// <summary>Decoded samples. Of a file with more than two channels the first two are kept.</summary>
public sealed class Sound : EngineObject
{
    /// <summary>Samples, channels in turn. 16 bits keep a track of three minutes at 30 MB.</summary>
    internal short[] Samples { get; }

    internal int Channels { get; }

    internal int Rate { get; }

    internal Sound(string name, short[] samples, int channels, int rate)
    {
        Name = name;
        Samples = samples;
        Channels = channels;
        Rate = rate;
    }

    /// <summary>Seconds.</summary>
    public float Length => (float)FrameCount / Rate;

    /// <summary>Samples of one channel.</summary>
    internal int FrameCount => Samples.Length / Channels;

    /// <summary>Decodes a .wav or .ogg file, on any thread.</summary>
    /// <exception cref="InvalidDataException">The file is damaged or of another kind.</exception>
    internal static Sound FromFile(string name, byte[] file)
    {
        if (file.AsSpan().StartsWith("RIFF"u8))
            return WavFile.Decode(name, file);
        if (file.AsSpan().StartsWith("OggS"u8))
            return OggFile.Decode(name, file);

        throw new InvalidDataException($"Sound {name} is neither .wav nor .ogg");
    }
}
