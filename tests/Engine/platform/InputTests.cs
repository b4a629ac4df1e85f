/*
 * Sets the state of mouse and keys in world.Front.Input, runs a frame and reads what Input makes
 * of it. A button or key stays as set until the test changes it, and Input compares it with the
 * frame before to tell a beginning from a hold. Touches runs a frame on each call, so calling it
 * twice shows two successive frames.
 */
namespace Engine.Tests;

public sealed class InputTests
{
    [Fact]
    public void The_left_button_is_a_touch()
    {
        using var world = new TestWorld();
        var front = world.Front.Input;
        front.Mouse = new Vector2(10, 20);
        front.Buttons[1] = true; // only the left one counts
        world.Frame();
        Assert.Equal(0, Input.TouchCount);
        Assert.Equal(new Vector2(10, 20), Input.Pointer);

        front.Buttons[0] = true;
        Assert.Equal([new Touch(-1, new(10, 20), default, TouchPhase.Began)], Touches(world));
        Assert.True(Input.IsHeld);

        front.Mouse = new Vector2(13, 20);
        Assert.Equal([new Touch(-1, new(13, 20), new(3, 0), TouchPhase.Moved)], Touches(world));
        // Nothing was changed since the last call, so the same touch is now still and its movement
        // is zero again.
        Assert.Equal([new Touch(-1, new(13, 20), default, TouchPhase.Still)], Touches(world));

        front.Buttons[0] = false;
        Assert.Equal([new Touch(-1, new(13, 20), default, TouchPhase.Ended)], Touches(world));
        Assert.False(Input.IsHeld);
        // The ended touch was listed for one frame and is gone in the next.
        Assert.Empty(Touches(world));
    }

    [Fact]
    public void Ctrl_and_drag_pinch_around_the_middle()
    {
        using var world = new TestWorld();
        world.Front.ScreenSize = new Vector2(100, 50);
        world.Front.Input.Mouse = new Vector2(60, 30);
        world.Front.Input.Buttons[0] = world.Front.Input.Keys[(int)Key.LeftControl] = true;
        world.Frame();

        world.Front.Input.Mouse = new Vector2(70, 30);

        // The second finger is the pointer mirrored through the screen's middle (50, 25): x = 100
        // - 70 = 30 and y = 50 - 30 = 20. Its movement is the opposite of the pointer's.
        Assert.Equal(
            [new Touch(-1, new(70, 30), new(10, 0), TouchPhase.Moved), new Touch(-2, new(30, 20), new(-10, 0), TouchPhase.Moved)],
            Touches(world));

        world.Front.Input.Keys[(int)Key.LeftControl] = false;
        // Letting go of Ctrl ends only the second finger; the button is still down, so the first
        // remains.
        Assert.Equal(TouchPhase.Ended, Touches(world)[1].Phase);
        Assert.Single(Touches(world));
    }

    [Fact]
    public void Keys_are_pressed_and_released_for_one_frame()
    {
        using var world = new TestWorld();
        world.Front.Input.Keys[(int)Key.Escape] = true;
        world.Front.Input.Wheel = 2;
        world.Frame();
        Assert.Equal((true, true, false, 2f), State());

        world.Frame();
        // The key is still down but no longer newly pressed. The wheel's 2 counted for one frame
        // only, though the test didn't set it back.
        Assert.Equal((false, true, false, 0f), State());

        world.Front.Input.Keys[(int)Key.Escape] = false;
        world.Frame();
        Assert.Equal((false, false, true, 0f), State());

        world.Frame();
        Assert.Equal((false, false, false, 0f), State());

        static (bool, bool, bool, float) State() =>
            (Input.Pressed(Key.Escape), Input.Held(Key.Escape), Input.Released(Key.Escape), Input.Wheel);
    }

    private static Touch[] Touches(TestWorld world)
    {
        world.Frame();
        var touches = new Touch[Input.TouchCount];
        for (var i = 0; i < touches.Length; i++)
            touches[i] = Input.GetTouch(i);

        return touches;
    }
}
