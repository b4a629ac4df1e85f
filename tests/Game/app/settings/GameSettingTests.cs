namespace Game.Tests;

public sealed class GameSettingTests : IDisposable
{
    private readonly Players _players = new();
    private readonly GameSetting _settings = GameSetting.Instance;

    public GameSettingTests()
    {
        _players.SignIn(31);
        UserPrefsData.Instance.ReadUserPrefsData();
    }

    public void Dispose() => _players.Dispose();

    [Fact]
    public void A_new_player_hears_all_and_sees_the_levels()
    {
        Assert.Equal(
            (false, false, false, true),
            (_settings.PauseMusic, _settings.PauseSound, _settings.PauseShakeScreen, _settings.ShowUnitLevel));
        Assert.Equal((1f, 1f, ""), (_settings.MusicVolume, _settings.SoundVolume, _settings.LoginUserName));
    }

    [Fact]
    public void Scripts_see_settings_under_their_keys()
    {
        _settings.ShowUnitLevel = false;
        _settings.SoundVolume = 0.25f;
        _settings.PauseMusic = true;
        Settings.Set("PauseSound", 2);

        Assert.Equal(0, UserPrefsData.GetInt("GameShowUnitLevel", 7));
        Assert.Equal(0.25f, UserPrefsData.GetFloat("GameVolumeSound"));
        Assert.Equal(1, Settings.Get("PauseMusic", 0));
        Assert.Equal((false, false), (_settings.ShowUnitLevel, _settings.PauseSound));
    }
}
