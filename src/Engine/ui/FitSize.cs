namespace Engine;

public enum Fit { Off, Min, Preferred }

/// <summary>Makes its rectangle as large as what is inside. In a layout the layout above decides.</summary>
public sealed class FitSize : Component, ILayoutSettings
{
    private (Fit, Fit) _seen;

    public Fit Width, Height;

    void ILayoutSettings.Check()
    {
        if ((Width, Height) == _seen)
            return;

        _seen = (Width, Height);
        Layouts.Mark(Node.Get<UiRect>());
    }

    internal Fit Of(int axis) => axis == 0 ? Width : Height;

    internal override void Entered()
    {
        Layouts.Watch(this);
        Layouts.Mark(UiRect.On(Node));
    }

    internal override void Left() => Layouts.Leave(this);
}
