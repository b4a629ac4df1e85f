namespace Meridel;

/// <summary>Names the engine's shaders that the game uses.</summary>
public sealed class ShaderList : Component
{
    public string[] m_shaderNames = [];
}
