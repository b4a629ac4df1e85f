/*
 * Takes a movie apart in the constructor: it goes down the nested boxes of each track, keeps the
 * pictures as encoded slices of the file and copies the samples into a Sound. Inside and BoxesIn
 * find boxes by kind, while Number and KindAt read fields of 32 bits at fixed positions, which
 * must match the order in which MovieWriter writes them. Their reads go through Part, so a bad
 * length or place ends in an InvalidDataException. Callers decode the pictures themselves.
 */
using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine;

/// <summary>
/// A movie as <see cref="MovieWriter"/> makes it: the boxes of MP4, with pictures that are files of their own and plain
/// sound. Nothing else is read, and no number in the file is trusted.
/// </summary>
internal sealed class MovieFile
{
    private const int HeadLength = 8; // of a box: its length and its kind

    private readonly ReadOnlyMemory<byte> _file;
    private readonly List<ReadOnlyMemory<byte>> _pictures = [];

    /// <exception cref="InvalidDataException">It is damaged or of another kind.</exception>
    public MovieFile(byte[] file)
    {
        _file = file;
        foreach (var track in BoxesIn(Inside(_file, "moov"), "trak"))
        {
            var media = Inside(track, "mdia");
            var table = Inside(Inside(media, "minf"), "stbl");
            var rate = Number(Inside(media, "mdhd"), 3);
            // A track of another kind than "vide" is read as sound; of several, the last one
            // stays.
            if (KindAt(Inside(media, "hdlr"), 2) == "vide")
                ReadPictures(table, rate);
            else
                Sound = ReadSound(table, rate);
        }

        if (_pictures.Count == 0)
            throw new InvalidDataException("the movie has no pictures");
    }

    public int PictureCount => _pictures.Count;

    /// <summary>Seconds that each picture stays.</summary>
    public float PictureLength { get; private set; }

    public Sound? Sound { get; private set; }

    /// <summary>
    /// A view into the file, not a copy. Nothing changes after the constructor, so several threads
    /// may read at once.
    /// </summary>
    public ReadOnlySpan<byte> PictureAt(int index) => _pictures[index].Span;

    private void ReadPictures(ReadOnlyMemory<byte> table, int rate)
    {
        var (times, sizes, places) = (Inside(table, "stts"), Inside(table, "stsz"), Inside(table, "stco"));
        PictureLength = (float)Number(times, 3) / rate;
        // Ticks over ticks per second: 40 / 1000 gives 0.04 s. A rate of 0 gives infinity or NaN,
        // and this form of the test refuses both.
        if (PictureLength is not (> 0 and < 10))
            throw new InvalidDataException($"a picture of {PictureLength} s");

        // Places count from the start of the file, not of the table. A count that is too high
        // fails at the first number beyond its box.
        for (var i = 0; i < Number(sizes, 2); i++)
            _pictures.Add(Part(_file, Number(places, 2 + i), Number(sizes, 3 + i)));
    }

    // All of it lies in one place.
    private Sound ReadSound(ReadOnlyMemory<byte> table, int rate)
    {
        var (format, sizes) = (Inside(table, "stsd"), Inside(table, "stsz"));
        // Two numbers and the head of the inner box come first, so its kind is number 3. The
        // channels are the upper half of number 8: 2 << 16 | 16 gives 2.
        var channels = Number(format, 8) >> 16;
        if (KindAt(format, 3) != MovieWriter.PlainSound || channels is not (1 or 2) || rate is < 1000 or > 384_000)
            throw new InvalidDataException($"sound of the kind {KindAt(format, 3)} with {channels} channels and rate {rate}");

        // The table counts frames, which hold one sample for each channel.
        var length = (long)Number(sizes, 2) * channels * sizeof(short);
        var samples = Part(_file, Number(Inside(table, "stco"), 2), length);
        return new Sound("Movie", MemoryMarshal.Cast<byte, short>(samples.Span).ToArray(), channels, rate);
    }

    private static ReadOnlyMemory<byte> Inside(ReadOnlyMemory<byte> area, string kind)
    {
        foreach (var box in BoxesIn(area, kind))
            return box;

        throw new InvalidDataException($"there is no box \"{kind}\"");
    }

    private static IEnumerable<ReadOnlyMemory<byte>> BoxesIn(ReadOnlyMemory<byte> area, string kind)
    {
        while (area.Length > 0)
        {
            var length = Number(area, 0);
            // A box length below 8 becomes negative here and is refused, so each round moves on by
            // at least 8 bytes and the walk ends.
            var content = Part(area, HeadLength, length - HeadLength);
            if (KindAt(area, 1) == kind)
                yield return content;

            area = area[length..];
        }
    }

    /// <param name="index">Counts the numbers before it, which have 32 bits each.</param>
    private static int Number(ReadOnlyMemory<byte> box, int index)
    {
        var number = BinaryPrimitives.ReadInt32BigEndian(Part(box, index * sizeof(int), sizeof(int)).Span);
        return number >= 0 ? number : throw new InvalidDataException($"the number {(uint)number} is too large");
    }

    private static string KindAt(ReadOnlyMemory<byte> box, int index) =>
        Encoding.Latin1.GetString(Part(box, index * sizeof(int), sizeof(int)).Span);

    private static ReadOnlyMemory<byte> Part(ReadOnlyMemory<byte> area, long start, long length) =>
        start >= 0 && length >= 0 && start + length <= area.Length
            ? area.Slice((int)start, (int)length)
            : throw new InvalidDataException($"{length} bytes from {start} on are not within {area.Length}");
}
