using SkiaSharp;

namespace Meridel.Content;

/// <summary>
/// One small picture colours every model: a mesh only picks a cell. Cells are lighter at their upper edge, so that
/// large faces look painted.
/// </summary>
internal sealed class Palette
{
    private const int Columns = 4, CellSize = 32;

    // Away from the edges, where neighbours bleed in.
    private const float Margin = 0.15f;

    private readonly KeyValuePair<string, string>[] _cells;

    public Palette(string recipes)
    {
        _cells = [.. RecipeFile.Read<OrderedDictionary<string, string>>(recipes, "palette")];
        if (_cells.Length > Columns * Columns)
            throw new RecipeException($"the palette has {_cells.Length} colours, and room for {Columns * Columns}");

        foreach (var (name, color) in _cells)
        {
            if (!SKColor.TryParse(color, out _))
                throw new RecipeException($"the palette's {name}: \"{color}\" is no colour such as \"#7fb25a\"");
        }
    }

    public SKColor ColorOf(string name) => SKColor.Parse(_cells[IndexOf(name)].Value);

    /// <summary>Texture coordinates, from (0, 0) at the upper left, for a point at that share of a shape's height.</summary>
    public Vector2 Place(string color, float height)
    {
        var (row, column) = Math.DivRem(IndexOf(color), Columns);
        return new Vector2(column + 0.5f, row + 1 - float.Lerp(Margin, 1 - Margin, height)) / Columns;
    }

    public byte[] Draw()
    {
        using var picture = new SKBitmap(Columns * CellSize, Columns * CellSize, SKColorType.Rgba8888, SKAlphaType.Opaque);
        for (var i = 0; i < _cells.Length; i++)
        {
            var (row, column) = Math.DivRem(i, Columns);
            SKColor.Parse(_cells[i].Value).ToHsv(out var hue, out var saturation, out var value);
            for (var y = 0; y < CellSize; y++)
            {
                // Shaders know the side colour by its exact value.
                var light = _cells[i].Key == "side" ? 1 : 1.07f - 0.2f * y / (CellSize - 1);
                var color = SKColor.FromHsv(hue, saturation * (2 - light), MathF.Min(value * light, 100));
                for (var x = 0; x < CellSize; x++)
                    picture.SetPixel(column * CellSize + x, row * CellSize + y, color);
            }
        }

        return Pictures.Encode(picture);
    }

    private int IndexOf(string name)
    {
        var index = Array.FindIndex(_cells, cell => cell.Key == name);
        return index >= 0 ? index : throw new RecipeException($"there is no colour \"{name}\"");
    }
}
