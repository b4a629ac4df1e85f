/*
 * Yields the PNG files of effects and bars as pairs of a path and a function, and paints a picture
 * only when its function is called. Draw sets up a bitmap and scales its canvas so that every
 * painter works in units of 100 to a side. The painter then lays shapes over each other from back
 * to front, mostly through Cut, Sign, Fill, Line and Circle, which all get their paint from Paint.
 * DrawSheet is itself such a painter: it runs the sixteen of Sheet, each in a cell of its own. At
 * the end Draw rewrites the pixels with straight alpha and encodes them.
 */
using SkiaSharp;

namespace Meridel.Content;

/// <summary>
/// The pictures of the battle's effects and bars, as if cut from paper. Most are white with grey shade and edge:
/// whoever shows one gives it its colour, and the edge keeps it apart from the meadow.
/// </summary>
internal static class EffectPictures
{
    /// <summary>
    /// Four columns of 192 pixels make a sheet of 768 by 768, with room for 16 pictures. A
    /// seventeenth would start a fifth row, below the bitmap.
    /// </summary>
    private const int Columns = 4, CellPixels = 192;
    /// <summary>
    /// A cell of 192 pixels thus has 1.92 pixels to a unit, and a picture of 64 pixels has 0.64.
    /// </summary>
    private const float Side = 100; // of what a painter sees, whatever the pixels

    /// <summary>
    /// Shade is also the hidden colour that Draw gives to wholly clear pixels.
    /// </summary>
    private static readonly SKColor White = SKColors.White, Shade = new(218, 218, 218), Edge = new(150, 150, 150);

    /// <summary>All particles share one sheet, and so one draw call. Emitters name a picture by its place in this list.</summary>
    private static readonly Action<SKCanvas>[] Sheet =
    [
        Puff, Spark, Flame, Ring,
        Glow, Chip, Snowflake, Crystals,
        Note, Cross, Drop, StarRing,
        Blot, Burst, Swirl, Comet,
    ];

    /// <summary>
    /// Width divided by height has to equal the third argument of Draw, since one scale serves both
    /// directions: honey has 768 / 128 = 6 sides, so its painter sees 600 by 100 units.
    /// </summary>
    public static IEnumerable<(string Path, Func<byte[]> Draw)> All =>
    [
        ("textures/effects/sheet.png", () => Draw(Columns * CellPixels, Columns * CellPixels, Columns, DrawSheet)),
        ("textures/effects/shadow.png", () => Draw(64, 64, 1, Glow)),
        ("textures/effects/haze.png", () => Draw(64, 64, 1, Haze)),
        ("textures/effects/honey.png", () => Draw(768, 128, 6, Honey)),
        ("textures/effects/plot.png", () => Draw(128, 128, 1, canvas => Plot(canvas, Side, 7))),
        ("textures/effects/spot.png", () => Draw(128, 128, 1, Spot)),
        ("textures/effects/strip.png", () => Draw(512, 64, 8, canvas => Plot(canvas, 8 * Side, 10))),
        ("textures/effects/beam_narrow.png", () => Draw(64, 64, 1, canvas => Beam(canvas, 0.8f))),
        ("textures/effects/beam_wide.png", () => Draw(64, 64, 1, canvas => Beam(canvas, 1))),
        ("textures/effects/hud/pill.png", () => Draw(56, 14, 4, Pill)),
        ("textures/effects/hud/badge.png", () => Draw(24, 24, 1, Badge)),
    ];

    private static void DrawSheet(SKCanvas canvas)
    {
        // The order of Sheet decides the cells, so a new picture in the middle would shift those
        // after it and change what emitters show.
        for (var i = 0; i < Sheet.Length; i++)
        {
            // Without Save and Restore the offsets would add up from cell to cell. Nothing clips a
            // painter to its cell: what it draws outside 0 to 100 lands on its neighbours.
            canvas.Save();
            // The whole-number division gives the row. Snowflake, at place 6, goes to column 2 and
            // row 1, so its origin is at (200, 100).
            canvas.Translate(i % Columns * Side, i / Columns * Side);
            Sheet[i](canvas);
            canvas.Restore();
        }
    }

    private static void Puff(SKCanvas canvas)
    {
        (float X, float Y, float Size)[] lobes =
            [(50, 52, 28), (27, 56, 20), (73, 57, 20), (39, 30, 20), (63, 32, 19), (50, 75, 19)];
        // All grey lobes come before any white one; in a single loop the grey of a later lobe
        // would cut through the white of an earlier one.
        foreach (var (x, y, size) in lobes)
            Circle(canvas, x, y, size, Shade);

        // Smaller and moved up, the white leaves grey mostly below: the lowest lobe is grey down
        // to 94 and white down to about 88, while their tops nearly meet at 56.
        foreach (var (x, y, size) in lobes)
            Circle(canvas, x - 1.5f, y - 3, size * 0.84f, White);
    }

    private static void Spark(SKCanvas canvas) => Fill(canvas, "M50 5 Q56 44 95 50 Q56 56 50 95 Q44 56 5 50 Q44 44 50 5 Z", White);

    private static void Flame(SKCanvas canvas)
    {
        // The flame has fixed colours instead of white, and the bright core has to follow the
        // outer shape that it lies on.
        Fill(
            canvas,
            "M50 5 C56 30 82 42 82 66 C82 85 67 95 50 95 C33 95 18 85 18 66 C18 52 30 47 33 30 C41 36 45 24 50 5 Z",
            new(255, 125, 60));
        Fill(canvas, "M51 38 C56 53 69 58 69 71 C69 83 60 89 50 89 C40 89 31 83 31 71 C31 61 44 56 51 38 Z", new(255, 225, 110));
    }

    private static void Ring(SKCanvas canvas)
    {
        // The faint disc ends under the line, which covers radius 43 to 47, so no gap shows
        // between them.
        Circle(canvas, 50, 50, 46, White.WithAlpha(50));
        Circle(canvas, 50, 50, 45, White, line: 4);
    }

    private static void Glow(SKCanvas canvas)
    {
        // The light is gone at radius 47, three units before the border, and Clamp keeps
        // everything farther out clear. So no square edge shows, neither in the sheet nor in
        // shadow.png, which uses this painter too.
        using var light = SKShader.CreateRadialGradient(
            new(50, 50), 47, [White, White.WithAlpha(170), White.WithAlpha(0)], [0, 0.45f, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light };
        canvas.DrawRect(0, 0, Side, Side, paint);
    }

    // Thickest in the middle, and gone above and below without an edge.
    private static void Haze(SKCanvas canvas)
    {
        // Places and strengths belong together one by one and must stay equally many. They mirror
        // each other about the middle; from left to right nothing changes, so the band reaches
        // both side borders at full strength.
        float[] places = [0, 0.15f, 0.3f, 0.5f, 0.7f, 0.85f, 1];
        byte[] strengths = [0, 53, 167, 255, 167, 53, 0];
        using var light = SKShader.CreateLinearGradient(
            new(0, 3), new(0, 97), [.. strengths.Select(strength => White.WithAlpha(strength))], places, SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light };
        canvas.DrawRect(0, 0, Side, Side, paint);
    }

    private static void Chip(SKCanvas canvas)
    {
        // The shade goes over the white that Cut has filled in and shares its right outline, which
        // makes that half look turned from the light.
        Cut(canvas, "M38 10 L66 20 L70 74 L54 90 L30 78 Z", 6);
        Fill(canvas, "M54 16 L66 20 L70 74 L54 90 Z", Shade);
    }

    /// <summary>
    /// One arm, drawn upwards from the middle, is repeated every 60 degrees.
    /// </summary>
    private static void Snowflake(SKCanvas canvas) =>
        Around(canvas, 6, () => Line(canvas, "M50 50 V10 M37 18 L50 30 L63 18", White, 8));

    private static void Crystals(SKCanvas canvas)
    {
        // The side crystals come first, because the tall one stands in front and covers their
        // inner edges.
        Cut(canvas, "M28 92 L8 58 L14 42 L30 52 L46 92 Z", 4);
        Cut(canvas, "M56 92 L70 44 L88 32 L92 52 L74 92 Z", 4);
        Cut(canvas, "M38 94 L33 30 L48 7 L65 28 L64 94 Z", 4);
        Fill(canvas, "M51 94 L50 32 L48 7 L65 28 L64 94 Z", Shade);
    }

    /// <summary>
    /// The broad edge reaches 7 units beyond the path, which therefore keeps at least that far from
    /// the border of the cell.
    /// </summary>
    private static void Note(SKCanvas canvas) => Sign(
        canvas, "M50 12 H60 C62 26 86 28 80 56 C76 44 68 40 60 38 V72 C60 92 20 96 20 77 C20 64 38 57 50 62 Z", new(120, 70, 190), White);

    private static void Cross(SKCanvas canvas) =>
        Sign(canvas, "M38 12 H62 V38 H88 V62 H62 V88 H38 V62 H12 V38 H38 Z", White, new(30, 150, 60));

    private static void Drop(SKCanvas canvas)
    {
        Cut(canvas, "M50 8 C58 30 78 44 78 64 C78 82 65 92 50 92 C35 92 22 82 22 64 C22 44 42 30 50 8 Z", 6);
        Fill(canvas, "M70 52 C84 84 48 100 30 80 C50 86 70 76 70 52 Z", Shade);
    }

    private static void StarRing(SKCanvas canvas)
    {
        // The stars are centred about 28 units above the middle, so each turn of 120 degrees sets
        // one on this ring. The ring is drawn first and passes behind them.
        Circle(canvas, 50, 50, 28, White.WithAlpha(140), line: 3);
        Around(canvas, 3, () => Cut(canvas, "M50 5 L55 16 L67 17 L58 26 L61 38 L50 32 L39 38 L42 26 L33 17 L45 16 Z", 3));
    }

    private static void Blot(SKCanvas canvas)
    {
        Fill(canvas, "M50 16 Q58 8 63 18 Q67 26 77 24 Q86 26 80 36 Q77 43 86 48 Q93 56 82 60 Q75 63 78 73 Q77 82 67 78 "
            + "Q59 75 55 85 Q48 93 43 83 Q40 76 30 79 Q19 79 23 68 Q25 61 16 57 "
            + "Q7 50 17 44 Q25 40 22 31 Q22 20 34 24 Q43 26 50 16 Z", White);
        // Loose drops around the blot, each as x, y and radius.
        foreach (var (x, y, size) in new[] { (35f, 12f, 3.5f), (90, 36, 2.5f), (69, 88, 3), (12, 69, 3.5f), (75, 15, 2) })
            Circle(canvas, x, y, size, White);
    }

    private static void Burst(SKCanvas canvas)
    {
        const string Spikes =
            "M50 6 L58 32 L80 18 L69 42 L94 50 L68 58 L81 82 L57 68 L49 94 L42 68 L19 80 L32 57 L6 49 L32 42 L20 19 L43 32 Z";
        // Half of the line lies under the white filled in next, so 2.5 units of orange remain
        // around the spikes.
        Line(canvas, Spikes, new(240, 160, 70), 5);
        Fill(canvas, Spikes, White);
    }

    private static void Swirl(SKCanvas canvas) =>
        Around(canvas, 3, () => Fill(canvas, "M50 5 A45 45 0 0 1 93 62 A56 56 0 0 0 50 13 Z", White));

    // Its head is above: a stretched particle flies that way.
    private static void Comet(SKCanvas canvas)
    {
        // The pale core comes second and lies within the head; the three tails keep the darker
        // colour.
        Fill(canvas, "M50 5 C74 5 84 18 78 34 L70 66 L62 52 L50 95 L38 56 L29 70 L22 34 C16 18 26 5 50 5 Z", new(255, 115, 55));
        Fill(canvas, "M50 9 C66 9 70 18 66 28 L50 60 L34 28 C30 18 34 9 50 9 Z", new(255, 228, 120));
    }

    private static void Honey(SKCanvas canvas)
    {
        const string Puddle = "M30 16 C70 0 90 22 130 14 S190 4 230 15 S300 3 350 12 S420 22 460 11 S540 6 572 17 C600 30 598 72 570 85 "
            + "C530 98 500 78 460 87 S400 97 360 86 S290 96 240 88 S170 78 130 88 S60 96 28 84 C2 70 4 30 30 16 Z";
        // From back to front: a dark rim, the body, broad darker streaks and last the thin
        // highlights. The round caps of Paint give the streaks soft ends.
        Line(canvas, Puddle, new(176, 104, 18), 7);
        Fill(canvas, Puddle, new(238, 166, 38));
        Line(canvas, "M50 62 Q110 74 170 60 M250 68 Q310 58 370 66 M440 60 Q490 72 548 58", new(222, 142, 26), 14);
        Line(canvas, "M44 34 Q70 24 96 32 M170 30 H186 M210 31 Q250 36 290 27 M380 34 Q420 38 452 29 M520 28 H546", new(255, 226, 140), 7);
    }

    private static void Spot(SKCanvas canvas)
    {
        Circle(canvas, 50, 50, 44, White.WithAlpha(90));
        // The line covers radius 37.5 to 48.5, so the ring stays whole within the 50 units to the
        // border.
        Circle(canvas, 50, 50, 43, White, line: 11);
    }

    // Where something will stand or lie.
    private static void Plot(SKCanvas canvas, float width, float line)
    {
        // The line runs along the middle of its own width, so the inset leaves half a width clear
        // outside it. With a line of 7 the area spans 7 to 93 and the paint reaches from 3.5 to
        // 96.5.
        var area = SKRect.Inflate(SKRect.Create(width, Side), -line, -line);
        using var inside = Paint(White.WithAlpha(64));
        using var edge = Paint(White, line);
        canvas.DrawRoundRect(area, line * 3, line * 3, inside);
        canvas.DrawRoundRect(area, line * 3, line * 3, edge);
    }

    private static void Beam(SKCanvas canvas, float width)
    {
        (float, SKColor)[] layers = [(46, new(255, 160, 40, 130)), (30, new(255, 215, 80, 230)), (13, White)];
        // Layers go from the widest to the narrowest, or the glow would hide the white core. Width
        // scales only the height: at 0.8 the outer layer spans 13.2 to 86.8, at 1 it spans 4 to
        // 96.
        foreach (var (half, color) in layers)
        {
            using var paint = Paint(color);
            canvas.DrawRect(0, 50 - half * width, Side, 2 * half * width, paint);
        }
    }

    private static void Pill(SKCanvas canvas)
    {
        // Three colours without places are spread evenly, so the upper half is plain white and the
        // shade grows only below the middle.
        using var light = SKShader.CreateLinearGradient(new(0, 0), new(0, Side), [White, White, Shade], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light, IsAntialias = true };
        canvas.DrawRoundRect(0, 0, 4 * Side, Side, 44, 44, paint);
    }

    private static void Badge(SKCanvas canvas)
    {
        // The white disc leaves 8 units of the dark one as a rim.
        Circle(canvas, 50, 50, 49, new(52, 46, 44));
        Circle(canvas, 50, 50, 41, White);
    }

    /// <summary>A white shape with an edge.</summary>
    private static void Cut(SKCanvas canvas, string path, float edge)
    {
        // The line has to come first: the fill then hides its inner half, so an edge of 6 shows as
        // 3 units outside the path.
        Line(canvas, path, Edge, edge);
        Fill(canvas, path, White);
    }

    /// <summary>A shape in colours of its own, with a broad edge.</summary>
    private static void Sign(SKCanvas canvas, string path, SKColor color, SKColor edge)
    {
        Line(canvas, path, edge, 14);
        Fill(canvas, path, color);
    }

    /// <summary>
    /// A width of 0 makes Paint fill the shape instead of tracing it.
    /// </summary>
    private static void Fill(SKCanvas canvas, string path, SKColor color) => Line(canvas, path, color, 0);

    private static void Line(SKCanvas canvas, string path, SKColor color, float width)
    {
        using var shape = SKPath.ParseSvgPathData(path);
        using var paint = Paint(color, width);
        canvas.DrawPath(shape, paint);
    }

    private static void Circle(SKCanvas canvas, float x, float y, float radius, SKColor color, float line = 0)
    {
        // With a line, the radius is that of its middle; half of the line lies farther out.
        using var paint = Paint(color, line);
        canvas.DrawCircle(x, y, radius, paint);
    }

    /// <summary>Draws the same so many times, turned about the middle.</summary>
    private static void Around(SKCanvas canvas, int times, Action draw)
    {
        // The turns add up to 360 degrees, so the canvas ends as it began, and the first copy
        // stands just as its path was written.
        for (var i = 0; i < times; i++)
        {
            draw();
            canvas.RotateDegrees(360f / times, 50, 50);
        }
    }

    /// <summary>
    /// Zero must choose Fill, as Skia would draw a stroke of width 0 as a hairline. The caller
    /// disposes of the paint.
    /// </summary>
    private static SKPaint Paint(SKColor color, float line = 0) => new()
    {
        Color = color,
        IsAntialias = true,
        Style = line > 0 ? SKPaintStyle.Stroke : SKPaintStyle.Fill,
        StrokeWidth = line,
        StrokeJoin = SKStrokeJoin.Round,
        StrokeCap = SKStrokeCap.Round,
    };

    /// <param name="across">How many sides the painter sees from left to right.</param>
    private static byte[] Draw(int width, int height, int across, Action<SKCanvas> draw)
    {
        using var drawn = new SKBitmap(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(drawn);
        canvas.Clear(SKColors.Transparent);
        // Width alone sets the scale for both directions, which keeps circles round: 768 / (4 *
        // 100) = 1.92 for the sheet.
        canvas.Scale(width / (across * Side));
        draw(canvas);

        // Shown small, a picture mixes with its clear pixels; black ones would give it a sooty edge.
        using var picture = new SKBitmap(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        var bytes = picture.GetPixelSpan();
        // Pixels gives colours with the alpha divided out again, row by row, which is the form
        // that the second bitmap holds.
        var pixels = drawn.Pixels;
        for (var i = 0; i < pixels.Length; i++)
        {
            // Only wholly clear pixels change; half-clear ones at a rim keep the colour they were
            // painted in.
            var color = pixels[i].Alpha == 0 ? Shade.WithAlpha(0) : pixels[i];
            (bytes[4 * i], bytes[4 * i + 1], bytes[4 * i + 2], bytes[4 * i + 3]) = (color.Red, color.Green, color.Blue, color.Alpha);
        }

        return Pictures.Encode(picture);
    }
}
