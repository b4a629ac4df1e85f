namespace Engine;

public struct StateLook
{
    public Color Normal, Over, Pressed, Off;
    public Sprite? OverSprite, PressedSprite, OffSprite;
}

public abstract class Control : Component
{
    [Stored] public bool Usable { get => throw null!; set => throw null!; }
    public UiShape? Target;
    public StateLook Look;
}

public class Button : Control { public Signal<Button> Clicked { get; } = new(); }
