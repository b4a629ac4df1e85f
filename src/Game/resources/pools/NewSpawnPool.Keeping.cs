namespace Meridel;

// What scripts may say about how long things are kept. The pool itself keeps every asset until the scene ends.
public sealed partial class NewSpawnPool
{
    /// <summary>Keys of assets, in lower case.</summary>
    public static readonly HashSet<string> _persistentAssetObjects = [];

    /// <summary>Seconds of game time.</summary>
    public float UnloadLifeTime = 10, maxParticleDespawnTime = 300;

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
}
