namespace Engine;

public static class Assets
{
    /// <summary>Collects garbage and frees the graphics memory of what died.</summary>
    public static IWaitable ReleaseUnused() => throw null!;
    /// <summary>An asset of the start bundle.</summary>
    public static T? BuiltIn<T>(string name) where T : EngineObject => throw null!;
}
