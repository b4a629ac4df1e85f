namespace Meridel;

/// <summary>The pictures that the interface loads by name. Each is loaded once, however many images ask for it.</summary>
public static class UISprite
{
    private const string Extension = ".png";
    private const int AsSprite = 0, AsTexture = 1;

    // The keys are names without the extension.
    private static readonly Dictionary<string, Sprite> _cachedSprite = [];
    private static readonly Dictionary<string, List<Action<Sprite?>>> _loadingSprite = []; // with those who wait
    private static readonly HashSet<string> _doNotUnloadSprite = [];

    /// <summary>Answers inside the call when the picture is there, else from a later frame; with null when it cannot be had.</summary>
    /// <param name="type">0 when the bundle holds a sprite, 1 when it holds a texture.</param>
    public static void GetSprite(string spriteName, string? packagePath, Action<Sprite?>? callBack, int type)
    {
        if (callBack is null)
        {
            Repo.LogError("LoadSprite CallBack Is Null");
            return;
        }

        if (_cachedSprite.TryGetValue(spriteName, out var sprite))
            callBack(sprite);
        else if (_loadingSprite.TryGetValue(spriteName, out var waiting))
            waiting.Add(callBack);
        else if (type is AsSprite or AsTexture)
            Load(spriteName, packagePath, callBack, type);
    }

    /// <param name="file">The name with its extension.</param>
    internal static bool IsCached(string file) => _cachedSprite.ContainsKey(KeyOf(file));

    /// <summary>A persistent picture outlives changes of scene.</summary>
    public static void SetSpritePersistent(string? spriteName, bool persistent)
    {
        if (string.IsNullOrEmpty(spriteName))
            return;

        var key = KeyOf(spriteName);
        if (persistent)
            _doNotUnloadSprite.Add(key);
        else
            _doNotUnloadSprite.Remove(key);
    }

    /// <summary>A scene ends: only persistent pictures stay. An image that still shows another one shows nothing from now on.</summary>
    public static void Release()
    {
        // Who waits for such a load still gets its picture; who asks from now on begins a new one.
        foreach (var key in _loadingSprite.Keys)
        {
            if (!_doNotUnloadSprite.Contains(key))
                _loadingSprite.Remove(key);
        }

        foreach (var (key, sprite) in _cachedSprite)
        {
            if (_doNotUnloadSprite.Contains(key))
                continue;

            _cachedSprite.Remove(key);
            sprite.Destroy();
        }
    }

    private static string KeyOf(string file) => file.EndsWith(Extension) ? file[..^Extension.Length] : file;

    private static void Load(string key, string? packagePath, Action<Sprite?> callBack, int type)
    {
        if (ResourceBundleManager.Instance.IsPersistentAssetBundle(packagePath))
            _doNotUnloadSprite.Add(key);

        List<Action<Sprite?>> waiting = [callBack];
        _loadingSprite[key] = waiting;
        var file = key + Extension;
        if (NewPool.UISprite is not { } pool)
            Deliver(key, null, waiting);
        else if (type == AsSprite)
            pool.LoadObject<Sprite>(file, (loaded, _, _) => Deliver(key, loaded as Sprite, waiting), packagePath, null);
        else
            pool.LoadObject<Texture>(file, (loaded, _, _) => Deliver(key, Whole(loaded as Texture), waiting), packagePath, null);
    }

    private static void Deliver(string key, Sprite? sprite, List<Action<Sprite?>> waiting)
    {
        if (_loadingSprite.GetValueOrDefault(key) == waiting)
            _loadingSprite.Remove(key);

        if (sprite is not null)
            _cachedSprite[key] = sprite;
        else if (waiting.Count > 1)
            Repo.LogError("Loading sprite finished, but got null sprite! spriteName :" + key + Extension);

        foreach (var callBack in waiting)
            callBack(sprite);
    }

    private static Sprite? Whole(Texture? texture) => texture is null ? null
        : new Sprite(texture, new(0, 0, texture.Width, texture.Height), new(0.5f, 0.5f)) { Name = "DynamicSprite-" + texture.Name };
}
