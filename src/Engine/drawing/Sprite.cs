namespace Engine;

/// <summary>A part of a texture, for the interface.</summary>
public sealed class Sprite : EngineObject
{
    public Sprite(Texture texture, Rect area, Vector2 pivot, float pixelsPerUnit = 100, Vector4 border = default)
    {
        Texture = texture;
        Area = area;
        Pivot = pivot;
        PixelsPerUnit = pixelsPerUnit;
        Border = border;
    }

    public Texture Texture { get; }
    /// <summary>In pixels of the texture, origin bottom left.</summary>
    public Rect Area { get; }
    /// <summary>For scripts: a picture turns around the pivot of its own rectangle.</summary>
    public Vector2 Pivot { get; }
    internal float PixelsPerUnit { get; }
    /// <summary>Left, bottom, right, top, in pixels.</summary>
    internal Vector4 Border { get; }

    internal override void Unload() => Texture.Unload();
}
