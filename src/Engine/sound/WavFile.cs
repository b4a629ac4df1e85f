/*
 * Turns a .wav file in memory into a Sound of 16-bit samples with one or two channels. Decode
 * looks up the "fmt " chunk, checks what it says, and only then measures and converts the "data"
 * chunk. Whatever it can't use ends in an InvalidDataException that names the sound.
 */
using System.Buffers.Binary;

namespace Engine;

/// <summary>Plain samples of 8, 16, 24 or 32 bits, or floats.</summary>
internal static class WavFile
{
    private const int Plain = 1, Float = 3, Extended = 0xFFFE;

    public static Sound Decode(string name, ReadOnlySpan<byte> file)
    {
        var format = Chunk(name, file, "fmt "u8);
        if (format.Length < 16)
            throw new InvalidDataException($"Sound {name}: the \"fmt \" chunk has {format.Length} bytes instead of 16");

        int kind = BinaryPrimitives.ReadUInt16LittleEndian(format);
        int channels = BinaryPrimitives.ReadUInt16LittleEndian(format[2..]);
        var rate = BinaryPrimitives.ReadInt32LittleEndian(format[4..]);
        var bytes = BinaryPrimitives.ReadUInt16LittleEndian(format[14..]) / 8;
        // The extended format keeps its real kind in the two bytes at 24. Without them the kind
        // stays Extended and is refused below.
        if (kind == Extended && format.Length >= 26)
            kind = BinaryPrimitives.ReadUInt16LittleEndian(format[24..]);

        var known = kind == Plain ? bytes is >= 1 and <= 4 : kind == Float && bytes == 4;
        // This also keeps zero out of the division by bytes * channels further down.
        if (!known || channels == 0 || rate is < 1000 or > 384_000)
        {
            throw new InvalidDataException(
                $"Sound {name}: format {kind} with {bytes} bytes, {channels} channels and rate {rate} is not supported");
        }

        var data = Chunk(name, file, "data"u8);
        var kept = Math.Min(channels, 2);
        // Rounds down, so an incomplete last frame is dropped.
        var frames = data.Length / (bytes * channels);
        var samples = new short[frames * kept];
        for (var i = 0; i < samples.Length; i++)
        {
            // With 6 channels of 2 bytes, i = 5 is the right side of frame 2: (2 * 6 + 1) * 2 =
            // byte 26.
            var at = (i / kept * channels + i % kept) * bytes;
            samples[i] = Sample(data.Slice(at, bytes), kind);
        }

        return new Sound(name, samples, kept, rate);
    }

    /// <summary>
    /// A single byte is centred on 128: 0 becomes -32768, 128 becomes 0 and 255 becomes 32512.
    /// </summary>
    private static short Sample(ReadOnlySpan<byte> bytes, int kind)
    {
        if (kind == Float)
            return (short)(Math.Clamp(BinaryPrimitives.ReadSingleLittleEndian(bytes), -1, 1) * short.MaxValue);

        // Only samples of one byte have no sign; of all others the two highest bytes are enough.
        return bytes.Length == 1
            ? (short)((bytes[0] - 128) << 8)
            : BinaryPrimitives.ReadInt16LittleEndian(bytes[^2..]);
    }

    private static ReadOnlySpan<byte> Chunk(string name, ReadOnlySpan<byte> file, ReadOnlySpan<byte> id)
    {
        // Chunks start behind "RIFF", the size and the form type. The place is a long because an
        // announced length can go beyond an int.
        var at = 12L;
        while (at + 8 <= file.Length)
        {
            var head = file[(int)at..];
            var length = BinaryPrimitives.ReadUInt32LittleEndian(head[4..]);
            if (head.StartsWith(id))
            {
                return length <= head.Length - 8
                    ? head.Slice(8, (int)length)
                    : throw new InvalidDataException($"Sound {name} is cut off: {length} bytes announced, {head.Length - 8} there");
            }

            // Chunks are padded to an even length: one of 5 bytes moves on by 8 + 5 + 1 = 14.
            at += 8 + length + length % 2;
        }

        throw new InvalidDataException($"Sound {name} has no \"{System.Text.Encoding.ASCII.GetString(id)}\" chunk");
    }
}
