namespace Engine;

public enum SliderDirection { Right, Left, Up, Down }

/// <summary>A number between two others, set by the place of its handle.</summary>
public class Slider : Control, IDragged
{
    private float _value;
    private float _grip; // from the handle's middle to where it is held, as a share of the way
    private (float, bool) _shown = (-1, false);

    [Stored]
    public float Value
    {
        get => Hold(_value);
        set
        {
            if (!float.IsFinite(value) || IsDestroyed)
                return;

            var before = Value;
            _value = IsRunning ? Hold(value) : value; // a file may name the value before its limits
            if (Value == before)
                return;

            ShowValue();
            Changed.Raise(Value);
        }
    }

    public float Min, Max = 1;

    /// <summary>Whole numbers only.</summary>
    public bool Whole;

    /// <summary>To which side the value grows.</summary>
    public SliderDirection Direction;

    /// <summary>Reaches from the beginning to the value. A filled picture shows its share instead.</summary>
    public UiRect? Bar;
    public UiRect? Handle;

    public Signal<float> Changed { get; } = new();

    private int Axis => Direction is SliderDirection.Up or SliderDirection.Down ? 1 : 0;

    private bool IsReversed => Direction is SliderDirection.Left or SliderDirection.Down;

    /// <summary>Of the way from the lowest to the highest.</summary>
    private float Share => Max > Min ? (Value - Min) / (Max - Min) : 0;

    void IDragged.Dragged(PointerData p)
    {
        if (CanBeUsed && TryGetShare(p, out var share))
            Value = Min + (share - _grip) * (Max - Min);
    }

    internal override void PressedAt(PointerData p)
    {
        if (!CanBeUsed || !TryGetShare(p, out var share))
            return;

        // Held by the handle it does not jump.
        var isOnHandle = Handle.Exists() && Handle.Contains(p.Position, p.Camera);
        _grip = isOnHandle ? share - Share : 0;
        Value = Min + (share - _grip) * (Max - Min);
    }

    internal override void Show()
    {
        base.Show();
        ShowValue();
    }

    private void ShowValue()
    {
        var (share, isReversed) = (Share, IsReversed);
        if (_shown == (share, isReversed))
            return;

        _shown = (share, isReversed);
        if (Bar.Exists())
        {
            if (Bar.Node.Get<Picture>() is { Kind: PictureKind.Filled } picture)
                picture.Fill = share;
            else
                Bar.SetAnchors(Axis, isReversed ? 1 - share : 0, isReversed ? 1 : share);
        }

        if (Handle.Exists())
            Handle.SetAnchors(Axis, isReversed ? 1 - share : share, isReversed ? 1 - share : share);
    }

    private bool TryGetShare(PointerData p, out float share)
    {
        // The handle moves inside the rectangle that it hangs in.
        var way = Handle.OrNull()?.Node.Parent?.Get<UiRect>() ?? Node.Get<UiRect>();
        share = 0;
        if (way is null || !way.TryGetShare(p, out var place))
            return false;

        share = IsReversed ? 1 - place[Axis] : place[Axis];
        return true;
    }

    private float Hold(float value)
    {
        value = Math.Clamp(value, Min, Math.Max(Min, Max));
        return Whole ? MathF.Round(value) : value;
    }
}
