namespace Meridel;

/// <summary>Has a group of sounds for each event and plays one of them.</summary>
public sealed class EventSoundMultiple : AudioBase, IDragBegan, IDragEnded, IDropped
{
    public List<SoundClassGroup> soundClassGroupList = [];

    public override SoundClass? IsSelectEventType(SoundEventType eventType)
    {
        if (soundClassGroupList.Count == 0)
        {
            if (Repo.IsLog)
                Repo.LogWarning("soundClassGroupList.Count <= 0");

            return null;
        }

        if (soundClassGroupList.Find(group => group.eventType == eventType) is not { SoundClassList: { Count: > 0 } sounds } chosen)
            return null;

        var sound = sounds[chosen.playType == PlayType.PlayRandom ? Chance.IndexForShow(sounds.Count) : chosen.playIndex % sounds.Count];
        sound.eventType = eventType;
        return sound;
    }

    public override void PlaySound(SoundEventType eventType)
    {
        if (AudioManager.Instance is not null)
            Play(IsSelectEventType(eventType));
    }

    public void PlayCustom() => PlaySound(SoundEventType.Custom);

    public void DragBegan(PointerData p) => PlaySound(SoundEventType.BeginDrag);
    public void DragEnded(PointerData p) => PlaySound(SoundEventType.EndDrag);
    public void Dropped(PointerData p) => PlaySound(SoundEventType.Drop);
}
