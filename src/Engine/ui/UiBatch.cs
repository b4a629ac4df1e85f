namespace Engine;

/// <summary>Neighbouring shapes with the same texture, material and clip: one item for the graphics card.</summary>
internal struct UiBatch
{
    /// <summary>Null: the interface's own shader, alpha blended, without depth and culling.</summary>
    public Material? Material;

    /// <summary>Shown as "_MainTex" in place of the material's own; null: the material's own.</summary>
    public Texture? Texture;

    /// <summary>
    /// Its alpha cuts the batch, as "_MaskTex". The vertices' Uv2 are its texture coordinates;
    /// what lies outside <see cref="MaskArea"/> is not shown. Null: no mask, Uv2 means nothing.
    /// </summary>
    public Texture? Mask;

    /// <summary>Low corner (x, y) and high corner (z, w) of the mask's picture in texture coordinates.</summary>
    public Vector4 MaskArea;

    /// <summary>Pixels of the target, origin bottom left. Size 0: not clipped.</summary>
    public Rect Clip;

    /// <summary>In the vertices of the layer.</summary>
    public int First, Count;

    /// <summary>Whether this one can be drawn together with the one before it.</summary>
    public readonly bool Continues(in UiBatch last) =>
        Material == last.Material && Texture == last.Texture && Mask == last.Mask && MaskArea == last.MaskArea
        && Clip == last.Clip && First == last.First + last.Count;
}
