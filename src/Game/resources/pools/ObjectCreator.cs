namespace Meridel;

/// <summary>Through this scripts reach the pools.</summary>
public static class ObjectCreator
{
    /// <param name="type">0 a panel, 1 an effect in the interface, 2 a unit's model in it.</param>
    public static void Create(CreateObjectParam param, int type)
    {
        if (string.IsNullOrEmpty(param.PrefabName))
            return;

        var pool = type switch { 0 => NewPool.UI, 1 => NewPool.UIEffect, 2 => NewPool.UIModel, _ => null };
        pool?.BuildObj(param);
    }

    /// <summary>By asset type: 0 a stage map, 1 a sound, 2 a set of sounds. The callback gets a list with the name.</summary>
    public static void LoadAsset(CreateAssetObjectParam param)
    {
        switch (param.assetType)
        {
            case 0: Load<MapLib>(NewPool.StageMap, param); break;
            case 1: Load<Sound>(NewPool.Audio, param); break;
            case 2: Load<AudioData>(NewPool.AudioData, param); break;
            default: Repo.LogError("AssetType is Error"); break;
        }
    }

    /// <summary>By asset type: 0 a panel, 1 an effect in the interface.</summary>
    public static void PreLoad(CreateObjectParam param)
    {
        var pool = param.assetType switch { 0 => NewPool.UI, 1 => NewPool.UIEffect, _ => null };
        pool?.BuildPreLoadObj(param.PrefabName, loadAsync: true, unloadWhenFinish: true, param.Callback);
    }

    public static void AddExtraLoadingSceneAssetBundleNames(string extraAssetBundleName) =>
        ResourceBundleManager.Instance.AddExtraLoadingSceneAssetBundleNames(extraAssetBundleName);

    /// <summary>A picture that stays when the scene changes.</summary>
    public static void SetUiSpritePersistent(string spriteName, bool persistent) => UISprite.SetSpritePersistent(spriteName, persistent);

    private static void Load<T>(NewSpawnPool? pool, CreateAssetObjectParam param) where T : EngineObject =>
        pool?.LoadObject<T>(param.PrefabName, param.Callback, param.packPath, new List<string> { param.PrefabName });
}
