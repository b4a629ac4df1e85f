/*
 * Finds out whether the server has a newer version and which files it takes, up to the player's
 * consent. CheckVersion fetches the version file, FetchList the list and its signature, and
 * Compare hands the server's and the installed list to ChooseFiles. EndWithoutFiles and AskPlayer
 * then decide whether the download begins. Steps report through Fail and Finish, whose status Run
 * reads after each one. The order matters: IsSigned needs the version file that CheckVersion has
 * put in the cache.
 */
using System.Collections;
using static Meridel.UpdateFailedReason;
using static Meridel.UpdateStatus;

namespace Meridel;

// What the server offers, and what of it is new here.
public sealed partial class ResourceUpdateManager
{
    /// <summary>
    /// Keyed by path. WhyRefused fills it, and ChooseFiles goes through it on the worker thread, so
    /// it must not change during Compare.
    /// </summary>
    private Dictionary<string, UpdateInfo> m_cServerUpdateInfo = [];

    /// <summary>The resource server; ends with a slash.</summary>
    public string BaseServerUrl
    {
        get;
        // "res\" becomes "res/" and "res/" stays as it is. An empty address stays empty, and
        // CheckVersion then refuses it.
        set => field = value.Length == 0 || value.EndsWith(NAME_CHAR_SLASH) ? value : value.TrimEnd(NAME_CHAR_BACKLASH) + NAME_CHAR_SLASH;
    } = "";

    /// <summary>With the folder of this platform.</summary>
    public string ServerBaseUrl => BaseServerUrl + App.Platform switch
    {
        Platform.Mac => NAME_SERVER_MAC_DATA_DIR,
        Platform.Windows => NAME_SERVER_WINDOWS_DATA_DIR,
        Platform.Ios => NAME_SERVER_IPHONE_DATA_DIR,
        Platform.Android => NAME_SERVER_ANDROID_DATA_DIR,
        _ => "Unsupported",
    } + NAME_STRING_SLASH;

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

        yield return FetchInfo(NAME_VERSION_FILE_NAME, UpdateSettings.LargestVersion, UFR_DOWNLOAD_REVERSION_FAILED,
            "Download server assets version file ok! ", "Download version file failed: ");
        if (HasError)
            yield break;

        LoadAssetsReversionInfo(Cached(NAME_VERSION_FILE_NAME), out var offered);
        if (offered is not { Valid: true })
        {
            Fail(
                UFR_DOWNLOAD_REVERSION_FAILED,
                $"Download version file failed: {ServerBaseUrl}{NAME_VERSION_FILE_NAME} - it has no version");
            yield break;
        }

        // Start sets ServerAppVersion to null, so after it a valid offer gets past here unless a
        // script has set the same version meanwhile.
        if (offered == ServerAppVersion)
        {
            Finish("Client Check assets version again, everything is up to data!");
            yield break;
        }

        ServerAppVersion = offered;
        LogInit("ServerApp Version=" + offered.AppVersion);
        LogInit("Get server assets version ok!");
        LoadAssetsReversionInfo(Find(NAME_VERSION_FILE_NAME), out var installed);
        LocalAppVersion = installed;
        if (installed is not { Valid: true })
        {
            Fail(UFR_PARSE_LOCAL_VERSION_FAILED, "Read local version failed!");
            yield break;
        }

        LogInit("LocalAppVersion=" + installed.AppVersion);
        // An offer older than what is installed ends the run as well, so there is no way back to a
        // lower version.
        if (installed >= offered)
            Finish("Client is the latest version!");
    }

    private IEnumerator FetchList()
    {
        LogInit("NeedUpdate...");
        // Cleared once a newer version is certain; a run that ends in CheckVersion leaves both
        // flags as they were.
        ResourceLoadManager.LuaLoaded = false;
        ResourceBundleManager.Startuped = false;
        CurUpdateStatus = US_DOWNLOAD_UPDATE_INFO;
        LogInit("Server have new version assets, begin to download file list.");
        yield return FetchListFile(NAME_UPDATE_FILE_NAME, UpdateSettings.LargestList);
        if (!HasError && !UpdateSignature.AllowsUnsigned)
            yield return FetchListFile(UpdateSignature.FileName, UpdateSettings.LargestVersion);

        if (!HasError && WhyRefused() is { } why)
            Fail(UFR_DOWNLOAD_UPDATE_INFO_FAILED, $"Update list refused: {why}");
    }

    private IEnumerator Compare()
    {
        CurUpdateStatus = US_COMPARE_UPDATE_INFO;
        var installed = new Dictionary<string, UpdateInfo>();
        // The result can be ignored: without a local list the map is empty, and ChooseFiles looks
        // at the files themselves.
        LoadUpdateFileInfo(Find(NAME_UPDATE_FILE_NAME), ref installed);

        // Fetched first, so that it is here when an earlier run was cut off later.
        var fetched = Cached(NAME_ASSET_BUNDLE_MANIFEST_UPDATE);
        // The cached manifest counts when its MD5 is the one in the server's list. With the old
        // manifest, changed bundles in the cache would not pass UpdateCheck and would be fetched
        // again.
        var isNew = m_cServerUpdateInfo.TryGetValue(NAME_ASSET_BUNDLE_MANIFEST_UPDATE, out var entry)
            && new Md5Calculator().ComputeHash(fetched) is { Length: > 0 } hash && hash == entry.m_strHashString;
        if (LoadManifest(isNew ? fetched : Find(NAME_ASSET_BUNDLE_MANIFEST_UPDATE)) is { } manifest)
        {
            yield return Aside(() => ChooseFiles(installed, new UpdateCheck(manifest)));
            yield break;
        }

        if (Bundle.IsDamaged(OwnFolders.Readable(Find(NAME_ASSET_BUNDLE_MANIFEST_UPDATE))))
            PathTool.GiveUpInstalledResources(); // else it would be the same at every start

        Fail(UFR_LOAD_AB_MANIFEST_OLD_FAILED, "Can not load local asset bundle manifest!");
    }

    /// <summary>
    /// Looks at _new and not at the download list, as files that are already cached must still be
    /// installed. Without Install the old version would stay on record, and the next run would find
    /// the same update again.
    /// </summary>
    private IEnumerator EndWithoutFiles()
    {
        if (_new.Count > 0)
            yield break;

        yield return Install();
        if (!HasError)
            Finish("No files need to download!");
    }

    private IEnumerator AskPlayer()
    {
        if (m_aDownloadFileList.Count == 0)
            yield break;

        switch (App.Network)
        {
            case 0:
                Fail(UFR_NO_NETOWRK_CONNECTION);
                break;
            case 1:
                CurUpdateStatus = US_PRE_DOWNLOAD_UPDATE_FILES_READY_VIA_CARRIER_NETWORK;
                // Waits without a time limit. ConfirmToDownloadAllUpdateFiles moves the status on,
                // and ConfirmNotDownloadOptionalUpdateFiles fails the run, which Run notices after
                // this step.
                while (CurUpdateStatus == US_PRE_DOWNLOAD_UPDATE_FILES_READY_VIA_CARRIER_NETWORK)
                    yield return null;

                break;
        }
    }

    private IEnumerator FetchListFile(string name, long largest) =>
        FetchInfo(name, largest, UFR_DOWNLOAD_UPDATE_INFO_FAILED, "Download update file ok: ", "Download file failed: ");

    // Small files, without which there is no update.
    private IEnumerator FetchInfo(string name, long largest, UpdateFailedReason reason, string whenThere, string whenFailed)
    {
        // Passes no progress callback, so CurDownloadFileProgress does not move for these files. A
        // failure shows in the status, which is why callers test HasError afterwards.
        return ResourceDownloadManager.Instance.Fetch(ServerBaseUrl + name, Cached(name), 1, 1, null, Finished, largest);

        void Finished(string url, string save, string error, bool isThere)
        {
            if (isThere)
            {
                LogInit(whenThere + url);
                return;
            }

            IsDiskFull |= ResourceDownloadManager.Instance.IsDiskFull;
            Fail(reason, $"{whenFailed}{url} - {error}");
        }
    }

    // Reads the list. Nothing of it is used before all of it has passed.
    private string? WhyRefused()
    {
        var list = Cached(NAME_UPDATE_FILE_NAME);
        if (!UpdateSignature.AllowsUnsigned && !IsSigned(list))
            return "its signature is wrong";

        // Text without a single line of five fields gives no entries and is refused here.
        if (!LoadUpdateFileInfo(list, ref m_cServerUpdateInfo) || m_cServerUpdateInfo.Count == 0)
            return "it names no file";

        // One bad path refuses the whole list. "Rec/a" is such a path, as Rec is kept for the
        // player, and so is "123/a", as a folder of digits belongs to a player.
        foreach (var path in m_cServerUpdateInfo.Keys)
        {
            if (!UpdatePath.IsAllowed(PathTool.PersistencePath_RES, path))
                return $"\"{path}\" is no resource";
        }

        return null;
    }

    /// <summary>
    /// Takes the list as raw bytes, before anything is parsed, together with the first line of the
    /// version file. A file that cannot be read throws, and Watch then reports
    /// UFR_DOWNLOAD_UPDATE_INFO_FAILED.
    /// </summary>
    private static bool IsSigned(string list) => UpdateSignature.IsRight(
        File.ReadAllLines(OwnFolders.Readable(Cached(NAME_VERSION_FILE_NAME)))[0],
        File.ReadAllBytes(OwnFolders.Readable(list)),
        File.ReadAllBytes(OwnFolders.Readable(Cached(UpdateSignature.FileName))));

    /// <summary>
    /// Null when the bundle does not open or has no such asset; Compare and Validate both fail the
    /// run then. The manifest is used after its bundle is closed.
    /// </summary>
    private static BundleManifest? LoadManifest(string path)
    {
        if (Bundle.Open(OwnFolders.Readable(path)) is not { } bundle)
            return null;

        var manifest = bundle.Load("assetbundlemanifest", typeof(BundleManifest)) as BundleManifest;
        bundle.Close();
        return manifest;
    }
}
