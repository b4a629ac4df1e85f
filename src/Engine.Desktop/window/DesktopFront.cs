namespace Engine.Desktop;

/// <summary>The real window, with graphics card, sound device and input.</summary>
public sealed class DesktopFront : IFront
{
    public DesktopFront(string title, int width, int height) => throw new NotImplementedException($"{title} {width} x {height}");
    public Vector2 ScreenSize => throw null!;
    public string Clipboard { get => throw null!; set => throw null!; }
    public IGpu Gpu => throw null!;
    public ISoundOutput? Sound => throw null!;
    public void ReadInput(InputState into) => throw null!;
    public void OpenLink(Uri link) => throw null!;
    /// <summary>Draws frames of the world at App.FrameRate until it ends.</summary>
    public void Run(World world) => throw null!;
    public void Dispose() => throw null!;
}
