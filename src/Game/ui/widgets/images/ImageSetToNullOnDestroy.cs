namespace Meridel;

/// <summary>Lets go of all pictures below it at its end, even while scripts still hold on to the elements.</summary>
public sealed class ImageSetToNullOnDestroy : Component
{
    protected override void OnDestroyed()
    {
        var images = new List<Picture>();
        Node.GetAllBelow(images, inactive: true);
        foreach (var image in images)
            image.Sprite = null;

        var controls = new List<Control>();
        Node.GetAllBelow(controls, inactive: true);
        foreach (var control in controls)
        {
            if (control is not (Button or Toggle))
                continue;

            control.Target = null;
            control.Look = control.Look with { OverSprite = null, PressedSprite = null, OffSprite = null };
            if (control is Toggle toggle)
                toggle.Check = null;
        }
    }
}
