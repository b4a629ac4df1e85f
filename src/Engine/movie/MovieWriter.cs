/*
 * Builds a whole movie in memory: first "ftyp", then "mdat" with the sound and the pictures behind
 * it, last "moov" with the tables that tell where each lies. Write works out the sizes and places,
 * Media and Table make the parts that both tracks share, and Box wraps finished content, so nested
 * boxes arise from the inside out. MovieFile finds the numbers by their position in a box; whoever
 * moves one here must move it there too.
 */
using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine;

/// <summary>
/// Puts pictures and sound into the boxes of MP4. No decoder of films runs wherever .NET does, so the pictures are files
/// of their own, in any form that <see cref="Texture.Decode(ReadOnlySpan{byte}, int)"/> knows.
/// </summary>
internal static class MovieWriter
{
    /// <summary>Samples of 16 bits, the lower byte first.</summary>
    public const string PlainSound = "sowt";

    private const int Channels = 2, Milliseconds = 1000;
    private const int One = 1 << 16; // where a number has a fraction of 16 bits
    /// <summary>
    /// Volume and language fill the upper half of their numbers; the volume has a fraction of 8
    /// bits there, so that full is 256 &lt;&lt; 16.
    /// </summary>
    private const int FullVolume = 1 << 24, PixelsPerInch = 72 * One, NoLanguage = 0x55C4 << 16;

    /// <summary>
    /// A matrix that changes nothing. Its last entry has a fraction of 30 bits, unlike the others,
    /// hence 1 &lt;&lt; 30 for one.
    /// </summary>
    private static readonly byte[] Upright = Numbers(One, 0, 0, 0, One, 0, 0, 0, 1 << 30);
    /// <summary>
    /// The flag 1 in "url " says that the data is in the same file, so no address follows.
    /// </summary>
    private static readonly byte[] InThisFile = Box("dinf", Box("dref", Numbers(0, 1), Box("url ", Numbers(1))));

    /// <param name="form">Names the form of the pictures in four letters.</param>
    /// <param name="pictureLength">Milliseconds that each one stays.</param>
    /// <param name="samples">Left and right in turn.</param>
    public static byte[] Write(byte[][] pictures, string form, int width, int height, int pictureLength, short[] samples, int rate)
    {
        var kind = Box("ftyp", Text("isom"), Numbers(0), Text("isom"));
        var sound = MemoryMarshal.AsBytes(samples.AsSpan()).ToArray();
        var data = Box("mdat", [sound, .. pictures]);

        // What is left are "ftyp" with 20 bytes and the head of "mdat" with 8, so the sound starts
        // at 28. With 400 bytes of sound and a first picture of 1000, the pictures start at 428
        // and 1428. As "moov" comes last, its length does not shift them.
        var soundPlace = kind.Length + data.Length - Sum(pictures) - sound.Length;
        var (sizes, places) = (new int[pictures.Length], new int[pictures.Length]);
        for (var i = 0; i < pictures.Length; i++)
        {
            sizes[i] = pictures[i].Length;
            places[i] = i == 0 ? soundPlace + sound.Length : places[i - 1] + sizes[i - 1];
        }

        var length = pictures.Length * pictureLength;
        var frames = samples.Length / Channels;
        var pictureForm = Box(
            form, Numbers(0, 1, 0, 0, 0, 0, width << 16 | height, PixelsPerInch, PixelsPerInch, 0), [0, 1], new byte[32], [0, 24, 255, 255]);
        // For 44100 the shift sets the sign bit, but the bits are written as they are. MovieFile
        // takes the rate from "mdhd" instead.
        var soundForm = Box(PlainSound, Numbers(0, 1, 0, 0, Channels << 16 | 16, 0, rate << 16));
        // The movie and both track heads count in milliseconds, but the sound's own "mdhd" counts
        // in frames, so one frame lasts one tick.
        var head = Box(
            "moov",
            Box("mvhd", Numbers(0, 0, 0, Milliseconds, length, One, FullVolume, 0, 0), Upright, Numbers(0, 0, 0, 0, 0, 0, 3)),
            Box("trak",
                Box("tkhd", Numbers(3, 0, 0, 1, 0, length, 0, 0, 0, 0), Upright, Numbers(width * One, height * One)),
                Media("vide", Milliseconds, length, Box("vmhd", Numbers(1, 0, 0)),
                    Table(pictureForm, pictures.Length, pictureLength, inOnePlace: 1, Numbers([0, 0, sizes.Length, .. sizes]), places))),
            Box("trak",
                Box("tkhd", Numbers(3, 0, 0, 2, 0, length, 0, 0, 0, FullVolume), Upright, Numbers(0, 0)),
                Media("soun", rate, frames, Box("smhd", Numbers(0, 0)),
                    Table(soundForm, frames, 1, inOnePlace: frames, Numbers(0, Channels * sizeof(short), frames), soundPlace))));
        return [.. kind, .. data, .. head];
    }

    private static byte[] Media(string kind, int ticksPerSecond, int ticks, byte[] head, byte[] table) =>
        Box("mdia",
            Box("mdhd", Numbers(0, 0, 0, ticksPerSecond, ticks, NoLanguage)),
            Box("hdlr", Numbers(0, 0), Text(kind), Numbers(0, 0, 0, 0)),
            Box("minf", head, InThisFile, table));

    /// <summary>
    /// Pictures have a place each and a list of sizes. Sound has a single place for all frames and
    /// one size for each, so its "stsz" ends with the count. The count is number 2 in both.
    /// </summary>
    private static byte[] Table(byte[] form, int count, int ticksEach, int inOnePlace, byte[] sizes, params int[] places) =>
        Box("stbl",
            Box("stsd", Numbers(0, 1), form),
            Box("stts", Numbers(0, 1, count, ticksEach)),
            Box("stsc", Numbers(0, 1, 1, inOnePlace, 1)),
            Box("stsz", sizes),
            Box("stco", Numbers([0, places.Length, .. places])));

    /// <summary>
    /// The kind must have four letters, as the content starts at byte 8. The length includes the
    /// head: 12 bytes of content make a box of 20.
    /// </summary>
    private static byte[] Box(string kind, params byte[][] parts)
    {
        const int HeadLength = 8;
        var box = new byte[HeadLength + Sum(parts)];
        BinaryPrimitives.WriteInt32BigEndian(box, box.Length);
        Text(kind).CopyTo(box, sizeof(int));
        var at = HeadLength;
        foreach (var part in parts)
        {
            part.CopyTo(box, at);
            at += part.Length;
        }

        return box;
    }

    private static int Sum(byte[][] parts)
    {
        var length = 0;
        foreach (var part in parts)
            length += part.Length;

        return length;
    }

    private static byte[] Text(string letters) => Encoding.Latin1.GetBytes(letters);

    /// <summary>
    /// MP4 wants the highest byte first, whatever the machine does.
    /// </summary>
    private static byte[] Numbers(params int[] numbers)
    {
        var bytes = new byte[numbers.Length * sizeof(int)];
        for (var i = 0; i < numbers.Length; i++)
            BinaryPrimitives.WriteInt32BigEndian(bytes.AsSpan(i * sizeof(int)), numbers[i]);

        return bytes;
    }
}
