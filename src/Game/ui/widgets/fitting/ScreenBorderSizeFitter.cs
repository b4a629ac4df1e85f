namespace Meridel;

/// <summary>Makes an element as wide or high as one of the two bars that the reference screen leaves free.</summary>
public sealed class ScreenBorderSizeFitter : Component
{
    /// <summary>Width fills what wide screens have beside the reference, Height what tall ones have above and below.</summary>
    public enum FillMode { Width, Height }

    private const float Overlap = 3; // units, so that no gap shows

    private Vector2? _ownSize; // kept where nothing is free

    public FillMode m_FillMode;
    public Canvas? m_canvasScaler;

    public void FitSize()
    {
        if (Node.Get<UiRect>() is not { } rect || m_canvasScaler.OrNull() is not { } canvas)
        {
            Repo.LogError("Can not fit screen size border!");
            return;
        }

        rect.Extra = _ownSize ??= rect.Extra;
        var (screen, reference) = (App.ScreenSize, canvas.Reference);
        var aspect = reference.X / reference.Y;
        if (m_FillMode == FillMode.Width && screen.X > aspect * screen.Y)
            rect.SetWidth((screen.X - aspect * screen.Y) * (reference.Y / screen.Y) * 0.5f + Overlap);
        else if (m_FillMode == FillMode.Height && screen.Y > screen.X / aspect)
            rect.SetHeight((screen.Y - screen.X / aspect) * (reference.X / screen.X) * 0.5f + Overlap);
    }

    protected override void OnStarted()
    {
        App.Resized += FitSize;
        FitSize();
    }

    protected override void OnDestroyed() => App.Resized -= FitSize;
}
