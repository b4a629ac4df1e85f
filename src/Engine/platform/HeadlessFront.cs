namespace Engine;

/// <summary>A front without a window: scripted input and screen size, recorded drawing and sound.</summary>
public sealed class HeadlessFront : IFront
{
    public Vector2 ScreenSize { get; set; } = new(1280, 720);

    public bool IsHidden { get; set; }

    public string Clipboard { get; set; } = "";

    public RecordingGpu Gpu { get; } = new();

    /// <summary>Null plays a machine without a sound device.</summary>
    public RecordingSound? Sound { get; set; } = new();

    /// <summary>Off: whoever runs the frames plays the sound himself, as a device would, beside them.</summary>
    public bool PlaysSound { get; set; } = true;

    /// <summary>
    /// What the next frame reads. Fingers, buttons and keys stay down until a test lifts them; the wheel, typed text
    /// and the phases of the fingers count once.
    /// </summary>
    public InputState Input { get; } = new();

    public Uri? LastLink { get; private set; }

    IGpu IFront.Gpu => Gpu;

    ISoundOutput? IFront.Sound => Sound;

    public void ReadInput(InputState into)
    {
        // The device has gone on playing since the frame before.
        if (PlaysSound)
            Sound?.Play(Clock.RealDelta);

        into.Fingers.Clear();
        into.Fingers.AddRange(Input.Fingers);
        into.Mouse = Input.Mouse;
        into.Wheel = Input.Wheel;
        Input.Buttons.CopyTo(into.Buttons, 0);
        Input.Keys.CopyTo(into.Keys, 0);
        into.Typed = Input.Typed;
        into.Focused = Input.Focused;
        into.CloseAsked = Input.CloseAsked;

        Input.Wheel = 0;
        Input.Typed = "";
        for (var i = Input.Fingers.Count - 1; i >= 0; i--)
        {
            if (Input.Fingers[i].Phase == TouchPhase.Ended)
                Input.Fingers.RemoveAt(i);
            else
                Input.Fingers[i] = Input.Fingers[i] with { Delta = Vector2.Zero, Phase = TouchPhase.Still };
        }
    }

    public bool HasBrowser { get; set; } = true;

    public bool OpenLink(Uri link)
    {
        LastLink = link;
        return HasBrowser;
    }

    public void Dispose() { }
}
