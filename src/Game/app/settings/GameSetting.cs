namespace Meridel;

/// <summary>What the player has set. Sounds belong to the machine, the rest to his account.</summary>
public sealed class GameSetting
{
    public const string
        PAUSE_MUSIC = "PauseMusic", PAUSE_SOUND = "PauseSound", LOGIN_USER_NAME = "LoginUserName",
        GAME_PAUSE_SHAKE_SCREEN = "GamePauseShakeScreen", GAME_SHOW_UNIT_LEVEL = "GameShowUnitLevel",
        GAME_VOLUME_MUSIC = "GameVolumeMusic", GAME_VOLUME_SOUND = "GameVolumeSound";

    public static GameSetting Instance { get; } = new();

    public bool PauseMusic
    {
        get => Settings.Get(PAUSE_MUSIC, 0) == 1;
        set
        {
            Settings.Set(PAUSE_MUSIC, value ? 1 : 0);
            AudioManager.Instance?.PauseMusic(value);
        }
    }

    public bool PauseSound
    {
        get => Settings.Get(PAUSE_SOUND, 0) == 1;
        set
        {
            Settings.Set(PAUSE_SOUND, value ? 1 : 0);
            AudioManager.Instance?.PauseSound(value);
        }
    }

    public bool PauseShakeScreen
    {
        get => UserPrefsData.GetBool(GAME_PAUSE_SHAKE_SCREEN);
        set => UserPrefsData.SetBool(GAME_PAUSE_SHAKE_SCREEN, value);
    }

    public bool ShowUnitLevel
    {
        get => UserPrefsData.GetBool(GAME_SHOW_UNIT_LEVEL, true);
        set => UserPrefsData.SetBool(GAME_SHOW_UNIT_LEVEL, value);
    }

    public float MusicVolume
    {
        get => UserPrefsData.GetFloat(GAME_VOLUME_MUSIC, 1);
        set => UserPrefsData.SetFloat(GAME_VOLUME_MUSIC, value);
    }

    public float SoundVolume
    {
        get => UserPrefsData.GetFloat(GAME_VOLUME_SOUND, 1);
        set => UserPrefsData.SetFloat(GAME_VOLUME_SOUND, value);
    }

    public string LoginUserName => Settings.Get(LOGIN_USER_NAME, "");

    /// <summary>Changes what is heard, not what is stored. Type 0 is the sounds, any other the music.</summary>
    public void SliderChaneVolume(int musicType, float value)
    {
        // Each play sets the volume of its own source; the player's holds for all.
        SoundBus.Named(musicType == 0 ? "Sounds" : "Music").Volume = value;
    }
}
