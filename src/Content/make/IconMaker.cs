using System.Text.Json;
using SkiaSharp;

namespace Meridel.Content;

/// <summary>Draws icons from the paths of recipes/icons.json.</summary>
internal sealed class IconMaker
{
    private const int CardSize = 192, PlainSize = 96;
    private const float PathSize = 512;

    private readonly Palette _palette;
    private readonly Dictionary<string, string> _cards, _plain, _paths;

    public IconMaker(string recipes, Palette palette)
    {
        _palette = palette;
        using var file = JsonDocument.Parse(File.ReadAllText(Path.Combine(recipes, "icons.json")), new() { CommentHandling = JsonCommentHandling.Skip });
        Dictionary<string, string> Read(string key) =>
            file.RootElement.GetProperty(key).EnumerateObject().ToDictionary(entry => entry.Name, entry => entry.Value.GetString()!);
        (_cards, _plain, _paths) = (Read("cards"), Read("plain"), Read("paths"));
    }

    public IEnumerable<string> Cards => _cards.Keys;
    public IEnumerable<string> Plain => _plain.Keys;

    /// <summary>Cream on a square of dark wood.</summary>
    public byte[] DrawCard(string card)
    {
        using var picture = new SKBitmap(CardSize, CardSize, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        Pictures.DrawWood(canvas, SKRect.Create(CardSize, CardSize), CardSize * 0.14f, _palette.ColorOf("bark"), _palette.ColorOf("ink"));

        using var path = PathOf(_cards[card], CardSize, CardSize * 0.15f);
        using var shadow = new SKPaint { Color = SKColors.Black.WithAlpha(120), IsAntialias = true, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 3) };
        canvas.Save();
        canvas.Translate(0, 5);
        canvas.DrawPath(path, shadow);
        canvas.Restore();
        using var paint = new SKPaint { Color = _palette.ColorOf("cream"), IsAntialias = true };
        canvas.DrawPath(path, paint);
        return Pictures.Encode(picture);
    }

    /// <summary>White, for the interface to colour.</summary>
    public byte[] DrawPlain(string icon)
    {
        using var picture = new SKBitmap(PlainSize, PlainSize, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        using var path = PathOf(_plain[icon], PlainSize, 2);
        using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
        canvas.DrawPath(path, paint);
        return Pictures.Encode(picture);
    }

    private SKPath PathOf(string name, float size, float margin)
    {
        if (!_paths.TryGetValue(name, out var data) || SKPath.ParseSvgPathData(data) is not { } path)
            throw new RecipeException($"there is no path \"{name}\"");

        var scale = (size - 2 * margin) / PathSize;
        path.Transform(SKMatrix.CreateScaleTranslation(scale, scale, margin, margin));
        return path;
    }
}
