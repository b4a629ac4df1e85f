using SkiaSharp;

namespace Film;

/// <summary>Takes what the window shows and what the device plays.</summary>
internal sealed class Recording
{
    public const int Width = 1280, Height = 720;

    private const int PictureLength = 33; // milliseconds, as a fixed step has
    private const int MostBytes = 20_000; // of a picture: the whole movie stays below 8 MB
    private const int BestQuality = 80;
    private const int Thinning = 2; // no sound of the game has more than half of the device's samples

    private readonly StudioFront _studio;
    private readonly List<float> _tape = [];
    private readonly List<byte[]> _pictures = [];
    private int _quality = BestQuality / 2;

    public Recording(StudioFront studio)
    {
        _studio = studio;
        studio.Sound.Tape = _tape;
    }

    public void Add()
    {
        using var picture = TakePicture();
        using var scaled = picture.Resize(new SKImageInfo(Width, Height), new SKSamplingOptions(SKFilterMode.Linear));
        _pictures.Add(Encode(scaled));
    }

    public void SavePicture(string file)
    {
        using var picture = TakePicture();
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, png.ToArray());
    }

    public byte[] ToFile()
    {
        var samples = new short[_tape.Count / Thinning];
        for (var i = 0; i < samples.Length; i++)
        {
            var at = i / 2 * 2 * Thinning + i % 2; // left and right in turn
            samples[i] = (short)((_tape[at] + _tape[at + 2]) / 2 * short.MaxValue);
        }

        return MovieWriter.Write([.. _pictures], "webp", Width, Height, PictureLength, samples, _studio.Sound.Rate / Thinning);
    }

    private SKBitmap TakePicture()
    {
        var (width, height) = ((int)_studio.ScreenSize.X, (int)_studio.ScreenSize.Y);
        var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        var rows = new byte[picture.ByteCount];
        _studio.Gpu.ReadPixels(0, new(0, 0, width, height), rows);
        for (var y = 0; y < height; y++)
            rows.AsSpan((height - 1 - y) * picture.RowBytes, picture.RowBytes).CopyTo(picture.GetPixelSpan()[(y * picture.RowBytes)..]);

        return picture;
    }

    /// <summary>As well as its size allows. A picture is much like the one before, so its quality is tried first.</summary>
    private byte[] Encode(SKBitmap picture)
    {
        const int Step = 5;
        var best = EncodeAt(_quality);
        while (best.Length > MostBytes && _quality > Step)
            best = EncodeAt(_quality -= Step);

        while (_quality < BestQuality && EncodeAt(_quality + Step) is { Length: <= MostBytes } better)
            (best, _quality) = (better, _quality + Step);

        return best;

        byte[] EncodeAt(int quality)
        {
            using var file = picture.Encode(SKEncodedImageFormat.Webp, quality);
            return file.ToArray();
        }
    }
}
