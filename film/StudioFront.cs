using Engine.Desktop;
using Whole.Tests;

namespace Film;

/// <summary>A window that draws, a device that keeps what it would play, and the hand of the tests on the mouse.</summary>
internal sealed class StudioFront(DesktopFront window) : IFront
{
    public Vector2 ScreenSize => window.ScreenSize;

    public string Clipboard { get; set; } = "";

    public IGpu Gpu => window.Gpu;

    public RecordingSound Sound { get; } = new();

    ISoundOutput IFront.Sound => Sound;

    public void ReadInput(InputState into)
    {
        Sound.Play(Clock.RealDelta);
        HeadlessGame.Current.Front.ReadInput(into);
    }

    public bool OpenLink(Uri link) => false;

    public void Dispose() { }
}
