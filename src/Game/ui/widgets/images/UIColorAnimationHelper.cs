namespace Meridel;

/// <summary>Lets a clip animate the colour of an image's material.</summary>
public sealed class UIColorAnimationHelper : Component, IEveryFrame
{
    private static readonly int ColorId = Shader.Id("_Color");

    /// <summary>None: that of the own node.</summary>
    public Picture? m_Image;
    public Color m_Color = Color.White;

    public void EveryFrame()
    {
        if (m_Image.OrNull() is not { } image)
            return;

        // The interface's own material takes its colour from the image.
        if (image.Material is { } material)
            material.Set(ColorId, m_Color);
        else
            image.Color = m_Color;
    }

    protected override void OnStarted() => m_Image ??= Node.Get<Picture>();
}
