namespace Engine;

/// <summary>A front without a window: scripted input and screen size, recorded drawing and sound.</summary>
public sealed class HeadlessFront : IFront
{
    public Vector2 ScreenSize { get; set; } = new(1280, 720);
    public string Clipboard { get; set; } = "";
    public IGpu Gpu => throw null!;
    public ISoundOutput? Sound { get; set; }
    /// <summary>Copied into the world at each frame. Tests write here.</summary>
    public InputState Input { get; } = new();
    public Uri? LastLink { get; private set; }
    public void ReadInput(InputState into) => throw null!;
    public void OpenLink(Uri link) => LastLink = link;
    public void Dispose() { }
}
