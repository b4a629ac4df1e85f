namespace Meridel;

/// <summary>The game's shaders by name.</summary>
public sealed class ResourceShaderManager
{
    public static ResourceShaderManager Instance { get; } = new();

    public Shader? Find(string? strShaderName, bool bIncludeBuitin = false) => throw null!;
    public void Release() => throw null!;
}
