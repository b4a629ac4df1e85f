namespace Engine;

/// <summary>
/// Shows which part of something long can be seen. Its target is the handle, which moves along the longer side of the
/// parent: to the right, or upward.
/// </summary>
public class ScrollBar : Control, IDragged
{
    private float _value, _size = 1;
    private float _grip; // from the handle's low end to where it is held, as a share of the way

    /// <summary>From 0 to 1.</summary>
    [Stored]
    public float Value
    {
        get => _value;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (value == _value || float.IsNaN(value) || IsDestroyed)
                return;

            _value = value;
            Changed.Raise(value);
        }
    }

    /// <summary>The handle's length as a share of the way.</summary>
    [Stored]
    public float Size
    {
        get => _size;
        set
        {
            if (!float.IsNaN(value) && !IsDestroyed)
                _size = Math.Clamp(value, 0, 1);
        }
    }

    public Signal<float> Changed { get; } = new();

    private UiRect? Handle => Target.OrNull()?.Node.Get<UiRect>();

    private UiRect? Way => Handle?.Node.Parent?.Get<UiRect>();

    private int Axis => Way is { } way && way.Size.Y > way.Size.X ? 1 : 0;

    void IDragged.Dragged(PointerData p)
    {
        if (_size < 1 && CanBeUsed && Way?.TryGetShare(p, out var place) == true)
            Value = (place[Axis] - _grip) / (1 - _size);
    }

    internal override void PressedAt(PointerData p)
    {
        if (Way?.TryGetShare(p, out var place) != true)
            return;

        var low = _value * (1 - _size);
        var isOnHandle = place[Axis] >= low && place[Axis] <= low + _size;
        _grip = isOnHandle ? place[Axis] - low : _size / 2;
        ((IDragged)this).Dragged(p);
    }

    internal override void Show()
    {
        base.Show();
        var low = _value * (1 - _size);
        Handle?.SetAnchors(Axis, low, low + _size);
    }
}
