namespace Engine;

public sealed class Material : EngineObject
{
    public Material(Shader shader) => throw null!;
    public Material(Material copy) => throw null!;
    public Shader Shader { get => throw null!; set => throw null!; }
    /// <summary>"_MainTex".</summary>
    public Texture? MainTexture { get => throw null!; set => throw null!; }
    public void Set(int property, float value) => throw null!;
    public void Set(int property, Vector4 value) => throw null!;
    public void Set(int property, Color value) => throw null!;
    public void Set(int property, Texture? value) => throw null!;
    public Vector4 Get(int property) => throw null!;
    public Texture? GetTexture(int property) => throw null!;
    public void SetArea(int property, Vector2 scale, Vector2 offset) => throw null!;
    public Vector4 GetArea(int property) => throw null!;
    public void SetKeyword(string keyword, bool on) => throw null!;
    /// <summary>Takes all but the shader.</summary>
    public void CopyFrom(Material other) => throw null!;
}
