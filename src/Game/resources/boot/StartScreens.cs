namespace Meridel;

/// <summary>
/// The screens of the start, as the work sees them that they show. Each puts itself here when it is created and takes
/// itself away when it is destroyed; without a screen the work goes on unseen.
/// </summary>
internal static class StartScreens
{
    public static IExtractScreen? Extract { get; set; }
    public static IStartScreen? Update { get; set; }
    public static ILoadScreen? Load { get; set; }
}

internal interface IStartScreen
{
    /// <summary>It exists and is active.</summary>
    bool IsShown { get; }

    void Show(bool show);

    /// <summary>The bar follows its targets smoothly; it stands at the last one.</summary>
    bool ProgressReached();
}

internal interface ILoadScreen : IStartScreen
{
    /// <summary>0 to 1.</summary>
    float GetProgress();
    void SetProgress(float progress);
    void SetProgressTip(string tip);
}

internal interface IExtractScreen : IStartScreen
{
    /// <summary>0 to 1.</summary>
    float GetProgress();
    void SetProgress(float progress);
    void SetProgressTip(string tip, bool showProgress);
    void SetVersionInfo(ClientVersion version);
    void SetVersionNum(string text);
}
