namespace Meridel;

/// <summary>
/// The one gate to the game's assets. They lie in bundle files, most in one of their own. Main thread only;
/// loads run as routines of <see cref="Game"/>.
/// </summary>
public sealed partial class ResourceBundleManager
{
    private static ResourceBundleManager? m_iInstance;

    private BundleManifest? _bundleManifest;

    private ResourceBundleManager()
    {
    }

    /// <summary>Made and started at first use. When the start fails, loads wait until another one succeeds.</summary>
    public static ResourceBundleManager Instance
    {
        get
        {
            if (m_iInstance is null)
            {
                m_iInstance = new ResourceBundleManager();
                m_iInstance.TryStartup();
            }

            return m_iInstance;
        }
    }

    /// <summary>For scripts: in an editor it brings in the bundles, which a game always uses.</summary>
    public static bool debug;

    /// <summary>Whoever replaces bundle files sets it to false: the next start reads manifest and fonts again.</summary>
    public static bool Startuped { get; internal set; }

    private bool IsReady => _bundleManifest is not null;

    public void Startup()
    {
        if (!TryStartup())
            throw new InvalidOperationException("Asset Bundle system can not be initialized!");
    }

    /// <summary>On every fixed step.</summary>
    public void Update()
    {
        if (Clock.Now - _currentDirtyAssetCheckPointTime < DIRTY_ASSET_CHECK_POINT_TIME_GAP)
            return;

        _currentDirtyAssetCheckPointTime = Clock.Now;
        CloseIdleBundles();
    }

    /// <summary>The engine closes all files at its end.</summary>
    public void Shutdown() { }

    private bool TryStartup()
    {
        if (Startuped)
            return true;

        if (!LoadAssetBundleManifest())
            return false;

        DynamicUnloadResource = Settings.Get(nameof(DynamicUnloadResource), 0) == 1;
        ReloadPersistentAssetBundlesSetting();
        ReloadFontSetting();
        ReloadFontResource();
        Startuped = true;
        return true;
    }

    private bool LoadAssetBundleManifest()
    {
        var bundle = OpenNow(GetAssetBundleManifestFile());
        if (bundle is null)
        {
            Repo.LogError("Load bundle manifest failed of empty.");
            return false;
        }

        var manifest = (BundleManifest?)bundle.Load("assetbundlemanifest", typeof(BundleManifest));
        bundle.Close();
        if (manifest is null)
        {
            Repo.LogError("Load bundle manifest failed.");
            PathTool.GiveUpInstalledResources(); // it would be the same at every start
            return false;
        }

        _bundleManifest = manifest;
        if (Repo.IsLoad)
            Repo.Log("Load bundle manifest successful.");

        return true;
    }

    /// <summary>All bundles that it needs, also indirectly.</summary>
    private string[] GetDependencies(string bundle) => _bundleManifest?.DependenciesOf(bundle) ?? [];

    /// <summary>For the few small files that nothing can go on without.</summary>
    private static Bundle? OpenNow(string file)
    {
        var path = GetFilePath(file, usedForWww: false);
        return File.Exists(path) ? BundleFiles.Open(path) : null;
    }
}
