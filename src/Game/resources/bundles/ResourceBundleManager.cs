using System.Collections;

namespace Meridel;

/// <summary>The one gate to the game's assets, which lie in bundle files.</summary>
public sealed partial class ResourceBundleManager
{
    public const string STR_FOLDER_PLATFORM = "AssetBundle";
    public const string STR_RESOURCE_ASSET_BUNDLE_MANIFEST = "AssetBundle/AssetBundle";
    public const string STR_RESOURCE_POSTNAME = ".bundle";

    /// <summary>Made and started at first use.</summary>
    public static ResourceBundleManager Instance => throw null!;

    /// <summary>Whoever replaces bundle files sets this to false; the next start reads the manifest and the fonts again.</summary>
    public static bool Startuped { get; set; }

    public static string GetPlatformFolder(string subFolder) => throw null!;
    public static string GetAssetBundleManifestFile() => throw null!;
    public static string GetPersistentContentPath(bool usedForWww = true) => throw null!;
    public static string GetStreamingContentPath(bool usedForWww = true) => throw null!;
    public static string GetFilePath(string filename, bool usedForWww = true) => throw null!;
    public static string GetLocalFilePath(string filename) => throw null!;

    public void Startup() => throw null!;
    public void Update() => throw null!;
    public void Shutdown() => throw null!;
    public void LoadResource(string strResourcePath, string? lodAffix, Type iType, LoadResObjHandle? hLoadRes, HandleParam? hParam = null, string? packagePath = null, bool loadAsync = false, bool unloadWhenFinish = true) => throw null!;
    public IEnumerator LoadAssetBundle(string assetBundleName) => throw null!;
    public Bundle? GetAssetBundle(string assetBundleName, bool bForceUnload = false) => throw null!;
    public void LoadFileStream(string strFilePath, TextResCallBackHandle hTcB, object? param = null) => throw null!;
    public byte[] LoadFileStream(string strFilePath) => throw null!;
    public string LoadFileAllText(string strFilePath) => throw null!;
    public void ReloadFontSetting() => throw null!;
    public void ReloadFontResource() => throw null!;

    public bool IsPersistentAssetBundle(string? assetBundleName) => throw null!;
    public void UnloadResource(string strResourcePath, string? packagePath = null) => throw null!;
    public void UnloadAssetBundle(string assetBundleName, bool unloadAllLoadedObjects = false, bool delayedUnload = true, bool forceUnload = false) => throw null!;
    public void ClearAssetsBundle() => throw null!;

    public SceneRequest LoadScene(string scenePath, SceneEventHandler? evtListener, object? param = null, bool unloadWhenFinish = true) => throw null!;
    public void UnloadSceneResource(string scenePath) => throw null!;
    public SceneRequest LoadLoadingScene(string sceneAssetBundleName, string sceneName, SceneEventHandler? loadOkEvent) => throw null!;
    public void AddExtraLoadingSceneAssetBundleNames(string extraAssetBundleName) => throw null!;
    public void ForceUnloadLoadingSceneResource() => throw null!;
    public void PreLoadBundle() => throw null!;
    public IEnumerator PreLoadCompleteBundle(float currentProgress, float loadStride) => throw null!;
    public void PostClearAssetsBundle() => throw null!;
    public IEnumerator PrepareAssetBundle() => throw null!;
}
