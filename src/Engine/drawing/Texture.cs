using SkiaSharp;

namespace Engine;

/// <summary>A picture. Row 0 is the lowest, so texture coordinate (0, 0) is its lower left corner.</summary>
public class Texture : EngineObject
{
    private const int MaxSide = 8192;

    private readonly bool _smallerCopies;
    private byte[]? _file;   // a decoded picture drops its pixels once they are on the card, and decodes them again if asked
    private byte[]? _pixels; // red, green, blue, alpha
    private GpuHandle? _handle;

    private protected Texture(int width, int height, byte[]? pixels, byte[]? file)
    {
        if (width < 1 || height < 1 || width > MaxSide || height > MaxSide)
            throw new ArgumentOutOfRangeException(nameof(width), $"A texture of {width} x {height}");

        Width = width;
        Height = height;
        _pixels = pixels;
        _file = file;
        _smallerCopies = file != null;
    }

    public Texture(int width, int height) : this(width, height, null, null) { }

    /// <summary>White, for whoever has no picture of its own.</summary>
    internal static Texture White => field ??= Plain("White", Color.White);

    internal static Texture Black => field ??= Plain("Black", Color.Black);

    /// <summary>A normal map without bumps.</summary>
    internal static Texture Flat => field ??= Plain("Flat", new(0.5f, 0.5f, 1));

    public int Width { get; }
    public int Height { get; }

    /// <summary>The graphics card's handle, made at first use.</summary>
    internal virtual int Handle
    {
        get
        {
            if (IsDestroyed)
                return 0;

            var gpu = GpuHandle.Gpu;
            var handle = _handle?.On(gpu) ?? 0;
            if (handle != 0)
                return handle;

            handle = gpu.MakeTexture(Width, Height, Pixels, _smallerCopies);
            _handle = new(gpu, handle);
            if (_file != null)
                _pixels = null;
            return handle;
        }
    }

    private byte[] Pixels =>
        _pixels ??= _file == null ? new byte[Width * Height * 4] : DecodePixels(_file, Width, Height);

    /// <summary>Null when it is no picture or a damaged one. Any thread.</summary>
    /// <param name="largestSide">A larger one is refused by its head, before it costs time and memory.</param>
    public static Texture? Decode(ReadOnlySpan<byte> file, int largestSide = MaxSide)
    {
        var copy = file.ToArray();
        using var data = SKData.CreateCopy(copy);
        using var codec = SKCodec.Create(data);
        if (codec == null || codec.Info.Width is < 1 or > MaxSide || codec.Info.Height is < 1 or > MaxSide)
            return null;

        var (width, height) = (codec.Info.Width, codec.Info.Height);
        if (Math.Max(width, height) > largestSide)
            return null;

        var pixels = new byte[width * height * 4];
        return DecodePixels(codec, width, height, pixels) ? new Texture(width, height, pixels, copy) : null;
    }

    /// <summary>Into pixels that are there, the lowest row first. False when it is no whole picture of that size. Any thread.</summary>
    internal static bool Decode(ReadOnlySpan<byte> file, int width, int height, byte[] pixels)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        return codec != null && codec.Info.Width == width && codec.Info.Height == height && DecodePixels(codec, width, height, pixels);
    }

    public byte[] EncodePng()
    {
        var info = new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        using var image = SKImage.FromPixelCopy(info, Flip((byte[])ReadPixels().Clone(), Width, Height));
        using var png = image.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }

    public Color Get(int x, int y)
    {
        var at = Place(x, y);
        var pixels = ReadPixels();
        return new(pixels[at] / 255f, pixels[at + 1] / 255f, pixels[at + 2] / 255f, pixels[at + 3] / 255f);
    }

    /// <summary>Shows after <see cref="Upload"/>.</summary>
    public void Set(int x, int y, Color color)
    {
        var at = Place(x, y);
        var packed = Vertex.Pack(color);
        var pixels = Pixels;
        _file = null;
        for (var i = 0; i < 4; i++)
            pixels[at + i] = (byte)(packed >> (8 * i));
    }

    public void Upload()
    {
        if (_handle?.On(GpuHandle.Gpu) is { } handle and not 0)
            GpuHandle.Gpu.UpdateTexture(handle, new(0, 0, Width, Height), Pixels);
    }

    /// <summary>Takes over pixels of <see cref="Draw.Target"/>, else of the screen, into the lower left corner.</summary>
    public void Capture(Rect area)
    {
        var width = Math.Min(Width, (int)area.Width);
        var height = Math.Min(Height, (int)area.Height);
        if (width < 1 || height < 1)
            return;

        var part = new byte[width * height * 4];
        GpuHandle.Gpu.ReadPixels(Draw.Target?.Handle ?? 0, area with { Width = width, Height = height }, part);
        var pixels = Pixels;
        _file = null;
        for (var y = 0; y < height; y++)
            part.AsSpan(y * width * 4, width * 4).CopyTo(pixels.AsSpan(y * Width * 4));
        Upload();
    }

    /// <summary>Changes a part of the picture at once, for atlases that grow.</summary>
    internal void SetPixels(int x, int y, int width, int height, ReadOnlySpan<byte> rgba)
    {
        var pixels = Pixels;
        _file = null;
        for (var row = 0; row < height; row++)
            rgba.Slice(row * width * 4, width * 4).CopyTo(pixels.AsSpan(((y + row) * Width + x) * 4));
        if (_handle?.On(GpuHandle.Gpu) is { } handle and not 0)
            GpuHandle.Gpu.UpdateTexture(handle, new(x, y, width, height), rgba);
    }

    /// <summary>Red, green, blue and alpha, the lowest row first.</summary>
    internal virtual byte[] ReadPixels() => Pixels;

    internal override void Unload()
    {
        _handle?.Free();
        _handle = null;
        if (_file != null)
            _pixels = null;
    }

    internal override void Released()
    {
        Unload();
        _pixels = _file = null;
    }

    private static Texture Plain(string name, Color color)
    {
        var texture = new Texture(1, 1) { Name = name };
        texture.Set(0, 0, color);
        return texture;
    }

    private static byte[] DecodePixels(byte[] file, int width, int height)
    {
        var pixels = new byte[width * height * 4];
        Decode(file, width, height, pixels);
        return pixels;
    }

    private static bool DecodePixels(SKCodec codec, int width, int height, byte[] pixels)
    {
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        unsafe
        {
            fixed (byte* start = pixels)
                if (codec.GetPixels(info, (nint)start) != SKCodecResult.Success)
                    return false;
        }

        Flip(pixels, width, height);
        return true;
    }

    // Files begin at the top.
    private static byte[] Flip(byte[] pixels, int width, int height)
    {
        var line = width * 4;
        var spare = new byte[line];
        for (int low = 0, high = height - 1; low < high; low++, high--)
        {
            var a = pixels.AsSpan(low * line, line);
            var b = pixels.AsSpan(high * line, line);
            a.CopyTo(spare);
            b.CopyTo(a);
            spare.CopyTo(b);
        }

        return pixels;
    }

    private int Place(int x, int y) => (Math.Clamp(y, 0, Height - 1) * Width + Math.Clamp(x, 0, Width - 1)) * 4;
}
