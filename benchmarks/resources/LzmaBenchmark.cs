/*
 * Compares LzmaCompression, which unpacks from file to file, with the bare decoder working in
 * memory on the same packed bytes. Pack writes the text, compresses it and reads the result back
 * for BareDecoder.
 */
using SharpCompress.Compressors.LZMA;

namespace Benchmarks;

/// <summary>Unpacks a file of text. Goal: at least 0.95 times the speed of the bare decoder.</summary>
public class LzmaBenchmark
{
    /// <summary>
    /// Five bytes of decoder properties, then eight for the unpacked length.
    /// </summary>
    private const int HeadLength = 13;

    private BenchWorld _world = null!;
    private byte[] _text = [];
    private byte[] _packed = null!;

    /// <summary>Bytes of text.</summary>
    [Params(100_000, 4_000_000)]
    public int Length { get; set; }

    private static string Source => Path.Combine(App.LiveFolder, "text");
    private static string Packed => Path.Combine(App.LiveFolder, "packed");
    private static string Unpacked => Path.Combine(App.LiveFolder, "unpacked");

    [GlobalSetup]
    public void Pack()
    {
        _world = new BenchWorld();
        _text = new byte[Length];
        var random = new Random(1);
        // Of each 8 bytes three are tabs and five are digits, a little over half of them 0, so the
        // text packs well.
        for (var i = 0; i < Length; i++)
            _text[i] = (byte)(i % 8 < 3 ? '\t' : '0' + random.Next(10) * random.Next(2));

        File.WriteAllBytes(Source, _text);
        LzmaCompression.CompressFileLzma(Source, Packed);
        _packed = File.ReadAllBytes(Packed);
    }

    [GlobalCleanup]
    public void Delete() => _world.Dispose();

    [Benchmark(Baseline = true)]
    public void BareDecoder()
    {
        var bodyLength = _packed.Length - HeadLength;
        using var coder = LzmaStream.Create(_packed[..5], new MemoryStream(_packed, HeadLength, bodyLength), bodyLength, Length);
        // Throws if the decoder gives fewer than Length bytes.
        coder.ReadExactly(_text);
    }

    [Benchmark]
    public LZMA_RESULT Files() => LzmaCompression.DecompressFileLzma(Packed, Unpacked);
}
