/*
 * Shows how far the extraction has come, with the work left to a ProgressView that holds the
 * target and moves the shown value frame by frame. On creation the panel puts itself into
 * StartScreens.Extract, where it can be driven as an IExtractScreen, and it withdraws when
 * destroyed. OnCreated has to run before the progress methods, because it makes the view they use.
 */
namespace Meridel;

/// <summary>The first screen: the resources of the package are made ready.</summary>
public sealed class ResourceExtractPanel : Component, IExtractScreen, IEveryFrame
{
    public bool smoothMode = true;
    /// <summary>
    /// The view gets these labels and the bar once, in OnCreated, so a later assignment does not
    /// reach it.
    /// </summary>
    public UILabel? _progressText, _progressTip;
    public Slider? _progressBar;

    /// <summary>Of the application.</summary>
    public UILabel? _versionText;

    /// <summary>What the extraction adds to it.</summary>
    public UILabel? _versionNum;

    private ProgressView _view = null!;

    public static ResourceExtractPanel? Instance { get; private set; }

    bool IStartScreen.IsShown => Node.ActiveInTree;

    protected override void OnCreated()
    {
        Instance = this;
        StartScreens.Extract = this;
        _view = new ProgressView(
            _progressText, _progressTip, _progressBar,
            new UISmoothProgress.QuadraticFormulaParameter(speedScale: 1, formulaA: 30),
            () => smoothMode,
            value => $"{value * 100:0}%");
        SetVersionNum("");
    }

    protected override void OnStarted() => _view.ArrangeForLanguage();

    protected override void OnDestroyed()
    {
        // A newer panel may hold both references by now, and the older one must not clear them.
        if (Instance != this)
            return;

        Instance = null;
        StartScreens.Extract = null;
    }

    void IEveryFrame.EveryFrame() => _view.Move();

    public void Show(bool show) => Node.Active = show;

    /// <summary>From 0 to 1.</summary>
    public void SetProgress(float progress) => _view.SetProgress(progress);

    /// <summary>The last one set.</summary>
    public float GetProgress() => _view.Target;

    public void SetProgressTip(string tip, bool showProgress)
    {
        _progressTip?.text = tip;
        _progressText?.Node.Active = showProgress;
    }

    /// <summary>The bar stands at the last value set.</summary>
    public bool ProgressReached() => _view.IsReached;

    public void SetVersionInfo(ClientVersion version) => _versionText?.text = version.AppVersion;

    public void SetVersionNum(string text) => _versionNum?.text = text;
}
