namespace Whole.Tests;

public sealed class SoundSwitchTests : ScreenTest
{
    [Fact]
    public void The_switch_that_silences_the_logo_is_on_while_the_sound_slider_is_at_zero()
    {
        Click("CityPanelTop/Options");
        var slider = Pointer.Reachable("OptionsPanel/Sounds").Get<Slider>()!;

        slider.Value = 0;
        Assert.Equal(1, Settings.Get("PauseSound", 0));

        slider.Value = 1;
        Assert.Equal(0, Settings.Get("PauseSound", 1));
    }
}
