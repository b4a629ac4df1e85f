namespace Meridel;

/// <summary>Keeps the whole reference screen in view: wider screens are filled by height, narrower ones by width.</summary>
public sealed class CanvasResolutionAdjuster : Component
{
    /// <summary>None: that of the own node.</summary>
    public Canvas? m_canvasScaler;

    public void SetupResolutionAdjust()
    {
        if ((m_canvasScaler.OrNull() ?? Node.Get<Canvas>()) is { } canvas)
            canvas.MatchHeight = canvas.Reference.X / canvas.Reference.Y <= App.ScreenSize.X / App.ScreenSize.Y ? 1 : 0;
    }

    protected override void OnEnabled()
    {
        App.Resized += SetupResolutionAdjust;
        SetupResolutionAdjust();
    }

    protected override void OnDisabled() => App.Resized -= SetupResolutionAdjust;
}
