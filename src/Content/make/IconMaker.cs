/*
 * Draws three kinds of icons as PNG bytes, each on a fresh transparent bitmap. The recipe leads
 * from the name of an icon to the name of a path, and PathOf turns that path into a shape that
 * fits the picture. Each method then paints background, shadow or discs before the shape, because
 * later paint covers earlier. Colours come from the palette, from the recipe for statuses, or are
 * plain white.
 */
using SkiaSharp;

namespace Meridel.Content;

/// <summary>Draws icons from the paths of recipes/icons.json.</summary>
internal sealed class IconMaker(string recipes, Palette palette)
{
    private const int CardSize = 192, PlainSize = 96, StatusSize = 36;
    /// <summary>
    /// Paths are drawn for a square of 512 units, whatever the size of the picture.
    /// </summary>
    private const float PathSize = 512;

    /// <summary>
    /// Read once, when the maker is built, so a broken recipe shows up before anything is drawn.
    /// </summary>
    private readonly Recipe _recipe = RecipeFile.Read<Recipe>(recipes, "icons");

    public IEnumerable<string> Cards => _recipe.Cards.Keys;
    public IEnumerable<string> Plain => _recipe.Plain.Keys;
    public IEnumerable<string> Statuses => _recipe.Statuses.Keys;

    /// <summary>Cream on a square of dark wood.</summary>
    public byte[] DrawCard(string card)
    {
        using var picture = new SKBitmap(CardSize, CardSize, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        Pictures.DrawWood(canvas, SKRect.Create(CardSize, CardSize), CardSize * 0.14f, palette.ColorOf("bark"), palette.ColorOf("ink"));

        // The margin is 28.8 pixels on each side, which leaves 134.4 for the symbol and gives a
        // scale of 0.2625.
        using var path = PathOf(_recipe.Cards[card], CardSize, CardSize * 0.15f);
        using var shadow = new SKPaint
        {
            Color = SKColors.Black.WithAlpha(120),
            IsAntialias = true,
            MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 3),
        };
        // The shadow is the same path moved 5 pixels down. Restore takes the shift back, or the
        // symbol would move along and hide it.
        canvas.Save();
        canvas.Translate(0, 5);
        canvas.DrawPath(path, shadow);
        canvas.Restore();
        using var paint = new SKPaint { Color = palette.ColorOf("cream"), IsAntialias = true };
        canvas.DrawPath(path, paint);
        return Pictures.Encode(picture);
    }

    /// <summary>White, for the interface to colour.</summary>
    public byte[] DrawPlain(string icon)
    {
        using var picture = new SKBitmap(PlainSize, PlainSize, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        // With no background to keep clear of, 2 pixels of margin are enough.
        using var path = PathOf(_recipe.Plain[icon], PlainSize, 2);
        using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
        canvas.DrawPath(path, paint);
        return Pictures.Encode(picture);
    }

    /// <summary>White on a coloured disc. It is tiny, so its lines are made fatter.</summary>
    public byte[] DrawStatus(string status)
    {
        const float Middle = StatusSize / 2f;
        using var picture = new SKBitmap(StatusSize, StatusSize, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        using var paint = new SKPaint { Color = palette.ColorOf("ink"), IsAntialias = true };
        // The dark disc fills the picture, and the coloured one is 2.5 pixels smaller in radius,
        // so a rim of that width remains.
        canvas.DrawCircle(Middle, Middle, Middle, paint);
        // The colour is written in the recipe as hex digits; Parse throws on anything else.
        paint.Color = SKColor.Parse(_recipe.Statuses[status].Color);
        canvas.DrawCircle(Middle, Middle, Middle - 2.5f, paint);

        using var path = PathOf(_recipe.Statuses[status].Path, StatusSize, 6.5f);
        // The one paint serves all three steps, so the stroke may be set only after the discs. It
        // adds 0.3 pixels on each side of the symbol.
        paint.Color = SKColors.White;
        (paint.Style, paint.StrokeWidth) = (SKPaintStyle.StrokeAndFill, 0.6f);
        canvas.DrawPath(path, paint);
        return Pictures.Encode(picture);
    }

    /// <summary>
    /// Gives a new path on each call, which the caller has to dispose of.
    /// </summary>
    private SKPath PathOf(string name, float size, float margin)
    {
        // A missing name and data that Skia cannot read end in the same exception.
        if (!_recipe.Paths.TryGetValue(name, out var data) || SKPath.ParseSvgPathData(data) is not { } path)
            throw new RecipeException($"there is no path \"{name}\"");

        var scale = (size - 2 * margin) / PathSize;
        // Scales first and shifts second: at size 96 and margin 2, the point 0 goes to 2 and 512
        // goes to 94.
        path.Transform(SKMatrix.CreateScaleTranslation(scale, scale, margin, margin));
        return path;
    }

    /// <summary>
    /// Cards and Plain hold names of Paths, not path data, so several icons can share one drawing.
    /// </summary>
    private sealed record Recipe(
        Dictionary<string, string> Cards, Dictionary<string, string> Plain, Dictionary<string, Status> Statuses,
        Dictionary<string, string> Paths);

    private sealed record Status(string Path, string Color);
}
