/*
 * Answers an event with one sound out of the first group that has its type. PlaySound asks
 * IsSelectEventType for a record and gives it to the base class; the drag and drop callbacks are
 * added to those of the base.
 */
namespace Meridel;

/// <summary>Has a group of sounds for each event and plays one of them.</summary>
public sealed class EventSoundMultiple : AudioBase, IDragBegan, IDragEnded, IDropped
{
    public List<SoundClassGroup> soundClassGroupList = [];

    public override SoundClass? IsSelectEventType(SoundEventType eventType)
    {
        if (soundClassGroupList.Count == 0)
        {
            Repo.Warn("soundClassGroupList.Count <= 0");
            return null;
        }

        foreach (var group in soundClassGroupList)
        {
            if (group.eventType != eventType)
                continue;

            // PlaySpecific wraps its index: 4 in a group of three takes sound 1. An empty group
            // gives null, and later groups of the same type are not tried.
            var sound = group.Choose();
            sound?.eventType = eventType;
            return sound;
        }

        return null;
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
