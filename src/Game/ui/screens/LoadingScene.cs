namespace Meridel;

/// <summary>The picture and the bar between two scenes. It outlives the scene that it comes with, and ends with the load.</summary>
public sealed class LoadingScene : Component, IEveryFrame
{
    public bool smoothMode;

    private readonly UISmoothProgress loadingProgress = new();
    private Slider? m_progressSlider;
    private Scene? _entering; // whose load is shown

    protected override void OnCreated()
    {
        Node.KeepAcrossScenes();
        loadingProgress.Init(new UISmoothProgress.QuadraticFormulaParameter(speedScale: 2, formulaA: 200));
        m_progressSlider = Utility.FindUISlider(Node, "LoadingPanel/ProgerssBar");
        if (m_progressSlider is null)
            Repo.LogError("Loading scene has no bar at LoadingPanel/ProgerssBar");

        SetBar(0);
        _entering = SceneManager.Instance.EnteringScene;
        if (_entering is null)
            return;

        _entering.LoadStartHandler += OnLoadStart;
        _entering.LoadProgressHandler += OnLoadProgress;
        _entering.LoadProgressReachedHandler += ProgressReached;
        _entering.LoadFinishHandler += OnLoadFinish;
    }

    protected override void OnDestroyed() => Leave();

    void IEveryFrame.EveryFrame()
    {
        if (smoothMode && loadingProgress.Update())
            SetBar(loadingProgress.CurrentProgress);
    }

    public void OnLoadStart()
    {
        loadingProgress.Reset();
        SetBar(0);
    }

    /// <summary>From 0 to 1. Nobody waits for the bar on the way to the login screen.</summary>
    public void OnLoadProgress(float progress)
    {
        if (smoothMode && _entering is not LoginScene)
            loadingProgress.Follow(progress);
        else
            SetBar(progress);
    }

    /// <summary>The bar stands at the last value reported.</summary>
    public bool ProgressReached() => !smoothMode || loadingProgress.ReachedEndProgress;

    public void OnLoadFinish()
    {
        Leave();
        Node.Destroy();
    }

    private void Leave()
    {
        if (_entering is null)
            return;

        _entering.LoadStartHandler -= OnLoadStart;
        _entering.LoadProgressHandler -= OnLoadProgress;
        _entering.LoadProgressReachedHandler -= ProgressReached;
        _entering.LoadFinishHandler -= OnLoadFinish;
        _entering = null;
    }

    private void SetBar(float progress) => m_progressSlider?.Value = progress;
}
