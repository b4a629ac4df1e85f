namespace Meridel;

/// <summary>
/// Builds instances of templates, all from one folder, and takes them back for their next use. Answers through a
/// callback: inside the call when the template is there already, else from a later frame.
/// </summary>
public sealed partial class NewSpawnPool(string szPoolName)
{
    public const string PARTICLE_NAME = "Particle";
    public const string NPC_NAME = "Npc";
    public const string BUILD_NAME = "Buildings";
    public const string BULLET_NAME = "Bullet";
    public const string PREFAB_AFFIX_NAME = ".prefab";

    public enum DeviceQuality { High, Medium, Low }

    /// <summary>Goes before the name of every asset.</summary>
    public string AssetPath = "";

    /// <summary>Off: each instance is made anew and destroyed at its release.</summary>
    public bool IsUsePool;

    /// <summary>Templates are decoded on other threads.</summary>
    public bool LoadAsync;

    public int UsedQuality;

    // Spares the steps of a battle from making lower-case keys.
    private readonly Dictionary<string, Template> _PrefabsDict = new(StringComparer.OrdinalIgnoreCase);
    private readonly HashSet<string> _failedPreLoads = new(StringComparer.OrdinalIgnoreCase);
    private readonly HashSet<string> _reportedTemplates = []; // a missing effect is asked for at every hit
    private readonly Dictionary<string, (EngineObject Asset, float LastUse)> _ObjectDict = new(StringComparer.OrdinalIgnoreCase);

    public string poolName => szPoolName;

    /// <summary>Builds at the origin, not turned.</summary>
    public void BuildObj(string? szAssetName, ResCallBackHandle? hCB, object? paramObjs) =>
        BuildObj(szAssetName, hCB, paramObjs, Vector3.Zero, Quaternion.Identity);

    /// <summary>The callback gets the request itself as its parameter.</summary>
    public void BuildObj(CreateObjectParam param) =>
        BuildObj(param.PrefabName, param.Callback, param, param.Position, param.Rotation);

    public void BuildObj(string? szAssetName, ResCallBackHandle? hCB, object? paramObjs, Vector3 position, Quaternion rotation)
    {
        if (string.IsNullOrEmpty(szAssetName))
        {
            Repo.LogError("Build object failed, asset name is null or empty.");
            return;
        }

        if (hCB is null)
        {
            Repo.LogError("Build object failed, callback is null.");
            return;
        }

        if (_PrefabsDict.TryGetValue(szAssetName, out var template))
        {
            Build(template, hCB, paramObjs, position, rotation);
            return;
        }

        var request = Request(szAssetName, hCB, paramObjs);
        request.position = position;
        request.rotation = rotation;
        Load(szAssetName + PREFAB_AFFIX_NAME, typeof(Node), OnLoadPrefabObj, request, LoadAsync);
    }

    /// <summary>Loads a template without building an instance. A failed load is not answered.</summary>
    public void BuildPreLoadObj(string? szAssetName, bool loadAsync, bool unloadWhenFinish, ResCallBackHandle? hCB)
    {
        if (string.IsNullOrEmpty(szAssetName))
            return;

        if (_PrefabsDict.TryGetValue(szAssetName, out var template))
        {
            hCB?.Invoke(template.Prefab, szAssetName, null);
            return;
        }

        _failedPreLoads.Remove(szAssetName);
        var request = Request(szAssetName, hCB, null);
        Load(szAssetName + PREFAB_AFFIX_NAME, typeof(Node), OnLoadPreLoadPrefabObj, request, loadAsync, null, unloadWhenFinish);
    }

    /// <summary>Loads an asset that is used as it is. The pool keeps it.</summary>
    /// <param name="packagePath">The bundle that holds it; none: the one that its path tells.</param>
    public void LoadObject<T>(string? szAssetName, ResCallBackHandle? hCB, string? packagePath, object? paramObjs) where T : EngineObject
    {
        if (string.IsNullOrEmpty(szAssetName))
        {
            if (Repo.IsLog)
                Repo.LogWarning($"Load object failed, asset{szAssetName} is null or empty.");

            return;
        }

        // A picture may be asked for as a texture and as a sprite.
        if (_ObjectDict.TryGetValue(szAssetName, out var kept) && kept.Asset is T && kept.Asset.Exists())
        {
            _ObjectDict[szAssetName] = (kept.Asset, Clock.Now);
            hCB?.Invoke(kept.Asset, paramObjs, null);
            return;
        }

        _failedPreLoads.Remove(szAssetName);
        Load(szAssetName, typeof(T), OnLoadObject, Request(szAssetName, hCB, paramObjs), LoadAsync, packagePath);
    }

    public bool IsPreLoadComplete(string? szAssName) => string.IsNullOrEmpty(szAssName) || _PrefabsDict.ContainsKey(szAssName);

    /// <summary>The last attempt to preload the template, or to load the asset, failed: nobody need wait for it.</summary>
    public bool HasPreLoadFailed(string? szAssName) => szAssName is not null && _failedPreLoads.Contains(szAssName);

    public bool IsLoadObjectComplete(string? szAssName) => string.IsNullOrEmpty(szAssName) || _ObjectDict.ContainsKey(szAssName);

    public Node? GetPrefabObjectByName(string? assetName) =>
        assetName is not null && _PrefabsDict.TryGetValue(assetName, out var template) ? template.Prefab : null;

    /// <summary>No template has variants by quality.</summary>
    public string GetLodAffixByQuality(int quality) => "";

    private HandleParam Request(string name, ResCallBackHandle? done, object? param)
    {
        var request = HandleParam.Create();
        request.AssetName = name.ToLowerInvariant();
        request.CallBackH = done;
        request.ParamObj = param;
        request.PoolLife = _life;
        request.IsFromPool = true;
        return request;
    }

    private void Load(string name, Type type, LoadResObjHandle done, HandleParam request, bool loadAsync,
        string? package = null, bool unloadWhenFinish = true)
    {
        request.IsForTemplate = name.EndsWith(PREFAB_AFFIX_NAME, StringComparison.Ordinal);
        ResourceBundleManager.Instance.LoadResource(
            AssetPath + name, GetLodAffixByQuality(UsedQuality), type, done, request, package, loadAsync, unloadWhenFinish);
    }

    private void OnLoadPrefabObj(EngineObject? prefab, HandleParam? request)
    {
        var name = request!.AssetName;
        var (done, param) = (request.CallBackH!, request.ParamObj);
        var (position, rotation) = (request.position, request.rotation);
        var isLate = IsUsePool && request.PoolLife != _life;
        HandleParam.Delete(request);

        if (prefab is null)
        {
            done(null, param, null);
            if (_reportedTemplates.Add(name))
                Repo.LogErrorFormat("Load prefab failed, asset name: {0}", name);
        }
        else if (isLate)
        {
            // It was meant for the scene before, with which it would have been destroyed.
            done(null, param, null);
        }
        else
        {
            Build(Keep(name, (Node)prefab), done, param, position, rotation);
        }
    }

    private void OnLoadPreLoadPrefabObj(EngineObject? prefab, HandleParam? request)
    {
        var (name, done) = (request!.AssetName, request.CallBackH);
        HandleParam.Delete(request);
        if (prefab is null)
        {
            _failedPreLoads.Add(name);
            _reportedTemplates.Add(name);
            Repo.LogErrorFormat("Preload prefab failed, asset name: {0}", name);
            return;
        }

        Draw.Warm((Node)prefab);
        done?.Invoke(prefab, name, null);
        Keep(name, (Node)prefab);
    }

    private void OnLoadObject(EngineObject? asset, HandleParam? request)
    {
        var (name, done, param) = (request!.AssetName, request.CallBackH, request.ParamObj);
        HandleParam.Delete(request);
        if (asset is not null)
            _ObjectDict[name] = (asset, Clock.Now);
        else
            _failedPreLoads.Add(name);

        done?.Invoke(asset, param, null);
        if (asset is null && Repo.IsLog)
            Repo.LogWarning("Load asset prefab failed, asset name: " + name);
    }

    /// <summary>Several loads of one template may have been under way; the first counts.</summary>
    private Template Keep(string name, Node prefab)
    {
        if (!_PrefabsDict.TryGetValue(name, out var template))
            _PrefabsDict.Add(name, template = new Template(name, prefab));

        return template;
    }
}
