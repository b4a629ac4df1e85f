namespace Meridel;

/// <summary>Plays whatever clip a script names, in the way of the first sound of its set.</summary>
public sealed class PlayCustomAudio : PlaySoundEvent
{
    private string customAudioName = "";

    public void PlayCustomWithAudio(string audioName)
    {
        customAudioName = audioName;
        PlaySound(SoundEventType.Custom);
    }

    public override void Play(AudioData? audioData)
    {
        if (AudioManager.Instance is null || audioData?.soundClassList is not [{ } sound, ..])
            return;

        sound.clipName = customAudioName;
        Play(sound);
    }
}
