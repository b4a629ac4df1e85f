/*
 * Checks that a button shrinks while held, swings past its size on release and settles at 1, with
 * a weaker effect the wider it is.
 */
namespace Game.Tests;

public class ButtonScaleTests : WidgetTest
{
    [Theory]
    [InlineData(80, 0.9265f, 1.05f)]
    [InlineData(150, 0.9449f, 1.04f)]
    [InlineData(300, 0.9633f, 1.02f)]
    public void The_larger_a_button_the_less_it_moves(float width, float held, float overshoot)
    {
        var button = Element(Root, 0, 0, width, 50);
        button.Add<Picture>();
        var overlay = new Node("Overlay", button) { Active = false };
        button.Add<ButtonScale>().down = overlay;
        Frame();

        Press(button);
        Frame(5);
        Assert.Equal(held, button.LocalScale.X, 0.0001f); // 0.066 s into the press
        Assert.True(overlay.Active);

        Lift();
        Assert.False(overlay.Active);
        // The peak falls between known frames, so the largest scale of ten is compared.
        var largest = 0f;
        for (var i = 0; i < 10; i++)
        {
            Frame();
            largest = Math.Max(largest, button.LocalScale.X);
        }

        Assert.Equal(overshoot, largest, 0.005f);
        Assert.Equal(1, button.LocalScale.X, 0.005f);

        Press(button);
        Frame(5);
        // Hiding the button in mid-press must restore its scale within the same call, without a
        // frame.
        button.Active = false;
        Assert.Equal(Vector3.One, button.LocalScale);
    }
}
