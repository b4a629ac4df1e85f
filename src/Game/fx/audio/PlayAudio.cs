namespace Meridel;

/// <summary>Through this every object sounds.</summary>
public static class PlayAudio
{
    /// <param name="instanceID">The object that sounds; it gets a source when the sound has no place in space.</param>
    /// <param name="audioSource">The object's own, for a sound in space.</param>
    public static void PlaySound(SoundClass? soundClass, ReleaseSoundClasssHandler? ReleaseSoundClassEvent,
        AudioLengthCallBack? CallBack, int instanceID, SoundSource? audioSource)
    {
        if (AudioManager.Instance is not { } manager)
        {
            Repo.Warn("AudioManager.Instance == null");
            return;
        }

        if (soundClass is null)
        {
            Repo.Warn("soundClass is null");
            return;
        }

        soundClass.ReleaseSoundClassEvent = ReleaseSoundClassEvent;
        if (soundClass.is2D)
            manager.PlaySound(soundClass, null, CallBack, instanceID);
        else
            manager.PlaySound(soundClass, audioSource, CallBack, -1);

        if (soundClass.isEffectBG && BGMusicManager.Instance is { } music)
            ChangeMusic(music, soundClass);
    }

    private static void ChangeMusic(BGMusicManager music, SoundClass soundClass)
    {
        if (soundClass.stopType != SoundStopMode.None)
        {
            music.Stop();
            return;
        }

        music.ChangeVolume(soundClass.bgVolume);
        music.ChangePitch(soundClass.bgPitch);
    }
}
