/*
 * Shows the progress of the loading step through a ProgressView and registers as StartScreens.Load
 * for as long as it lives. Values set from outside become the view's target, which the bar follows
 * each frame in smooth mode or takes at once otherwise.
 */
namespace Meridel;

/// <summary>The last screen of the start: texts, scripts and tables are read.</summary>
public sealed class ResourceLoadPanel : Component, ILoadScreen, IEveryFrame
{
    public bool smoothMode = true;
    public UILabel? _progressText, _progressTip;
    public Slider? _progressBar;

    private ProgressView _view = null!;

    public static ResourceLoadPanel? Instance { get; private set; }

    bool IStartScreen.IsShown => Node.ActiveInTree;

    protected override void OnCreated()
    {
        Instance = this;
        StartScreens.Load = this;
        // smoothMode is read through the lambdas at each use, so a change works at once, on the
        // format too: 0.256 is written as "26%" when smooth and as "25.60%" when not.
        _view = new ProgressView(
            _progressText, _progressTip, _progressBar,
            new UISmoothProgress.QuadraticFormulaParameter(speedScale: 1, formulaA: 45),
            () => smoothMode,
            value => smoothMode ? $"{value * 100:0}%" : $"{value * 100:0.00}%");
    }

    protected override void OnStarted() => _view.ArrangeForLanguage();

    protected override void OnDestroyed()
    {
        // Only the panel registered last clears the references; an older one leaves its successor
        // in place.
        if (Instance != this)
            return;

        Instance = null;
        StartScreens.Load = null;
    }

    void IEveryFrame.EveryFrame() => _view.Move();

    public void Show(bool show) => Node.Active = show;

    /// <summary>From 0 to 1.</summary>
    public void SetProgress(float progress) => _view.SetProgress(progress);

    /// <summary>The last one set.</summary>
    public float GetProgress() => _view.Target;

    public void SetProgressTip(string tip) => _progressTip?.text = tip;

    /// <summary>The bar stands at the last value set.</summary>
    public bool ProgressReached() => _view.IsReached;
}
