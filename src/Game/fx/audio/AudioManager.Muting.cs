namespace Meridel;

// Muted music keeps its place. Muted sounds are over.
public sealed partial class AudioManager
{
    public bool pauseMusic, pauseSound;

    public void PauseMusic(bool isPause)
    {
        if (isPause == pauseMusic || !isPause && GameSetting.Instance.PauseMusic)
            return;

        pauseMusic = isPause;
        ResetAllVolume();
        BGMusicManager.Instance?.OnChangeMusicPauseState(isPause);
    }

    public void PauseSound(bool isPause)
    {
        pauseSound = isPause;
        ResetAllVolume();
    }

    /// <summary>Takes what the player has set.</summary>
    public void GetCache()
    {
        pauseMusic = GameSetting.Instance.PauseMusic;
        pauseSound = GameSetting.Instance.PauseSound;
    }

    private bool IsMuted(SoundClass record) => record.isBG ? pauseMusic : pauseSound || Room.IsUnseen;

    /// <summary>Starts what is new or no longer muted, and interrupts what is muted now.</summary>
    private void ApplyMute(SoundPlay play)
    {
        var source = play.Source!;
        if (!IsMuted(play.Record))
        {
            if (play.IsWaiting)
                source.Play();

            play.IsWaiting = false;
        }
        else if (play.IsWaiting || source.IsPlaying)
        {
            play.Record.currentPlayTime = source.Time;
            source.Pause();
            play.IsWaiting = play.Record.isBG;
        }
    }
}
