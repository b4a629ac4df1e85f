namespace Engine;

/// <summary>How a control's target looks in each state. A colour multiplies with the target's own; all zeros changes nothing.</summary>
public struct StateLook
{
    public Color Normal, Over, Pressed, Off;

    /// <summary>Shown in place of a picture's own; null: its own.</summary>
    public Sprite? OverSprite, PressedSprite, OffSprite;
}

/// <summary>Something to use with the pointer.</summary>
public abstract class Control : Component, IPointerEntered, IPointerLeft, IPressed, IReleased
{
    private protected static readonly RunningList<Control> Running = [];

    private bool _isOver, _isPressed;

    [Stored]
    public bool Usable { get; set; } = true;

    /// <summary>The shape that shows the state.</summary>
    public UiShape? Target;
    public StateLook Look = new()
    {
        Normal = Color.White,
        Over = new Color(0.96f, 0.96f, 0.96f),
        Pressed = new Color(0.78f, 0.78f, 0.78f),
        Off = new Color(0.78f, 0.78f, 0.78f, 0.5f),
    };

    /// <summary>Neither it nor a group above is switched off.</summary>
    internal bool CanBeUsed
    {
        get
        {
            if (!Usable || !IsRunning)
                return false;

            for (var node = Node; node is not null; node = node.Parent)
            {
                if (node.Get<UiGroup>() is { IsRunning: true, Usable: false })
                    return false;
            }

            return true;
        }
    }

    void IPointerEntered.PointerEntered(PointerData p) => _isOver = true;

    void IPointerLeft.PointerLeft(PointerData p) => _isOver = false;

    void IPressed.Pressed(PointerData p)
    {
        _isPressed = true;
        PressedAt(p);
    }

    void IReleased.Released(PointerData p) => _isPressed = false;

    internal static void ShowAll()
    {
        for (var i = 0; i < Running.Count; i++)
            Running[i].Show();
    }

    /// <summary>Typing goes to the field that is selected.</summary>
    internal static void ReadTyping()
    {
        for (var i = 0; i < Running.Count; i++)
            (Running[i] as TextInput)?.ReadKeys();
    }

    internal static void Reset() => Running.Clear();

    internal override IRunningList ListedIn => Running;

    internal override void Left()
    {
        _isOver = _isPressed = false;
    }

    internal virtual void PressedAt(PointerData p) { }

    /// <summary>Once a frame, since its settings are plain fields: shows the state that it is in.</summary>
    internal virtual void Show()
    {
        if (!Target.Exists())
            return;

        var (color, sprite) = !CanBeUsed ? (Look.Off, Look.OffSprite)
            : _isPressed ? (Look.Pressed, Look.PressedSprite)
            : _isOver ? (Look.Over, Look.OverSprite)
            : (Look.Normal, null);

        Target.Tint = color == default ? Color.White : color;
        if (Target is Picture picture)
            picture.StateSprite = sprite;
    }
}
