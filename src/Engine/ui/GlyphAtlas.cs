using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>Where a glyph stands from its place on the line, in pixels, and where it lies in the atlas.</summary>
internal readonly record struct AtlasGlyph(Vector2 Low, Vector2 High, Vector2 UvLow, Vector2 UvHigh)
{
    public bool IsEmpty => High == Low;
}

/// <summary>
/// The texture with all glyphs on screen, drawn when they are first needed. It also has a white spot for plain
/// rectangles and takes in small pictures, so that bars, icons and numbers are one batch.
/// </summary>
internal static class GlyphAtlas
{
    /// <summary>Larger glyphs are this large ones, stretched.</summary>
    private const float MaxEm = 160;

    private const int FirstSide = 1024, MaxSide = 4096;
    private const int WhiteSide = 4;
    private const int LargestPicture = 128;
    private const float Slant = -0.25f;

    /// <summary>One row of glyphs of similar height.</summary>
    private struct Shelf
    {
        public int Y, Height, Used;
    }

    private static readonly Dictionary<(long Glyph, int Rim), AtlasGlyph> Glyphs = [];
    private static readonly Dictionary<int, Vector4> Pictures = []; // by the texture's Id
    private static readonly GrowingArray<Shelf> Shelves = new();
    private static Texture? _texture;
    private static int _top;

    public static Texture Texture => _texture ??= Begin(FirstSide);

    /// <summary>Grows when the atlas was full and began anew: what was taken from it before lies elsewhere now.</summary>
    public static int Generation { get; private set; }

    /// <summary>Texture coordinates that are white.</summary>
    public static Vector2 White => new(WhiteSide / 2f / Texture.Width);

    /// <summary>A glyph for an em of so many pixels; the offset moves it right by quarters of a pixel.</summary>
    /// <param name="rim">Pixels that it is fatter all around.</param>
    public static AtlasGlyph Get(in ShapedGlyph glyph, in TextLook look, float em, int quarters, float rim, out float stretch)
    {
        var held = Math.Min(em, MaxEm);
        var size = Math.Max(1, (int)MathF.Round(held * 4));
        stretch = em / held;
        var key = (long)(glyph.Font?.Id ?? 0) << 32
            | (long)glyph.Number << 16 | (long)size << 4 | (long)quarters << 2 | (look.Bold ? 2L : 0) | (look.Italic ? 1L : 0);
        var rimQuarters = (int)MathF.Round(Math.Min(rim / stretch, held) * 4);
        if (!Glyphs.TryGetValue((key, rimQuarters), out var found))
        {
            found = Draw(glyph, look, size / 4f, quarters / 4f, rimQuarters / 4f);
            Glyphs[(key, rimQuarters)] = found;
        }

        return found;
    }

    public static bool Takes(Texture picture) =>
        picture is not RenderTarget && Math.Max(picture.Width, picture.Height) <= LargestPicture;

    /// <summary>The low and the high corner of a picture's copy. Later changes of the picture do not reach it.</summary>
    public static Vector4 Get(Texture picture)
    {
        if (Pictures.TryGetValue(picture.Id, out var corners))
            return corners;

        // Its outermost pixels are repeated around it, so that it takes no colour from its neighbours.
        var (width, height) = (picture.Width + 2, picture.Height + 2);
        var source = MemoryMarshal.Cast<byte, uint>(picture.ReadPixels());
        var framed = new uint[width * height];
        for (var i = 0; i < framed.Length; i++)
        {
            var (row, column) = Math.DivRem(i, width);
            var line = Math.Clamp(row - 1, 0, picture.Height - 1) * picture.Width;
            framed[i] = source[line + Math.Clamp(column - 1, 0, picture.Width - 1)];
        }

        if (!TryAdd(width, height, MemoryMarshal.AsBytes(framed.AsSpan()), out var x, out var y))
            return default;

        return Pictures[picture.Id] = new Vector4(x + 1, y + 1, x + width - 1, y + height - 1) / Texture.Width;
    }

    public static void Reset()
    {
        _texture?.DestroyNow();
        _texture = null;
        Glyphs.Clear();
        Pictures.Clear();
    }

    private static Texture Begin(int side)
    {
        Generation++;
        Glyphs.Clear();
        Pictures.Clear();
        Shelves.Count = 0;
        _top = 0;
        _texture?.Destroy();
        _texture = new Texture(side, side) { Name = "Glyphs" };

        Span<byte> white = stackalloc byte[WhiteSide * WhiteSide * 4];
        white.Fill(255);
        TryPlace(WhiteSide, WhiteSide, out var x, out var y);
        _texture.SetPixels(x, y, WhiteSide, WhiteSide, white);
        return _texture;
    }

    private static AtlasGlyph Draw(in ShapedGlyph glyph, in TextLook look, float em, float shift, float rim)
    {
        using var outline = glyph.Font is null ? Box(em) : Outline(glyph, look, em);
        if (outline is null || outline.IsEmpty)
            return default;

        // One clear pixel all around: a glyph between pixels fades into it.
        var bounds = SKRect.Inflate(outline.Bounds, rim, rim);
        var left = (int)MathF.Floor(bounds.Left + shift) - 1;
        var top = (int)MathF.Floor(bounds.Top) - 1;
        var width = (int)MathF.Ceiling(bounds.Right + shift) + 1 - left;
        var height = (int)MathF.Ceiling(bounds.Bottom) + 1 - top;

        using var coverage = new SKBitmap(new SKImageInfo(width, height, SKColorType.Alpha8));
        using var canvas = new SKCanvas(coverage);
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Style = rim > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill,
            StrokeWidth = rim * 2,
            StrokeJoin = SKStrokeJoin.Round,
        };
        canvas.Translate(shift - left, -top);
        canvas.DrawPath(outline, paint);
        canvas.Flush();

        if (!TryAdd(width, height, WhiteWithCoverage(coverage), out var x, out var y))
            return default;

        var side = (float)Texture.Width;
        return new AtlasGlyph(
            new Vector2(left, -top - height), new Vector2(left + width, -top),
            new Vector2(x, y) / side, new Vector2(x + width, y + height) / side);
    }

    private static SKPath? Outline(in ShapedGlyph glyph, in TextLook look, float em)
    {
        using var font = new SKFont(glyph.Font!.Outlines, em)
        {
            Embolden = look.Bold,
            SkewX = look.Italic ? Slant : 0,
            Hinting = SKFontHinting.Slight,
            Subpixel = true,
        };
        return font.GetGlyphPath(glyph.Number);
    }

    private static SKPath Box(float em)
    {
        var line = Math.Max(1, em / 16);
        var box = new SKRect(em * 0.08f, em * -0.7f, em * 0.52f, 0);
        using var path = new SKPathBuilder { FillType = SKPathFillType.EvenOdd };
        path.AddRect(box);
        box.Inflate(-line, -line);
        path.AddRect(box);
        return path.Detach();
    }

    /// <summary>As the texture has it: the lowest row first.</summary>
    private static byte[] WhiteWithCoverage(SKBitmap coverage)
    {
        var rgba = new byte[coverage.Width * coverage.Height * 4];
        Array.Fill(rgba, (byte)255);
        var source = coverage.GetPixelSpan();
        for (var y = 0; y < coverage.Height; y++)
        {
            var row = source.Slice((coverage.Height - 1 - y) * coverage.RowBytes, coverage.Width);
            for (var x = 0; x < row.Length; x++)
                rgba[(y * coverage.Width + x) * 4 + 3] = row[x];
        }

        return rgba;
    }

    private static bool TryAdd(int width, int height, ReadOnlySpan<byte> rgba, out int x, out int y)
    {
        if (!TryPlace(width, height, out x, out y))
        {
            Begin(Math.Min(MaxSide, Texture.Width * 2));
            if (!TryPlace(width, height, out x, out y))
                return false;
        }

        Texture.SetPixels(x, y, width, height, rgba);
        return true;
    }

    private static bool TryPlace(int width, int height, out int x, out int y)
    {
        var side = Texture.Width;
        foreach (ref var shelf in Shelves.Span)
        {
            if (height <= shelf.Height && height * 4 >= shelf.Height * 3 && shelf.Used + width <= side)
            {
                (x, y) = (shelf.Used, shelf.Y);
                shelf.Used += width;
                return true;
            }
        }

        (x, y) = (0, _top);
        if (_top + height > side || width > side)
            return false;

        Shelves.Add() = new Shelf { Y = _top, Height = height, Used = width };
        _top += height;
        return true;
    }
}
