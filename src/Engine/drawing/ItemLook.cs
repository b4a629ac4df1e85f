namespace Engine;

/// <summary>A material, and what one item shows in place of the material's own settings.</summary>
/// <param name="BonesPerVertex">0, 1 or 4.</param>
/// <param name="Drawable">Decides about lamps and light map.</param>
/// <param name="Picture">Shown as "_MainTex"; 0 = the material's own.</param>
/// <param name="Mask">Its alpha cuts the picture, as "_MaskTex", under the keyword "MASKED"; 0 = none.</param>
internal readonly record struct ItemLook(
    Material Material, int BonesPerVertex = 0, Drawable? Drawable = null, int Picture = 0, int Mask = 0, Vector4 MaskArea = default)
{
    private static readonly ulong Masked = Shader.KeywordBit("MASKED");

    public int Program => Material.Program(BonesPerVertex, Mask == 0 ? 0 : Masked);
}
