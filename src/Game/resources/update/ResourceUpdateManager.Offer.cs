using System.Collections;
using static Meridel.UpdateFailedReason;
using static Meridel.UpdateStatus;

namespace Meridel;

// What the server offers, and what of it is new here.
public sealed partial class ResourceUpdateManager
{
    private const long LargestVersion = 4 << 10, LargestList = 16 << 20;

    private Dictionary<string, UpdateInfo> m_cServerUpdateInfo = [];

    /// <summary>The resource server; ends with a slash.</summary>
    public string BaseServerUrl
    {
        get;
        set => field = value.Length == 0 || value.EndsWith('/') ? value : value.TrimEnd('\\') + '/';
    } = "";

    /// <summary>With the folder of this platform.</summary>
    public string ServerBaseUrl => BaseServerUrl + App.Platform switch
    {
        Platform.Mac => "MacOSX/",
        Platform.Windows => "Windows/",
        Platform.Ios => "iOS/",
        Platform.Android => "Android/",
        _ => "Unsupported/",
    };

    public ClientVersion? LocalAppVersion { get; private set; }

    /// <summary>A script that sets it to what the server offers declines the update.</summary>
    public ClientVersion? ServerAppVersion { get; set; }

    private IEnumerator CheckVersion()
    {
        CurUpdateStatus = US_CHECK_REVERSION_POST_UPDATE;

        // A file address would bring in whatever lies on this machine.
        if (!BaseServerUrl.StartsWith("http", StringComparison.OrdinalIgnoreCase))
        {
            Fail(UFR_DOWNLOAD_REVERSION_FAILED, $"Download version file failed: {BaseServerUrl} - no web address");
            yield break;
        }

        yield return FetchInfo(NAME_VERSION_FILE_NAME, LargestVersion, UFR_DOWNLOAD_REVERSION_FAILED, "Download version file failed");
        if (HasError)
            yield break;

        LoadAssetsReversionInfo(Cached(NAME_VERSION_FILE_NAME), out var offered);
        if (offered is not { Valid: true })
        {
            Fail(UFR_DOWNLOAD_REVERSION_FAILED, $"Download version file failed: {ServerBaseUrl}{NAME_VERSION_FILE_NAME} - it has no version");
            yield break;
        }

        if (offered == ServerAppVersion)
        {
            Finish("Client Check assets version again, everything is up to data!");
            yield break;
        }

        ServerAppVersion = offered;
        LoadAssetsReversionInfo(Find(NAME_VERSION_FILE_NAME), out var installed);
        LocalAppVersion = installed;
        if (installed is not { Valid: true })
        {
            Fail(UFR_PARSE_LOCAL_VERSION_FAILED, "Read local version failed!");
            yield break;
        }

        LogInit($"ServerApp Version={offered.AppVersion} LocalAppVersion={installed.AppVersion}");
        if (installed >= offered)
            Finish("Client is the latest version!");
    }

    private IEnumerator FetchList()
    {
        LogInit("NeedUpdate...");
        ResourceLoadManager.LuaLoaded = false;
        ResourceBundleManager.Startuped = false;
        CurUpdateStatus = US_DOWNLOAD_UPDATE_INFO;
        yield return FetchInfo(NAME_UPDATE_FILE_NAME, LargestList, UFR_DOWNLOAD_UPDATE_INFO_FAILED, "Download file failed");
        if (!HasError && !UpdateSignature.AllowsUnsigned)
            yield return FetchInfo(UpdateSignature.FileName, LargestVersion, UFR_DOWNLOAD_UPDATE_INFO_FAILED, "Download file failed");

        if (!HasError && WhyRefused() is { } why)
            Fail(UFR_DOWNLOAD_UPDATE_INFO_FAILED, $"Update list refused: {why}");
    }

    private IEnumerator Compare()
    {
        CurUpdateStatus = US_COMPARE_UPDATE_INFO;
        var installed = new Dictionary<string, UpdateInfo>();
        LoadUpdateFileInfo(Find(NAME_UPDATE_FILE_NAME), ref installed);

        // Fetched first, so that it is here when an earlier run was cut off later.
        var fetched = Cached(NAME_ASSET_BUNDLE_MANIFEST_UPDATE);
        var isNew = m_cServerUpdateInfo.TryGetValue(NAME_ASSET_BUNDLE_MANIFEST_UPDATE, out var entry)
            && new Md5Calculator().ComputeHash(fetched) is { Length: > 0 } hash && hash == entry.m_strHashString;
        if (LoadManifest(isNew ? fetched : Find(NAME_ASSET_BUNDLE_MANIFEST_UPDATE)) is { } manifest)
            yield return Aside(() => ChooseFiles(installed, new UpdateCheck(manifest)));
        else
            Fail(UFR_LOAD_AB_MANIFEST_OLD_FAILED, "Can not load local asset bundle manifest!");
    }

    private IEnumerator AskPlayer()
    {
        if (_toFetch.Count == 0)
            yield break;

        switch (App.Network)
        {
            case 0:
                Fail(UFR_NO_NETOWRK_CONNECTION);
                break;
            case 1:
                CurUpdateStatus = US_PRE_DOWNLOAD_UPDATE_FILES_READY_VIA_CARRIER_NETWORK;
                while (CurUpdateStatus == US_PRE_DOWNLOAD_UPDATE_FILES_READY_VIA_CARRIER_NETWORK)
                    yield return null;

                break;
        }
    }

    // Small files, without which there is no update.
    private IEnumerator FetchInfo(string name, long largest, UpdateFailedReason reason, string whenFailed)
    {
        return ResourceDownloadManager.Instance.Fetch(ServerBaseUrl + name, Cached(name), 1, 1, null, Finished, largest);

        void Finished(string url, string save, string error, bool isThere)
        {
            if (isThere)
                LogInit($"Download ok: {url}");
            else
                Fail(reason, $"{whenFailed}: {url} - {error}");
        }
    }

    // Reads the list. Nothing of it is used before all of it has passed.
    private string? WhyRefused()
    {
        var list = Cached(NAME_UPDATE_FILE_NAME);
        if (!UpdateSignature.AllowsUnsigned && !UpdateSignature.IsRight(
            File.ReadAllLines(Cached(NAME_VERSION_FILE_NAME))[0], File.ReadAllBytes(list), File.ReadAllBytes(Cached(UpdateSignature.FileName))))
            return "its signature is wrong";

        if (!LoadUpdateFileInfo(list, ref m_cServerUpdateInfo) || m_cServerUpdateInfo.Count == 0)
            return "it names no file";

        foreach (var path in m_cServerUpdateInfo.Keys)
        {
            if (!UpdatePath.IsAllowed(PathTool.PersistencePath_RES, path))
                return $"\"{path}\" is no resource";
        }

        return null;
    }

    private static BundleManifest? LoadManifest(string path)
    {
        if (Bundle.Open(path) is not { } bundle)
            return null;

        var manifest = bundle.Load("assetbundlemanifest", typeof(BundleManifest)) as BundleManifest;
        bundle.Close();
        return manifest;
    }
}
