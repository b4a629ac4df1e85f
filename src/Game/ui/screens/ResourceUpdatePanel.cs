/*
 * Polls ResourceUpdateManager once a frame and turns its state into a tip, a progress bar and
 * counts. EveryFrame moves the bar through ProgressView, then CheckUpdateResource compares the
 * status with the last one seen. A change runs Begin once, for the opening text and the questions
 * to the player; Continue then runs every frame, for the numbers that grow. BeginningOf is the
 * table that Begin reads. On creation the panel registers itself as Instance and in StartScreens,
 * and listens for the manager's call to mark the resources as prepared.
 */
using static Meridel.UpdateStatus;

namespace Meridel;

/// <summary>Shows how the update goes on. It asks the player what the update wants to know.</summary>
public sealed partial class ResourceUpdatePanel : Component, IStartScreen, IEveryFrame
{
    public bool smoothMode;
    public UILabel? _progressText, _progressTip;

    /// <summary>What is done and what there is to do, as sizes or counts.</summary>
    public UILabel? _progressTextDownloadSize;
    public Slider? _progressBar;

    private ProgressView _view = null!;
    private UpdateStatus m_eUpdateStatus; // the last one seen

    public static ResourceUpdatePanel? Instance { get; private set; }

    private static ResourceUpdateManager Work => ResourceUpdateManager.Instance;

    bool IStartScreen.IsShown => Node.ActiveInTree;

    protected override void OnCreated()
    {
        Instance = this;
        StartScreens.Update = this;
        Work.AddPrepareResourceListener(StartLoadDialogResource);
        // The lambda reads smoothMode at each call, so a later change of the field still takes
        // effect. By the formula the speed is 30 * (x - x * x) of the way a second, at most 7.5
        // when x is 0.5. Exactly 1 is written "100%", while 0.5 becomes "50.0%".
        _view = new ProgressView(
            _progressText, _progressTip, _progressBar,
            new UISmoothProgress.QuadraticFormulaParameter(speedScale: 1, formulaA: 30),
            () => smoothMode,
            value => value == 1 ? "100%" : $"{value * 100:0.0}%");
    }

    protected override void OnStarted()
    {
        ReadTexts();
        _view.ArrangeForLanguage();
    }

    protected override void OnDestroyed()
    {
        Work.RemovePrepareResourceListener(StartLoadDialogResource);
        // A newer panel may have taken both places, and clearing them would cut it off. The
        // listener belongs to this panel alone, so it is removed in either case.
        if (Instance != this)
            return;

        Instance = null;
        StartScreens.Update = null;
    }

    // The bar first: a step that counts writes its own percentage.
    void IEveryFrame.EveryFrame()
    {
        _view.Move();
        CheckUpdateResource();
    }

    public void Show(bool show) => Node.Active = show;

    /// <summary>The start waits for it before the update begins.</summary>
    public void StartLoadDialogResource() => Work.IsResourcesPrepared = true;

    /// <summary>The bar stands at the last value set.</summary>
    public bool ProgressReached() => _view.IsReached;

    /// <summary>From 0 to 1.</summary>
    public void SetProgress(float progress) => _view.SetProgress(progress);

    /// <summary>
    /// Hides the size label, which SetProgressDownloadSizeTip turns on again through Write; a
    /// counting step thus gets it back in the same frame in which its Begin hid it.
    /// </summary>
    public void SetProgressTip(string tip, bool showProgress)
    {
        Write(_progressTip, tip);
        _progressText?.Node.Active = showProgress;
        _progressTextDownloadSize?.Node.Active = false;
    }

    public void SetProgressDownloadSizeTip(string strFirstTips, string strSecondTips, string strThirdTips)
    {
        Write(_progressTip, strFirstTips);
        Write(_progressTextDownloadSize, strSecondTips);
        Write(_progressText, strThirdTips);
    }

    /// <summary>Every frame: shows where the update stands.</summary>
    public void CheckUpdateResource()
    {
        var status = Work.CurUpdateStatus;
        if (status != m_eUpdateStatus)
        {
            // Stored before Begin, so a Begin that throws or leads back here is not repeated for
            // the same status.
            m_eUpdateStatus = status;
            Begin(status);
        }

        Continue(status);
    }

    // Text, whether the percentage shows, and where the bar goes.
    private static (int Text, bool ShowsProgress, float Progress)? BeginningOf(UpdateStatus status) => status switch
    {
        US_CHECK_REVERSION => (BuiltInText.CheckingFiles, true, 1),
        US_NEED_UDPATE_APP => (BuiltInText.InstallNewVersion, false, 0),
        US_DOWNLOAD_UPDATE_INFO => (BuiltInText.Downloading, true, 0.05f),
        >= US_COMPARE_UPDATE_INFO and <= US_PRE_DOWNLOAD_UPDATE_FILES_READY => (BuiltInText.ComparingFiles, true, 0.1f),
        US_DOWNLOAD_FILE_LIST => (BuiltInText.DownloadingFiles, true, 0.1f),
        US_COPY_FILES => (BuiltInText.CopyingFiles, true, 0),
        US_DECOMPRESS_FILES => (BuiltInText.Unpacking, true, 0),
        US_VALIDATE_FILES => (BuiltInText.Verifying, true, 0),
        US_SAVE_UPDATE_INFO => (BuiltInText.Saving, true, 1),
        US_DELETE_CACHE_DIR => (BuiltInText.CleaningUp, true, 1),
        US_UPDATE_OK => (BuiltInText.UpToDate, false, 1),
        _ => null,
    };

    private void Begin(UpdateStatus status)
    {
        // The pattern matches only an entry that is not null; without one, this step leaves the
        // tip and the bar as they were.
        if (BeginningOf(status) is var (text, showsProgress, progress))
        {
            SetProgressTip(LanguageInternal.String(text), showsProgress);
            SetProgress(progress);
        }

        switch (status)
        {
            case US_PRE_DOWNLOAD_UPDATE_FILES_OPTIONAL_VIA_CARRIER_NETWORK:
                ConfirmUpdateOptionalResourceNoWifi(Work.TotalDownloadFileSize);
                break;
            case US_PRE_DOWNLOAD_UPDATE_FILES_READY_VIA_CARRIER_NETWORK:
                ConfirmUpdateResourceNoWifi(Work.TotalDownloadFileSize);
                break;
            case US_PRE_DOWNLOAD_UPDATE_FILES_OPTIONAL:
                ConfirmUpdateOptionalResource(Work.TotalDownloadFileSize);
                break;
            case US_PRE_DOWNLOAD_UPDATE_FILES_READY:
                ConfirmUpdateResource(Work.TotalDownloadFileSize);
                break;
            case US_UPDATE_FAILED:
                SetProgressTip(GetUpdateFailedString(Work.CurFailedReason), showProgress: false);
                ProcessUpdateFailed(Work.CurFailedReason);
                break;
        }
    }

    private void Continue(UpdateStatus status)
    {
        switch (status)
        {
            case US_DOWNLOAD_FILE_LIST:
                var (share, size) = (Work.CurDownloadFileProgress, Work.TotalDownloadFileSize);
                // The first tenth of the bar belongs to the steps before, so a share of 0.5 puts
                // it at 0.55 while the text says 50%.
                SetProgress(0.1f + 0.9f * share);
                // Multiplied as double, since a float keeps only about seven digits and would blur
                // a large size.
                var arrived = (int)((double)share * size);
                ShowCount(BuiltInText.Downloading, GetFileSizeString(arrived), GetFileSizeString(size), share);
                break;
            case US_COPY_FILES:
                ShowCount(BuiltInText.CopyingFiles, Work.CurCopyFileCount, Work.TotalCopyFileCount);
                break;
            case US_DECOMPRESS_FILES or US_COPY_DECOMPRESS_FILES_OK:
                ShowCount(BuiltInText.UnpackingFiles, Work.CurDecompressFileCount, Work.TotalDecompressFileCount);
                break;
            case US_VALIDATE_FILES:
                ShowCount(BuiltInText.VerifyingFiles, Work.CurValidateFileCount, Work.TotalValidateFileCount);
                break;
            // Runs every frame and replaces the text that Begin has set. With smoothMode on, the
            // next case waits until the view's progress is above 0.9, and Begin's text stays up
            // till then.
            case US_UPDATE_OK when !smoothMode:
                SetProgressTip("资源更新完毕！", showProgress: false);
                SetProgress(1);
                break;
            case US_UPDATE_OK when _view.Progress > 0.9f:
                SetProgressTip(LanguageInternal.String(BuiltInText.Done), showProgress: false);
                SetProgress(1);
                break;
        }
    }

    private void ShowCount(int text, int done, int total)
    {
        // Without the cast the division would drop the fraction: 1 of 4 gives 0.25 and "25%". A
        // total of 0 gives a share of 0 instead of dividing by it.
        var share = total >= 1 ? (float)done / total : 0;
        SetProgress(share);
        ShowCount(text, $"{done}", $"{total}", share);
    }

    private void ShowCount(int text, string done, string total, float share) =>
        SetProgressDownloadSizeTip(LanguageInternal.String(text), $"（{done}/{total}）", $"{share * 100:0}%");

    private static void Write(UILabel? label, string text)
    {
        // Turned on here because SetProgressTip may have hidden the label; one that is not
        // assigned is skipped.
        label?.Node.Active = true;
        label?.text = text;
    }
}
