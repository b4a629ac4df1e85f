/*
 * Works buttons, toggles, sliders and text fields through the simulated pointer and keys of a
 * TestUi, then compares the calls they raise, the values they hold and the colors they draw. Each
 * test runs a frame before its first pointer input, so that the controls have their areas when the
 * pointer is tested against them. Positions count right and down from the upper left corner. Field
 * builds a text field with its label and runs that frame itself.
 */
namespace Engine.Tests;

public class ControlTests
{
    [Fact]
    public void A_button_clicks_only_while_it_and_its_groups_can_be_used()
    {
        using var ui = new TestUi();
        var group = TestUi.Element<UiGroup>(ui.Root, 0, 0, 200, 200);
        var button = TestUi.Element<Button>(group.Node, 0, 0, 100, 100);
        var clicks = 0;
        button.Clicked.Add(_ => clicks++);
        ui.Frame();

        ui.Click(10, 10);
        group.Usable = false;
        ui.Click(10, 10);
        // The group is usable again before the button is switched off, so each of the two is shown
        // to stop a click alone.
        group.Usable = true;
        button.Usable = false;
        ui.Click(10, 10);

        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_target_shows_the_state_at_once()
    {
        using var ui = new TestUi();
        var button = TestUi.Element<Button>(ui.Root, 0, 0, 100, 100);
        button.Target = button.Node.Get<Picture>()!;
        button.Target.Color = new Color(1, 0.5f, 0);
        button.Look.Over = new Color(0.8f, 1, 1);
        button.Look.Pressed = new Color(0.2f, 1, 1);
        button.Look.Off = new Color(1, 1, 1, 0.4f);
        // Colors are packed as alpha, blue, green, red from the highest byte down, so (1, 0.5, 0)
        // becomes FF 00 80 FF. The look multiplies the target's own color: pressed gives red 0.2 x
        // 255 = 51 = 0x33, off gives alpha 0.4 x 255 = 102 = 0x66.
        Assert.Equal(0xFF0080FFu, Shown());

        ui.Point(10, 10);
        Assert.Equal(0xFF0080CCu, Shown()); // red 1 x 0.8
        ui.Press(10, 10);
        Assert.Equal(0xFF008033u, Shown());
        ui.Lift();
        ui.Point(500, 10);
        button.Usable = false;
        Assert.Equal(0x660080FFu, Shown());

        // Runs exactly one frame before it reads the first vertex, so a color that faded in over
        // several frames would fail.
        uint Shown()
        {
            ui.Frame();
            return UiDrawing.Layers[0].Vertices[0].Color;
        }
    }

    [Fact]
    public void Toggles_of_a_group_switch_each_other_off()
    {
        using var ui = new TestUi();
        var calls = new List<string>();
        var toggles = new Toggle[3];
        for (var i = 0; i < 3; i++)
        {
            // A fresh variable for each turn: the handler below keeps it, while a captured i would
            // read 3 by the time of the clicks.
            var name = $"{i}";
            toggles[i] = TestUi.Element<Toggle>(ui.Root, i * 100, 0, 90, 90, name);
            toggles[i].Group = i < 2 ? ui.Root : null;
            toggles[i].IsOn = i != 0;
            toggles[i].Check = TestUi.Element<Picture>(toggles[i].Node, 0, 0, 10, 10);
            // Added after IsOn is set, so the starting states (off, on, on) leave no entries. The
            // first click then notes the old choice going off before the new one goes on; the
            // third toggle has no group and may switch off by itself.
            toggles[i].Changed.Add(on => calls.Add($"{name} {on}"));
        }

        ui.Frame();
        ui.Click(50, 50);
        ui.Click(50, 50); // the chosen one stays on
        ui.Click(250, 50);

        Assert.Equal(["1 False", "0 True", "2 False"], calls);
        Assert.Equal([true, false, false], toggles.Select(t => t.Check!.Enabled));
    }

    /// <summary>
    /// The slider covers 100 to 300 across and 100 to 200 down. The press at (150, 110) is 50 / 200
    /// = 0.25 from the left and 10 / 100 = 0.1 from the top; Left and Up count from the opposite
    /// edge.
    /// </summary>
    [Theory]
    [InlineData(SliderDirection.Right, 0.25f)]
    [InlineData(SliderDirection.Left, 0.75f)]
    [InlineData(SliderDirection.Up, 0.9f)]
    [InlineData(SliderDirection.Down, 0.1f)]
    public void A_press_puts_the_slider_there(SliderDirection direction, float expected)
    {
        using var ui = new TestUi();
        var slider = TestUi.Element<Slider>(ui.Root, 100, 100, 200, 100);
        slider.Direction = direction;
        ui.Frame();

        ui.Click(150, 110);

        Assert.Equal(expected, slider.Value, 0.001f);
    }

    [Fact]
    public void A_slider_keeps_to_its_limits_and_tells_real_changes()
    {
        using var ui = new TestUi();
        var slider = TestUi.Element<Slider>(ui.Root, 0, 0, 100, 20);
        (slider.Min, slider.Max, slider.Whole) = (-10, 10, true);
        slider.Bar = TestUi.Element(slider.Node, 0, 0, 0, 0);
        slider.Handle = TestUi.Element(slider.Node, 0, 0, 10, 20);
        slider.Handle.Pivot = new Vector2(0.5f, 1);
        var values = new List<float>();
        slider.Changed.Add(values.Add);

        // 4.6 is rounded to 5 and told once, the following 5 changes nothing, 99 is held to 10,
        // and NaN is dropped without a call.
        slider.Value = 4.6f;
        slider.Value = 5;
        slider.Value = 99;
        slider.Value = float.NaN;
        Assert.Equal([5, 10], values);

        slider.Value = 0;
        ui.Frame();
        Assert.Equal(50, slider.Bar.Area.Width, 0.001f);
        // The handle's middle is at 50, so the grip is 4 off and stays so: the pointer at 84 means
        // 80, and 0.8 x 20 - 10 = 6.
        ui.Press(54, 5); // held a little right of the handle's middle, it does not jump
        Assert.Equal(0, slider.Value);
        ui.Point(84, 5);
        Assert.Equal(6, slider.Value);
    }

    [Fact]
    public void A_field_takes_what_is_typed_while_it_is_selected()
    {
        using var ui = new TestUi();
        var field = Field(ui, 0);
        var other = Field(ui, 100);
        var ends = new List<string>();
        field.Ended.Add(ends.Add);

        // No field is selected yet, so these letters must reach neither.
        ui.Type("lost");
        ui.Click(10, 10);
        ui.Type("Hello world");
        ui.Type(Key.Left);
        ui.Type(Key.Backspace);
        ui.Type("k");
        ui.Type(Key.Home);
        ui.Type(Key.Delete);
        ui.Type("J");
        Assert.Equal("Jello workd", field.Text);
        Assert.Equal("Jello workd", field.Label!.Text);

        // Selecting the other field ends the first, which tells its final text once.
        ui.Click(10, 110);
        ui.Type("x");
        Assert.Equal(["Jello workd"], ends);
        Assert.Equal("x", other.Text);
    }

    [Fact]
    public void A_field_copies_cuts_and_pastes()
    {
        using var ui = new TestUi();
        var field = Field(ui, 0);
        field.Limit = 8;
        ui.Click(10, 10);
        ui.Type("abc");

        ui.Type(Key.LeftControl, Key.A);
        ui.Type(Key.LeftControl, Key.X);
        Assert.Equal(("", "abc"), (field.Text, ui.Front.Clipboard));

        // The line break is dropped and the limit of 8 cuts off everything after "twolines".
        ui.Front.Clipboard = "two\nlines 😀";
        ui.Type(Key.LeftControl, Key.V);
        Assert.Equal("twolines", field.Text);

        ui.Type(Key.Backspace);
        // One place is free, but this character takes two chars in a .NET string, so it is refused
        // whole.
        ui.Front.Clipboard = "😀"; // would be cut in half
        ui.Type(Key.LeftControl, Key.V);
        Assert.Equal("twoline", field.Text);
    }

    /// <summary>
    /// An integer keeps its digits and the leading minus; the comma, the blanks and the later minus
    /// are lost. A password keeps its text and only the label shows a star for each character.
    /// </summary>
    [Theory]
    [InlineData(InputKind.Integer, "-1,5 - 2", "-152", "-152")]
    [InlineData(InputKind.Password, "ab c", "ab c", "****")]
    public void A_field_has_a_kind(InputKind kind, string typed, string text, string shown)
    {
        using var ui = new TestUi();
        var field = Field(ui, 0);
        field.Kind = kind;
        ui.Click(10, 10);

        ui.Type(typed);

        Assert.Equal((text, shown), (field.Text, field.Label!.Text));
    }

    [Fact]
    public void A_press_sets_the_caret_between_two_letters()
    {
        using var ui = new TestUi();
        var field = Field(ui, 0);
        field.Text = "mmmm";
        ui.Frame();
        var letter = Typography.Width("m", field.Label!.Style);

        // The press is nearest to the gap after the second letter. Measuring the letter first
        // keeps the test free of the font's real widths.
        ui.Click(letter * 2.2f, 10);
        ui.Type("i");

        Assert.Equal("mmimm", field.Text);
    }

    private static TextInput Field(TestUi ui, float down)
    {
        var field = TestUi.Element<TextInput>(ui.Root, 0, down, 200, 30);
        field.Label = TestUi.Element<Label>(field.Node, 0, 0, 200, 30);
        ui.Frame();
        return field;
    }
}
