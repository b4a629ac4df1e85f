namespace Engine;

using SkiaSharp;
using HbBlob = HarfBuzzSharp.Blob;
using HbFace = HarfBuzzSharp.Face;
using HbFont = HarfBuzzSharp.Font;

/// <summary>The outlines and measures of a typeface. Its numbers are shares of the font size, which runs from ascent to descent.</summary>
public sealed class Font : EngineObject
{
    private readonly SKData _file; // shared by both libraries, which read from it as long as they live
    private readonly HbFont _shaper;

    private Font(string name, SKData file, SKTypeface outlines, HbFont shaper)
    {
        Name = name;
        _file = file;
        Outlines = outlines;
        _shaper = shaper;
    }

    internal SKTypeface Outlines { get; }

    /// <summary>Those that missing glyphs come from, in order of preference.</summary>
    internal static IReadOnlyList<Font> Defaults { get; set; } = [];

    /// <summary>Reads a .ttf or .otf file. Any thread.</summary>
    internal static Font FromFile(string name, byte[] file)
    {
        var data = SKData.CreateCopy(file);
        var outlines = SKTypeface.FromData(data);
        if (outlines is null || outlines.GlyphCount == 0)
            throw new InvalidDataException($"{name} is not a readable font");

        using var blob = new HbBlob(data.Data, (int)data.Size, HarfBuzzSharp.MemoryMode.ReadOnly);
        using var face = new HbFace(blob, 0);
        var shaper = new HbFont(face);
        shaper.SetFunctionsOpenType();
        return new Font(name, data, outlines, shaper);
    }

    /// <summary>Whether this font itself has a glyph for the Unicode character.</summary>
    public bool Has(int character) => character > 0 && _shaper.TryGetNominalGlyph(character, out _);
}
