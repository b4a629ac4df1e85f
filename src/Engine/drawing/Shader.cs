namespace Engine;

public sealed class Shader : EngineObject
{
    public bool IsSupported => throw null!;
    public bool Has(int property) => throw null!;
    public new static int Id(string property) => throw null!;
    public static string NameOf(int property) => throw null!;
    public static void SetGlobal(string keyword, bool on) => throw null!;
}
