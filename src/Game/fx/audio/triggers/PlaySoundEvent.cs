/*
 * Answers events with sounds from sets that are loaded by name. PlaySound finds the event's entry
 * and plays from its set if that is in audioDataDic; otherwise it requests the set, and
 * OnCreateAudioData plays from it and stores it. Sets stay stored until the object is destroyed,
 * and disabling it stops the clips of those marked with audioCloseStop.
 */
namespace Meridel;

/// <summary>Has the name of a set of sounds for each event. A set is loaded when it is first needed.</summary>
public class PlaySoundEvent : AudioBase
{
    public List<AudioClass> audioClassList = [];

    /// <summary>
    /// Keyed by event and not by set name, so two events that name the same set each make their own
    /// request.
    /// </summary>
    private readonly Dictionary<SoundEventType, AudioData> audioDataDic = [];
    private int playIndex; // of the next sound, whatever the event

    public AudioClass? IsSelectEventTypeAudio(SoundEventType eventType)
    {
        foreach (var entry in audioClassList)
        {
            if (entry.eventType == eventType)
                return entry;
        }

        return null;
    }

    public override void PlaySound(SoundEventType eventType)
    {
        if (AudioManager.Instance is null || IsSelectEventTypeAudio(eventType) is not { } entry)
            return;

        // The event travels with the request as param and becomes the key when the answer comes.
        if (audioDataDic.TryGetValue(eventType, out var sounds))
            Play(sounds);
        else
            NewPool.AudioData?.LoadObject<AudioData>(entry.audioPrefabName + ".asset", OnCreateAudioData, null, eventType);
    }

    public void PlayCustom() => PlaySound(SoundEventType.Custom);

    public void OnCreateAudioData(EngineObject? asset, object? param, LGObject? logic)
    {
        // A failed load stores nothing, so the next such event tries again.
        if (asset is not AudioData sounds)
        {
            Repo.LogError("Load fail " + Name);
            return;
        }

        Play(sounds);
        // Assigned and not added, because an event that recurs before the first answer makes a
        // second request, and Add would throw on its key.
        audioDataDic[(SoundEventType)param!] = sounds;
    }

    public virtual void Play(AudioData? audioData)
    {
        if (AudioManager.Instance is null)
            Repo.Warn("AudioManager.Instance == null");
        else if (audioData is null)
            Repo.LogError("audioData is null  " + Name);
        else if (audioData.soundClassList.Count == 0)
            Repo.Warn("soundClassList.Count <= 0 " + Name);
        else if (audioData.soundClassList[audioData.Choose(ref playIndex)] is { } sound)
            Play(sound);
        else
            Repo.LogError("soundClass is null " + Name);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var entry in audioClassList)
        {
            // A set that was not loaded has played nothing from here, so there is nothing to stop.
            if (!entry.audioCloseStop || !audioDataDic.TryGetValue(entry.eventType, out var sounds))
                continue;

            foreach (var sound in sounds.soundClassList)
            {
                if (sound is not null)
                    AudioManager.Instance?.StopClip(sound);
            }
        }
    }

    protected override void OnDestroyed()
    {
        // The base goes first, as its Destroy event may still need a stored set.
        base.OnDestroyed();
        audioDataDic.Clear();
    }
}
