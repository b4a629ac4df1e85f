namespace Meridel;

/// <summary>Builds instances of templates below one folder and takes them back.</summary>
public sealed class NewSpawnPool
{
    public NewSpawnPool(string szPoolName) => throw null!;

    public int ActiveCount => throw null!;
    public int PoolCount => throw null!;
    public bool Destroyed => throw null!;

    public void BuildObj(string? szAssetName, ResCallBackHandle? hCB, object? paramObjs) => throw null!;
    public void BuildObj(string? szAssetName, ResCallBackHandle? hCB, object? paramObjs, Vector3 position, Quaternion rotation) => throw null!;
    public void BuildObj(CreateObjectParam param) => throw null!;
    public void BuildPreLoadObj(string? szAssetName, bool loadAsync, bool unloadWhenFinish, ResCallBackHandle? hCB) => throw null!;
    public void LoadObject<T>(string? szAssetName, ResCallBackHandle? hCB, string? packagePath, object? paramObjs) where T : EngineObject => throw null!;
    public void Release(Node? instance, bool asPreloadObject = false) => throw null!;
    public void ClearObj(Node? instance, bool asPreloadObject = false) => throw null!;
    public bool IsPreLoadComplete(string? szAssName) => throw null!;
    public bool HasPreLoadFailed(string? szAssName) => throw null!;
    public bool IsLoadObjectComplete(string? szAssName) => throw null!;
    public Node? GetPrefabObjectByName(string? assetName) => throw null!;
    public void CheckInvalid() => throw null!;
    public void ClearAllDeactiveObjectsInPool() => throw null!;
    public void Destroy() => throw null!;
    public void Init() => throw null!;
}
