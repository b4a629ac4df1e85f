namespace Engine;

/// <summary>A file with assets.</summary>
public sealed class Bundle : EngineObject
{
    public static Bundle? Open(string file) => throw null!;
    public static Request<Bundle> OpenLater(string file) => throw null!;
    public void Close() => throw null!;
    /// <summary>Full paths, in stored order.</summary>
    public IReadOnlyList<string> AssetNames => throw null!;
    public EngineObject? Load(string name, Type type) => throw null!;
    public Request<EngineObject> LoadLater(string name, Type type) => throw null!;
    public void LoadAll(Type type, List<EngineObject> into) => throw null!;
    public static bool TryReadHash(string file, out UInt128 hash, out long length) => throw null!;
    public static bool Verify(string file) => throw null!;
}
