namespace Meridel;

// How long templates and assets are kept: until the scene ends, unless the machine has so little memory that it tracks
// its assets.
public sealed partial class NewSpawnPool
{
    /// <summary>Keys of assets, in lower case.</summary>
    public static readonly HashSet<string> _persistentAssetObjects = [];

    /// <summary>Seconds of game time after which an unused template or asset is dropped, where assets are tracked.</summary>
    public float UnloadLifeTime = 10;

    /// <summary>For scripts.</summary>
    public float maxParticleDespawnTime = 300;

    public bool logMessages;

    /// <summary>A holder that a script has given the pool.</summary>
    public Node? group { get; set; }

    /// <summary>Setting it, to whatever, lets the holder survive changes of scene.</summary>
    public bool keepOnLoad
    {
        get;
        set
        {
            field = value;
            group.OrNull()?.KeepAcrossScenes();
        }
    } = true;

    public bool IsPersistentAssetObjectName(string? assetObjectName) =>
        !string.IsNullOrEmpty(assetObjectName) && _persistentAssetObjects.Contains(assetObjectName);

    /// <summary>An effect with a sound of its own.</summary>
    public bool IsPersistentAssetObject(EngineObject? assetObject) =>
        szPoolName == PARTICLE_NAME && assetObject is Node node && node.Exists() && node.Get<SoundSource>() is not null;

    /// <summary>A template that was only loaded ahead still waits for its first use.</summary>
    private void DropUnused()
    {
        if (!IsUsePool || !ResourceBundleManager.Instance.DynamicUnloadResource)
            return;

        var now = Clock.Now;
        foreach (var instance in _Objects.Values)
            instance.Template.LastUse = now;

        foreach (var (name, template) in _PrefabsDict)
        {
            if (template.FreeStack.Count > 0)
                template.LastUse = now;
            else if (HasExpired(name, template.Prefab, template.LastUse) && _PrefabsDict.Remove(name))
                ResourceBundleManager.Instance.UnloadAssetObjects(template.Prefab.Id);
        }

        foreach (var (name, (asset, lastUse)) in _ObjectDict)
        {
            if (HasExpired(name, asset, lastUse) && _ObjectDict.Remove(name))
                ResourceBundleManager.Instance.UnloadAssetObjects(asset.Id);
        }
    }

    private bool HasExpired(string key, EngineObject asset, float? lastUse) =>
        Clock.Now - lastUse > UnloadLifeTime && !IsPersistentAssetObjectName(key) && !IsPersistentAssetObject(asset);
}
