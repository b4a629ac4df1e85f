using System.Collections;
using static Meridel.UpdateFailedReason;
using static Meridel.UpdateStatus;

namespace Meridel;

/// <summary>
/// Brings the resource folder up to the version that the server offers. A run that fails or is cut off leaves the old
/// resources in use, and what it has fetched to the next one.
/// </summary>
public sealed partial class ResourceUpdateManager
{
    public const string NAME_VERSION_FILE_NAME = VersionFile.Name;
    public const string NAME_UPDATE_FILE_NAME = "update.assets";
    public const string NAME_SERVER_IPHONE_DATA_DIR = "iOS";
    public const string NAME_SERVER_ANDROID_DATA_DIR = "Android";
    public const string NAME_SERVER_WINDOWS_DATA_DIR = "Windows";
    public const string NAME_SERVER_MAC_DATA_DIR = "MacOSX";
    public const string NAME_LOCAL_CACHE_DATA_DIR = "ResourcesUpdate";
    public const string NAME_ASSET_BUNDLE_MANIFEST = "AssetBundle";
    public const string NAME_ASSET_BUNDLE_MANIFEST_UPDATE = "AssetBundle/AssetBundle";

    // Scripts put paths and addresses together with these.
    public const string NAME_TWO_PARAM_FORMAT = "{0}{1}", NAME_STRING_SLASH = "/", NAME_STRING_BACKLASH = "\\";
    public const char NAME_CHAR_SLASH = '/', NAME_CHAR_BACKLASH = '\\';

    private Action? m_cResourcesPrepareAction, m_cUpdateContentReadyAction;
    private Routine? _run;
    private UpdateFailedReason _ifItBreaks;

    public static ResourceUpdateManager Instance { get; } = new();

    public UpdateStatus CurUpdateStatus { get; private set; }
    public UpdateFailedReason CurFailedReason { get; private set; }
    public bool IsFinished => CurUpdateStatus == US_UPDATE_OK;
    public bool HasError => CurUpdateStatus == US_UPDATE_FAILED;

    /// <summary>The run has failed for lack of room: whoever makes some can try again.</summary>
    internal bool IsDiskFull { get; private set; }

    /// <summary>Set by the update screen, whose listener is called before.</summary>
    public bool IsResourcesPrepared { get; set; }

    /// <summary>For scripts.</summary>
    public string UpdateContentLoadPath { get; set; } = "";

    // With what the player is told when a step breaks.
    private (Func<IEnumerator> Step, UpdateFailedReason IfItBreaks)[] Steps =>
    [
        (CheckVersion, UFR_DOWNLOAD_REVERSION_FAILED),
        (FetchList, UFR_DOWNLOAD_UPDATE_INFO_FAILED),
        (Compare, UFR_LOAD_AB_MANIFEST_OLD_FAILED),
        (EndWithoutFiles, UFR_SAVE_UPDATE_INFO_FAILED),
        (AskPlayer, UFR_DOWNLOAD_FILE_LIST_FAILED),
        (FetchFiles, UFR_DOWNLOAD_FILE_LIST_FAILED),
        (CopyFiles, UFR_SAVE_UPDATE_INFO_FAILED),
        (UnpackFiles, UFR_DECOMPRESS_FILE_LIST_FAILED),
        (Validate, UFR_VALIDATE_FILE_LIST_FAILED),
        (Install, UFR_SAVE_UPDATE_INFO_FAILED),
        (DeleteCache, UFR_DELETE_CACHE_DIR_FAILED),
    ];

    public void AddPrepareResourceListener(Action? listener) => m_cResourcesPrepareAction += listener;
    public void RemovePrepareResourceListener(Action? listener) => m_cResourcesPrepareAction -= listener;
    public void StartPrepareResource() => m_cResourcesPrepareAction?.Invoke();

    // Scripts may add themselves; nothing ever calls them.
    public void AddUpdateContentReadyListener(Action? listener) => m_cUpdateContentReadyAction += listener;
    public void RemoveUpdateContentReadyListener(Action? listener) => m_cUpdateContentReadyAction -= listener;

    /// <summary>Forgets the last run.</summary>
    public void Start()
    {
        _run?.Stop();
        ForgetFiles();
        BaseServerUrl = "";
        LocalAppVersion = ServerAppVersion = null;
        CurFailedReason = UFR_INVALID;
        CurUpdateStatus = US_INVALID;
        IsDiskFull = false;
    }

    /// <summary>Begins a run, which ends as finished or with an error.</summary>
    public void StartCheckAssetsVersion()
    {
        if (!ApplicationStatus.ApllicationIsLink())
        {
            Fail(UFR_NO_NETOWRK_CONNECTION);
            return;
        }

        BaseServerUrl = XNRMessageControl.ServerList.SrcVerPath ?? "";
        CurUpdateStatus = US_CHECK_REVERSION;
        _run = Game.Instance!.Run(Run());
        Game.Instance.Run(Watch(_run));
    }

    /// <summary>The player agrees to the download.</summary>
    public void ConfirmToDownloadAllUpdateFiles()
    {
        if (CurUpdateStatus is >= US_PRE_DOWNLOAD_UPDATE_FILES_OPTIONAL_VIA_CARRIER_NETWORK and <= US_PRE_DOWNLOAD_UPDATE_FILES_READY)
            CurUpdateStatus = US_DOWNLOAD_FILE_LIST;
        else
            Fail(UFR_DOWNLOAD_FILE_LIST_FAILED, "You can only download update file via version check!");
    }

    /// <summary>Only an optional update can be declined, and there are none.</summary>
    public void ConfirmNotDownloadOptionalUpdateFiles() =>
        Fail(UFR_DOWNLOAD_FILE_LIST_FAILED, "You can only download update file via version check!");

    public void Release()
    {
        ForgetFiles();
        m_cResourcesPrepareAction = null;
    }

    private IEnumerator Run()
    {
        foreach (var (step, ifItBreaks) in Steps)
        {
            _ifItBreaks = ifItBreaks;
            yield return step();
            if (IsFinished || HasError)
                yield break;
        }
    }

    private IEnumerator Watch(Routine run)
    {
        yield return run;
        if (run.Error is null)
            yield break;

        IsDiskFull |= StoredFile.IsDiskFull(run.Error);
        Fail(_ifItBreaks);
    }

    private void Fail(UpdateFailedReason reason, string error = "")
    {
        Repo.LogError(error);
        CurFailedReason = reason;
        CurUpdateStatus = US_UPDATE_FAILED;
    }

    private void Finish(string line)
    {
        LogInit(line);
        CurUpdateStatus = US_UPDATE_OK;
    }

    /// <summary>Works on another thread while the frames go on.</summary>
    private static IEnumerator Aside(Action work)
    {
        var task = Task.Run(work);
        try
        {
            while (!task.IsCompleted)
                yield return null;
        }
        finally
        {
            Task.WaitAny(task); // when the run is stopped, so that the next one meets nobody
        }

        task.GetAwaiter().GetResult();
    }

    private static void LogInit(string line)
    {
        if (Repo.IsInit)
            Repo.Log(line);
    }
}
