using SkiaSharp;
using HbBlob = HarfBuzzSharp.Blob;
using HbBuffer = HarfBuzzSharp.Buffer;
using HbFace = HarfBuzzSharp.Face;
using HbFont = HarfBuzzSharp.Font;

namespace Engine;

/// <summary>A typeface: its outlines, and its measures in shares of the em.</summary>
public sealed class Font : EngineObject
{
    // One glyph per character: a text field counts characters, and pairs can be measured one by one.
    private static readonly HarfBuzzSharp.Feature[] Features =
        [new(new HarfBuzzSharp.Tag('l', 'i', 'g', 'a'), 0), new(new HarfBuzzSharp.Tag('c', 'l', 'i', 'g'), 0)];

    private static readonly HbBuffer Buffer = new();

    private readonly SKData _file; // both libraries read from it as long as they live
    private readonly HbFont _shaper;
    private readonly float _unit; // em per unit of the file
    private readonly CharacterGlyph[]?[] _characters = new CharacterGlyph[]?[256]; // by high byte, then low byte
    private readonly Dictionary<int, float> _kerning = [];

    private Font(string name, SKData file, SKTypeface outlines, HbFont shaper, int unitsPerEm)
    {
        Name = name;
        _file = file;
        Outlines = outlines;
        _shaper = shaper;
        _unit = 1f / unitsPerEm;

        shaper.TryGetHorizontalFontExtents(out var extents);
        float ascent = extents.Ascender, height = extents.Ascender - extents.Descender;
        if (height <= 0)
            (ascent, height) = (0.8f * unitsPerEm, unitsPerEm);

        Ascent = ascent / height;
        Em = unitsPerEm / height;
    }

    /// <summary>The default font that has a character, else none.</summary>
    internal static Font? DefaultWith(int character)
    {
        foreach (var font in Project.Current.Fonts)
        {
            if (font.Exists() && font.Has(character))
                return font;
        }

        return null;
    }

    internal SKTypeface Outlines { get; }

    /// <summary>Height above the baseline as a share of the font size, which runs from ascent to descent.</summary>
    internal float Ascent { get; }

    /// <summary>The em as a share of the font size.</summary>
    internal float Em { get; }

    /// <summary>Reads a .ttf or .otf file. Any thread.</summary>
    internal static Font FromFile(string name, byte[] file)
    {
        var data = SKData.CreateCopy(file);
        var outlines = SKTypeface.FromData(data);
        if (outlines is null || outlines.GlyphCount == 0)
            throw new InvalidDataException($"{name} is not a readable font");

        using var blob = new HbBlob(data.Data, (int)data.Size, HarfBuzzSharp.MemoryMode.ReadOnly);
        using var face = new HbFace(blob, 0);
        if (face.GlyphCount == 0)
            throw new InvalidDataException($"{name} is not a readable font");

        var shaper = new HbFont(face);
        shaper.SetFunctionsOpenType();
        return new Font(name, data, outlines, shaper, face.UnitsPerEm);
    }

    /// <summary>Whether this font itself has a glyph for the Unicode character.</summary>
    public bool Has(int character) =>
        character is > 0 and < 0x10000
            ? GlyphOf((char)character).Number != 0
            : character > 0 && _shaper.TryGetNominalGlyph(character, out _);

    /// <summary>The glyph of a character that stands for itself.</summary>
    internal CharacterGlyph GlyphOf(char character)
    {
        var page = _characters[character >> 8] ??= new CharacterGlyph[256];
        ref var entry = ref page[character & 255];
        if (!entry.IsKnown)
        {
            _shaper.TryGetNominalGlyph(character, out var number);
            var advance = number == 0 ? 0 : _shaper.GetHorizontalGlyphAdvance(number) * _unit;
            entry = new CharacterGlyph((ushort)number, advance, true);
        }

        return entry;
    }

    /// <summary>How much farther apart than usual the two characters stand, in ems.</summary>
    internal float Kerning(char left, char right)
    {
        var pair = left << 16 | right;
        if (!_kerning.TryGetValue(pair, out var distance))
        {
            Buffer.ClearContents();
            Buffer.AddUtf16([left, right]);
            Shape();
            foreach (var position in Buffer.GetGlyphPositionSpan())
                distance += position.XAdvance * _unit;

            distance -= GlyphOf(left).Advance + GlyphOf(right).Advance;
            _kerning[pair] = distance;
        }

        return distance;
    }

    /// <summary>Places the glyphs of characters that depend on each other, as marks on a letter.</summary>
    internal void Shape(ReadOnlySpan<char> text, int firstCharacter, GrowingArray<ShapedGlyph> into)
    {
        Buffer.ClearContents();
        Buffer.AddUtf16(text);
        Shape();

        var glyphs = Buffer.GetGlyphInfoSpan();
        var positions = Buffer.GetGlyphPositionSpan();
        for (var i = 0; i < glyphs.Length; i++)
        {
            into.Add() = new ShapedGlyph
            {
                Font = this,
                Number = (ushort)glyphs[i].Codepoint,
                Character = firstCharacter + (int)glyphs[i].Cluster,
                Advance = positions[i].XAdvance * _unit,
                Offset = new Vector2(positions[i].XOffset, positions[i].YOffset) * _unit,
            };
        }
    }

    private void Shape()
    {
        Buffer.GuessSegmentProperties();
        Buffer.Direction = HarfBuzzSharp.Direction.LeftToRight; // Arabic comes in display order
        _shaper.Shape(Buffer, Features);
    }
}

internal readonly record struct CharacterGlyph(ushort Number, float Advance, bool IsKnown);

/// <summary>A glyph of a text, measured in ems.</summary>
internal struct ShapedGlyph
{
    /// <summary>With <see cref="Font"/> null: the hollow box of a character that no font has.</summary>
    public const ushort Box = 1;

    public Font? Font;

    /// <summary>In its font; 0 without a font shows nothing.</summary>
    public ushort Number;

    /// <summary>The first of the characters that it shows, as an index.</summary>
    public int Character;

    /// <summary>To the next glyph.</summary>
    public float Advance;

    /// <summary>What of it is due to the next glyph, and falls away at the end of a line.</summary>
    public float Kerning;
    public Vector2 Offset;
}
