namespace Meridel;

// A sound from the request to its end. Every play gives its place in the count of its clip back once, however it ends.
public sealed partial class AudioManager
{
    private readonly NewObjectPool<SoundPlay> _spares = new(64);
    private readonly List<SoundGroup> _groups = []; // by priority, the lowest number first
    private readonly List<SoundPlay> _loading = [], _over = [];

    private ResCallBackHandle? _clipLoaded;

    /// <summary>Refuses what is muted, and what plays too often at once already.</summary>
    /// <param name="audioSource">None: the object of this id gets one.</param>
    public void PlaySound(SoundClass? soundClass, SoundSource? audioSource, AudioLengthCallBack? CallBack, int instanceID)
    {
        if (soundClass is null)
        {
            Warn("you want play the soundClass is null");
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
        if (soundClass is null || audioSources is null)
            Warn("the audioSources is null");
        else
            Start(Request(soundClass, audioSources, CallBack, -1));
    }

    /// <summary>Plays the clip that the record names.</summary>
    public void PlayResourcesFillSound(SoundClass? soundClass, SoundSource? audioSources, AudioLengthCallBack? CallBack)
    {
        if (soundClass is null || audioSources is null)
            Warn("audioSources is null");
        else
            Load(Request(soundClass, audioSources, CallBack, -1));
    }

    /// <summary>Stops the record's last play and forgets it.</summary>
    /// <returns>True when there was one that counts: its place is the caller's to give back.</returns>
    public bool DeleteAudioData(SoundClass soundClass)
    {
        _loading.RemoveAll(play => play.Record == soundClass);
        foreach (var group in _groups)
        {
            for (var i = group.Plays.Count - 1; i >= 0; i--)
            {
                var play = group.Plays[i];
                if (play.Record != soundClass)
                    continue;

                play.Source.OrNull()?.Pause();
                group.Plays.RemoveAt(i);
                var isCounted = play.IsCounted;
                _spares.ReturnObject(play);
                return isCounted;
            }
        }

        return false;
    }

    /// <summary>Ends what has fallen silent, and tells those who wait for it.</summary>
    public void DealStopAudioSource()
    {
        var isGroupOver = false;
        foreach (var group in _groups)
        {
            if (group.Plays.Count == 0)
                continue;

            DropLost(group.Plays);
            TakeEnded(group.Plays);
            isGroupOver |= group.Plays.Count == 0;
        }

        if (isGroupOver)
            ResetAllVolume();

        // Who hears of an end may play the next sound.
        while (_over is [.., var play])
        {
            _over.RemoveAt(_over.Count - 1);
            if (play.Source.Exists())
                AudioSourceManager.Instance?.ResetPool(play.Source.Node.Id);

            Finish(play);
        }
    }

    /// <summary>Ends the sound of one of those who share its record.</summary>
    internal void Stop(SoundClass record, ReleaseSoundClasssHandler owner)
    {
        foreach (var group in _groups)
        {
            foreach (var play in group.Plays)
            {
                if (play.Record == record && play.Ended == owner && !record.isLoop)
                    play.Source.OrNull()?.Stop();
            }
        }
    }

    /// <summary>Stops all sounds of that clip and priority.</summary>
    internal void StopClip(SoundClass record)
    {
        foreach (var group in _groups)
        {
            if (group.Priority != record.priority)
                continue;

            foreach (var play in group.Plays)
            {
                if (play.ClipName == record.clipName)
                    play.Source.OrNull()?.Stop();
            }
        }
    }

    private SoundPlay Request(SoundClass record, SoundSource? source, AudioLengthCallBack? starts, int ownerId)
    {
        var play = _spares.GetObject();
        play.Record = record;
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
        if (!_loading.Remove(play))
            return; // it is not wanted any more

        if (clip is null)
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
            Warn(play.Source.Exists() ? "there is no AudioClip in the EventSound " : "the audioSources is null");
            Refuse(play);
            return;
        }

        // A source has one sound at a time, so the one before makes room.
        var before = PlayOn(play.Source);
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
        Configure(play.Source, record);
        Register(play);
        play.IsCounted = true;
        AudioPoolOptimizer.AddAudioSourceForClip(play.ClipName);
    }

    private void Refuse(SoundPlay play)
    {
        if (play.HoldsObject)
            play.Ended?.Invoke(play.Record);

        _spares.ReturnObject(play);
    }

    private void TakeEnded(List<SoundPlay> plays)
    {
        for (var i = plays.Count - 1; i >= 0; i--)
        {
            if (!plays[i].IsOver)
                continue;

            _over.Add(plays[i]);
            plays.RemoveAt(i);
        }
    }

    /// <summary>Forgets those whose object has been destroyed: there is nobody to tell.</summary>
    private void DropLost(List<SoundPlay> plays)
    {
        for (var i = plays.Count - 1; i >= 0; i--)
        {
            var play = plays[i];
            if (play.Source.Exists() && play.Source.Sound.Exists())
                continue;

            plays.RemoveAt(i);
            GiveBack(play);
            _spares.ReturnObject(play);
        }
    }

    private SoundPlay? PlayOn(SoundSource source)
    {
        foreach (var group in _groups)
        {
            foreach (var play in group.Plays)
            {
                if (play.Source == source)
                    return play;
            }
        }

        return null;
    }

    private void CutOff(SoundPlay play)
    {
        foreach (var group in _groups)
            group.Plays.Remove(play);

        // The object sounds on, and is released after the last time.
        if (play.HoldsObject)
            play.Ended = null;

        Finish(play);
    }

    private void Finish(SoundPlay play)
    {
        GiveBack(play);
        play.Ended?.Invoke(play.Record);
        _spares.ReturnObject(play);
    }

    private static void GiveBack(SoundPlay play)
    {
        if (play.IsCounted)
            AudioPoolOptimizer.DelAudioSourceForClip(play.ClipName);

        play.IsCounted = false;
    }

    private static void Warn(string text)
    {
        if (Repo.IsLog)
            Repo.LogWarning(text);
    }
}
