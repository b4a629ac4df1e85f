namespace Engine;

/// <summary>All loaded assets, and those of the start bundle.</summary>
public static class Assets
{
    internal const string StartBundle = "start.bundle";

    internal static Bundle? Start { get; set; }

    /// <summary>Frees the graphics memory of an asset at once. If it is still shown, it comes back in the next frame.</summary>
    public static void Unload(EngineObject asset) => asset.Unload();

    /// <summary>Collects garbage and frees the graphics memory of what died.</summary>
    /// <param name="isThorough">Also gives the system back what that has freed, which takes longer.</param>
    public static IWaitable ReleaseUnused(bool isThorough = false)
    {
        var request = new Request<object>();
        ContentLoop.RunAside(
            () =>
            {
                GC.Collect(GC.MaxGeneration, isThorough ? GCCollectionMode.Aggressive : GCCollectionMode.Default);
                GC.WaitForPendingFinalizers();
                return request;
            },
            (_, _) =>
            {
                OpenBundles.ForgetDead();
                request.Finish(null);
            });
        return request;
    }

    /// <summary>An asset of the start bundle by path, file name or stem; a shader also by the name that it gives itself.</summary>
    public static T? BuiltIn<T>(string name) where T : EngineObject
    {
        if (Start is null || name.Length == 0)
            return null;

        var (path, part) = AssetPath.Split(name);
        var index = Start.Find(path);
        if (index >= 0 && Start.Load(index, typeof(T), part, isSearch: true) is T asset)
            return asset;

        if (typeof(T) != typeof(Shader))
            return null;

        var shaders = new List<EngineObject>();
        Start.LoadAll(typeof(Shader), shaders);
        return shaders.Find(shader => shader.Name == name) as T;
    }
}
