/*
 * Turns pointer clicks into a signal, unless it or a UiGroup above is unusable.
 */
namespace Engine;

public class Button : Control, IClicked
{
    public Signal<Button> Clicked { get; } = new();

    void IClicked.Clicked(PointerData p)
    {
        if (CanBeUsed)
            Clicked.Raise(this);
    }
}
