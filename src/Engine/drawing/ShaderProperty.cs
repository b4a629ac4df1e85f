namespace Engine;

internal enum PropertyKind { Number, Vector, Color, Texture }

/// <summary>One "// property:" line of a shader file.</summary>
internal readonly record struct ShaderProperty(int Id, PropertyKind Kind, Vector4 Default, string TextureName = "")
{
    /// <summary>Scale and offset of a texture, as "_MainTex_Area".</summary>
    public int AreaId { get; } = Kind == PropertyKind.Texture ? Shader.Id(Shader.NameOf(Id) + "_Area") : 0;

    public Texture DefaultTexture => TextureName switch
    {
        "black" => Texture.Black,
        "flat" => Texture.Flat,
        _ => Texture.White,
    };
}
