/*
 * Draws the pictures in code, with named colours from the palette. All pairs each path with a
 * function that draws only when called: Draw gives the drawing method an empty square canvas and
 * its area, then encodes the result as PNG. The drawing methods paint from back to front, so the
 * order of their calls decides what covers what. They share the helpers at the end for gradients,
 * shadows, edges and mixed colours. A colour name that the palette lacks throws a RecipeException
 * at that moment.
 */
using SkiaSharp;

namespace Meridel.Content;

/// <summary>The pictures of interface and effects: cream paper on dark wood, gold for what can be pressed.</summary>
internal sealed class Pictures(Palette palette)
{
    /// <summary>Interface pictures are stretched between their corners; their sprites tell the borders.</summary>
    public IEnumerable<(string Path, Func<byte[]> Draw)> All =>
    [
        ("textures/ui/parts/panel.png", () => Draw(96, DrawPanel)),
        ("textures/ui/parts/button.png", () => Draw(96, DrawButton)),
        ("textures/ui/parts/field.png", () => Draw(64, DrawField)),
        ("textures/ui/parts/bar.png", () => Draw(32, DrawBar)),
        ("textures/effects/soft.png", () => Draw(64, DrawSoft)),
        ("textures/effects/smoke.png", () => Draw(128, DrawSmoke)),
        ("textures/effects/ring.png", () => Draw(256, DrawRing)),
        ("models/textures/tread.png", () => Draw(64, DrawTread)),
        ("spritepackage/commonnew/country/country.png", () => Draw(96, DrawFlag)),
    ];

    /// <summary>
    /// PNG is lossless, so opaque pixels keep their exact colour; the palette's "side" depends on
    /// that.
    /// </summary>
    public static byte[] Encode(SKBitmap picture)
    {
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }

    /// <summary>A board with a worn upper edge and grain.</summary>
    public static void DrawWood(SKCanvas canvas, SKRect area, float radius, SKColor light, SKColor dark)
    {
        using var board = new SKRoundRect(area, radius);
        using var paint = Shade(area.Top, area.Bottom, light, Mix(light, dark, 0.45f));
        canvas.DrawRoundRect(board, paint);

        // The grain runs straight from side to side, so it is clipped to the rounded board.
        // Restore lifts the clip again before the edge is drawn.
        canvas.Save();
        canvas.ClipRoundRect(board, antialias: true);
        using var grain = new SKPaint
        {
            Color = dark.WithAlpha(36),
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = area.Height / 64,
        };
        // Eight lines at the ninths of the height: on an area of 96 from about 10.7 to 85.3. Their
        // bend repeats as 0, 5, -5, and "t" mirrors it in the second half, which makes a wave. The
        // bend is in pixels and does not grow with the area, unlike the width of the line.
        for (var line = 1; line < 9; line++)
        {
            var y = area.Top + area.Height * line / 9;
            // Invariant, because a decimal comma from the machine's culture would break the path
            // data.
            using var path = SKPath.ParseSvgPathData(FormattableString.Invariant(
                $"M{area.Left} {y} q{area.Width / 4} {line % 3 * 5 - 5} {area.Width / 2} 0 t{area.Width / 2} 0"));
            canvas.DrawPath(path, grain);
        }

        canvas.Restore();
        DrawEdge(canvas, area, radius, area.Height / 48, Mix(light, SKColors.White, 0.35f), dark);
    }

    private void DrawPanel(SKCanvas canvas, SKRect area)
    {
        DrawWood(canvas, area, 18, palette.ColorOf("bark"), palette.ColorOf("ink"));
        var paper = SKRect.Inflate(area, -9, -9);
        var cream = palette.ColorOf("cream");
        // Before the paper, which then covers all of the shadow but its rim.
        DrawShadow(canvas, paper, 11, 3);
        using var paint = Shade(paper.Top, paper.Bottom, Mix(cream, SKColors.White, 0.25f), cream);
        canvas.DrawRoundRect(new SKRoundRect(paper, 11), paint);
        using var line = new SKPaint
        {
            Color = palette.ColorOf("wood").WithAlpha(150),
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = 1.5f,
        };
        canvas.DrawRoundRect(new SKRoundRect(SKRect.Inflate(paper, -4, -4), 8), line);
    }

    // A block of gold that stands on a darker foot, so that it looks as if it could be pushed down.
    private void DrawButton(SKCanvas canvas, SKRect area)
    {
        var gold = palette.ColorOf("gold");
        var foot = Mix(gold, palette.ColorOf("bark"), 0.62f);
        using var below = new SKPaint { Color = foot, IsAntialias = true };
        canvas.DrawRoundRect(new SKRoundRect(SKRect.Inflate(area, -1, -1), 20), below);
        // On a picture of 96 the top ends at 86 and the foot at 95, so 9 pixels of foot show
        // below, but just 1 on the other sides.
        var top = new SKRect(area.Left + 2, area.Top + 2, area.Right - 2, area.Bottom - 10);
        using var paint = Shade(top.Top, top.Bottom, Mix(gold, SKColors.White, 0.28f), gold);
        canvas.DrawRoundRect(new SKRoundRect(top, 18), paint);
        DrawEdge(canvas, top, 18, 2.5f, Mix(gold, SKColors.White, 0.65f), Mix(gold, foot, 0.5f));
    }

    private void DrawField(SKCanvas canvas, SKRect area)
    {
        // Looks sunken where the button looks raised: the gradient begins dark, and DrawEdge gets
        // the dark colour as its light one, so that the upper rim lies in shade.
        var sand = Mix(palette.ColorOf("sand"), palette.ColorOf("cream"), 0.45f);
        using var paint = Shade(area.Top, area.Bottom, Mix(sand, palette.ColorOf("bark"), 0.22f), sand);
        canvas.DrawRoundRect(new SKRoundRect(SKRect.Inflate(area, -1, -1), 12), paint);
        DrawEdge(canvas, SKRect.Inflate(area, -1, -1), 12, 2, Mix(sand, palette.ColorOf("bark"), 0.55f), Mix(sand, SKColors.White, 0.6f));
    }

    // White, for bars and badges of any colour.
    private void DrawBar(SKCanvas canvas, SKRect area)
    {
        using var paint = Shade(area.Top, area.Bottom, SKColors.White, new SKColor(214, 214, 214));
        // Half the height as radius makes a full circle of the square picture; stretched in the
        // middle it gets round ends.
        canvas.DrawRoundRect(new SKRoundRect(area, area.Height / 2), paint);
    }

    private void DrawSoft(SKCanvas canvas, SKRect area)
    {
        // The alpha falls to 0 exactly at the radius, half the width, and stays 0 in the corners,
        // so no square outline shows. At 0.4 of the way, 12.8 pixels on a picture of 64, it is
        // 190.
        using var paint = new SKPaint
        {
            Shader = SKShader.CreateRadialGradient(
                new SKPoint(area.MidX, area.MidY), area.Width / 2,
                [SKColors.White, SKColors.White.WithAlpha(190), SKColors.White.WithAlpha(60), SKColors.White.WithAlpha(0)],
                [0, 0.4f, 0.75f, 1],
                SKShaderTileMode.Clamp),
        };
        canvas.DrawRect(area, paint);
    }

    // A puff of cut paper: round lobes, light above.
    private void DrawSmoke(SKCanvas canvas, SKRect area)
    {
        (float X, float Y, float Size)[] lobes =
        [
            (0.5f, 0.52f, 0.3f),
            (0.3f, 0.56f, 0.2f),
            (0.71f, 0.57f, 0.19f),
            (0.4f, 0.33f, 0.2f),
            (0.62f, 0.35f, 0.18f),
            (0.5f, 0.74f, 0.19f),
        ];
        // All grey lobes come before all white ones, or the grey of one would cut into the white
        // of its neighbour. The white ones are a tenth smaller and moved up and left. For the
        // first lobe on 128 pixels, both tops lie at 28.2, while the grey reaches down to 105 and
        // the white to 97.3: the shade is left below.
        foreach (var shade in new[] { 205, 255 })
        {
            using var paint = new SKPaint { Color = new SKColor((byte)shade, (byte)shade, (byte)shade), IsAntialias = true };
            foreach (var (x, y, size) in lobes)
            {
                var isLight = shade == 255;
                canvas.DrawCircle(
                    area.Width * (isLight ? x - 0.015f : x),
                    area.Height * (isLight ? y - 0.03f : y),
                    area.Width * (isLight ? size * 0.9f : size),
                    paint);
            }
        }
    }

    // The edge of an area on the ground.
    private void DrawRing(SKCanvas canvas, SKRect area)
    {
        // The faint disc reaches to radius 126 of 128 and the line from 118.5 to 125.5, so the
        // smoothed rim is not cut off by the picture's border.
        using var fill = new SKPaint { Color = SKColors.White.WithAlpha(64), IsAntialias = true };
        canvas.DrawCircle(area.MidX, area.MidY, area.Width / 2 - 2, fill);
        using var line = new SKPaint { Color = SKColors.White, IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 7 };
        canvas.DrawCircle(area.MidX, area.MidY, area.Width / 2 - 6, line);
    }

    // The links of a tank's track, which runs from left to right.
    private void DrawTread(SKCanvas canvas, SKRect area)
    {
        const int Links = 8;
        canvas.Clear(palette.ColorOf("ink"));
        using var link = new SKPaint { Color = palette.ColorOf("slate") };
        // On 64 pixels each link is 4 wide with a gap of 4 after it. The picture begins with a
        // link and ends with a gap, so it repeats without a seam.
        for (var i = 0; i < Links; i++)
            canvas.DrawRect(i * area.Width / Links, 0, area.Width / Links / 2, area.Height, link);
    }

    // Of no country.
    private void DrawFlag(SKCanvas canvas, SKRect area)
    {
        // Coordinates are for a picture of 96 and ignore the area. The upper edge of the second
        // path is that of the first moved down by 26, half the height of the cloth, so the gold
        // covers the lower half with the same wave.
        using var cloth = SKPath.ParseSvgPathData("M14 12 C34 4 50 24 88 14 V66 C50 76 34 56 14 64 Z");
        using var lower = SKPath.ParseSvgPathData("M14 38 C34 30 50 50 88 40 V66 C50 76 34 56 14 64 Z");
        using var cream = new SKPaint { Color = palette.ColorOf("cream"), IsAntialias = true };
        using var gold = new SKPaint { Color = palette.ColorOf("gold"), IsAntialias = true };
        using var wood = new SKPaint { Color = palette.ColorOf("bark"), IsAntialias = true };
        canvas.DrawPath(cloth, cream);
        canvas.DrawPath(lower, gold);
        // Last, to hide the cloth's left edge: the pole spans x from 10 to 16, and the cloth
        // begins at 14.
        canvas.DrawRoundRect(10, 8, 6, 84, 3, 3, wood);
        canvas.DrawCircle(13, 8, 5, gold);
    }

    private static byte[] Draw(int size, Action<SKCanvas, SKRect> draw)
    {
        using var picture = new SKBitmap(size, size, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        draw(canvas, SKRect.Create(size, size));
        return Encode(picture);
    }

    private static void DrawShadow(SKCanvas canvas, SKRect area, float radius, float width)
    {
        using var paint = new SKPaint
        {
            Color = SKColors.Black.WithAlpha(110),
            IsAntialias = true,
            MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, width),
        };
        // Moved down by half the blur, as the light comes from above.
        canvas.DrawRoundRect(new SKRoundRect(SKRect.Create(area.Left, area.Top + width / 2, area.Width, area.Height), radius), paint);
    }

    // Light from above: the upper half of the edge shines, the lower one lies in the shade.
    private static void DrawEdge(SKCanvas canvas, SKRect area, float radius, float width, SKColor light, SKColor dark)
    {
        using var paint = Shade(area.Top, area.Bottom, light.WithAlpha(170), dark.WithAlpha(170));
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = width;
        // A stroke is centred on its path. Moving the path in by half the width keeps the whole
        // edge inside the area, and the smaller radius keeps the corners parallel: width 2.5 and
        // radius 18 give 1.25 and 16.75.
        canvas.DrawRoundRect(new SKRoundRect(SKRect.Inflate(area, -width / 2, -width / 2), radius - width / 2), paint);
    }

    /// <summary>
    /// The caller disposes of the paint. Top and bottom are places on the canvas, not shares of the
    /// shape; beyond them the end colours go on.
    /// </summary>
    private static SKPaint Shade(float top, float bottom, SKColor from, SKColor to) => new()
    {
        IsAntialias = true,
        Shader = SKShader.CreateLinearGradient(new SKPoint(0, top), new SKPoint(0, bottom), [from, to], SKShaderTileMode.Clamp),
    };

    /// <summary>
    /// Share 0 gives the first colour, 1 the second. Alpha is dropped: the result is opaque.
    /// </summary>
    private static SKColor Mix(SKColor from, SKColor to, float share) => new(
        Part(from.Red, to.Red, share), Part(from.Green, to.Green, share), Part(from.Blue, to.Blue, share));

    /// <summary>
    /// The cast cuts off, so adding 0.5 rounds: halfway from 10 to 15 is 12.5 and becomes 13. A
    /// share from 0 to 1 keeps the result within a byte.
    /// </summary>
    private static byte Part(byte from, byte to, float share) => (byte)(from + (to - from) * share + 0.5f);
}
