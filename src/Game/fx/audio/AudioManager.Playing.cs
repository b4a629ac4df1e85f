/*
 * Takes a sound from the request to the point where it is heard. Request fills a pooled SoundPlay;
 * Load fetches the clip when the record only names it, and OnClipLoaded passes the play on to
 * Start. Start finds a source, applies the clip's limit, ends what the source played before and
 * registers the play. A play that fails on the way returns to the pool and must not be used
 * afterwards.
 */
namespace Meridel;

// A sound from the request to its start.
public sealed partial class AudioManager
{
    private readonly NewObjectPool<SoundPlay> _spares = new(64);
    /// <summary>
    /// Plays that wait for their clip. StopFor and DeleteAudioData can only mark these as unwanted;
    /// OnClipLoaded then drops them.
    /// </summary>
    private readonly List<SoundPlay> _loading = [];

    private ResCallBackHandle? _clipLoaded;

    /// <summary>Refuses what is muted, and what plays too often at once already.</summary>
    /// <param name="audioSource">None: the object of this id gets one.</param>
    public void PlaySound(SoundClass? soundClass, SoundSource? audioSource, AudioLengthCallBack? CallBack, int instanceID)
    {
        if (soundClass is null)
        {
            Repo.Warn("you want play the soundClass is null");
            return;
        }

        var play = Request(soundClass, audioSource, CallBack, instanceID);
        if (string.IsNullOrEmpty(soundClass.clipName) || IsMuted(soundClass) || AudioSourceManager.Instance is null)
            Refuse(play);
        else if (soundClass.clipFrom == ClipFrom.Clip)
            Start(play);
        else
            Load(play);
    }

    /// <summary>Plays the clip that the record refers to.</summary>
    public void PlayClipFillSound(SoundClass? soundClass, SoundSource? audioSources, AudioLengthCallBack? CallBack)
    {
        // There is no mute check here: a muted sound gets as far as Register, where ApplyMute
        // holds it back.
        if (soundClass is null || audioSources is null)
            Repo.Warn("the audioSources is null");
        else
            Start(Request(soundClass, audioSources, CallBack, -1));
    }

    /// <summary>Plays the clip that the record names.</summary>
    public void PlayResourcesFillSound(SoundClass? soundClass, SoundSource? audioSources, AudioLengthCallBack? CallBack)
    {
        if (soundClass is null || audioSources is null)
            Repo.Warn("audioSources is null");
        else
            Load(Request(soundClass, audioSources, CallBack, -1));
    }

    private SoundPlay Request(SoundClass record, SoundSource? source, AudioLengthCallBack? starts, int ownerId)
    {
        var play = _spares.GetObject();
        play.Record = record;
        // The play keeps its own clip name, so its place is given back under the name it was
        // counted under, even if the record changes meanwhile.
        play.ClipName = record.clipName;
        play.Source = source;
        play.OwnerId = ownerId;
        play.Starts = starts;
        play.Ended = record.ReleaseSoundClassEvent;
        return play;
    }

    private void Load(SoundPlay play)
    {
        _loading.Add(play);
        AudioPoolOptimizer.LoadAudioClip(play.Record, _clipLoaded ??= OnClipLoaded, play);
    }

    private void OnClipLoaded(EngineObject? clip, object? param, LGObject? logic)
    {
        var play = (SoundPlay)param!;
        _loading.Remove(play);
        if (clip is null || play.IsUnwanted)
        {
            Refuse(play);
            return;
        }

        play.Record.audioClip = (Sound)clip;
        Start(play);
    }

    private void Start(SoundPlay play)
    {
        var record = play.Record;
        if (play.Source is null && play.OwnerId != -1 && !record.isBG)
            play.Source = AudioSourceManager.Instance?.AddChild(play.OwnerId);

        if (!play.Source.Exists() || !record.audioClip.Exists())
        {
            Repo.Warn(play.Source.Exists() ? "there is no AudioClip in the EventSound " : "the audioSources is null");
            Refuse(play);
            return;
        }

        // A source has one sound at a time, so the one before makes room.
        var before = PlayOn(play.Source);
        // With a limit of 3 and 3 counted, a source that already plays this clip may restart it,
        // since its own place is taken off and 2 is below 3. Otherwise the request is refused and
        // the earlier sound goes on.
        var count = AudioPoolOptimizer.CountOfClipNameAudioSources(play.ClipName);
        if (before is { IsCounted: true } && before.ClipName == play.ClipName)
            count--;

        if (count >= record.maxSimultaneously)
        {
            play.Ended?.Invoke(record);
            _spares.ReturnObject(play);
            return;
        }

        if (before is not null)
            CutOff(before);

        play.Starts?.Invoke(record, record.audioClip.Length);
        play.IsCounted = true;
        AudioPoolOptimizer.AddAudioSourceForClip(play.ClipName);
        Configure(play.Source, record);
        // Register marks the play as waiting and resets the volumes, during which ApplyMute starts
        // it unless it is muted. Configure has to come first because it stops the source.
        Register(play);
    }

    private void Refuse(SoundPlay play)
    {
        // Only a play that holds its object reports its end here, while Start tells the listeners
        // in any case when the limit is reached.
        if (play.HoldsObject)
            play.Ended?.Invoke(play.Record);

        _spares.ReturnObject(play);
    }
}
