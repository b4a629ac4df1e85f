namespace Engine;

/// <summary>Cuts what lies below by the picture on its node, stretched over the rectangle. Of several, the innermost counts.</summary>
public sealed class PictureMask : Component
{
    private static int _lastStamp;

    private (Texture?, Vector4, Matrix4x4) _seen;

    /// <summary>Differs whenever the picture or its place does, among all masks.</summary>
    internal int Stamp { get; private set; }

    internal void Look(Texture? texture, Vector4 area, in Matrix4x4 toMask)
    {
        var now = (texture, area, toMask);
        if (now == _seen)
            return;

        _seen = now;
        Stamp = ++_lastStamp;
    }
}
