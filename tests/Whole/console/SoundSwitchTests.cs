/*
 * Moves each volume slider of the options panel to both ends and checks the stored pause switch.
 */
namespace Whole.Tests;

public sealed class SoundSwitchTests : ScreenTest
{
    /// <summary>Logo and login screen know only the switches.</summary>
    [Theory]
    [InlineData("Sounds", "PauseSound")]
    [InlineData("Music", "PauseMusic")]
    public void The_switch_that_silences_the_next_start_is_on_while_the_slider_is_at_zero(string name, string key)
    {
        Click("CityPanelTop/Options");
        var slider = Pointer.Reachable($"OptionsPanel/{name}").Get<Slider>()!;

        slider.Value = 0;
        // Both defaults are the wrong answer, so a key that was not written fails.
        Assert.Equal(1, Settings.Get(key, 0));

        slider.Value = 1;
        Assert.Equal(0, Settings.Get(key, 1));
    }
}
