namespace Meridel;

/// <summary>The game's shaders by name. They are loaded once, at the start.</summary>
public sealed class ResourceShaderManager
{
    private readonly Dictionary<string, Shader> m_cShaderCache = [];

    public static ResourceShaderManager Instance { get; } = new();

    /// <summary>False for none, and when there is one of that name: the first stays.</summary>
    public bool Add(Shader? cShader) => cShader is not null && m_cShaderCache.TryAdd(cShader.Name, cShader);

    /// <param name="bIncludeBuitin">Also looks among the engine's own.</param>
    public Shader? Find(string? strShaderName, bool bIncludeBuitin = false)
    {
        if (string.IsNullOrEmpty(strShaderName))
            return null;

        return m_cShaderCache.TryGetValue(strShaderName, out var shader) ? shader
            : bIncludeBuitin ? Assets.BuiltIn<Shader>(strShaderName)
            : null;
    }

    public bool Remove(string? strShaderName) => strShaderName is not null && m_cShaderCache.Remove(strShaderName);

    /// <summary>False when another one has its name.</summary>
    public bool Remove(Shader? cShader) => cShader is not null && Find(cShader.Name) == cShader && m_cShaderCache.Remove(cShader.Name);

    public void Release() => m_cShaderCache.Clear();
}
