namespace Meridel;

/// <summary>Has a sound of its own for each event.</summary>
public sealed class EventSound : AudioBase
{
    public List<SoundClass> soundClassList = [];

    public override SoundClass? IsSelectEventType(SoundEventType eventType)
    {
        foreach (var sound in soundClassList)
        {
            if (sound.eventType == eventType)
                return sound;
        }

        return null;
    }

    public override void PlaySound(SoundEventType eventType)
    {
        if (AudioManager.Instance is not null)
            Play(IsSelectEventType(eventType));
    }

    /// <summary>Plays another clip of the same folder. Later custom sounds play it too.</summary>
    public void PlayCustom(string clipName)
    {
        if (AudioManager.Instance is null || IsSelectEventType(SoundEventType.Custom) is not { } sound)
            return;

        sound.clipPath = $"{Path.GetDirectoryName(sound.clipPath)}/{clipName}";
        sound.clipName = Path.GetFileNameWithoutExtension(clipName);
        Play(sound);
    }
}
