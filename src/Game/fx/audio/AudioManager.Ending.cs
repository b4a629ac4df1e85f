namespace Meridel;

// The end of a sound. However it comes, the sound gives its place in the count of its clip back, and does so once.
public sealed partial class AudioManager
{
    private readonly List<SoundPlay> _over = [];

    /// <summary>Stops the record's last play and forgets it.</summary>
    /// <returns>True when there was one that counts: its place is the caller's to give back.</returns>
    public bool DeleteAudioData(SoundClass soundClass)
    {
        foreach (var play in _loading)
            play.IsUnwanted |= play.Record == soundClass;

        foreach (var group in _groups)
        {
            var at = group.Plays.FindLastIndex(play => play.Record == soundClass);
            if (at < 0)
                continue;

            var last = group.Plays[at];
            var isCounted = last.IsCounted;
            last.Source.OrNull()?.Pause();
            group.Plays.RemoveAt(at);
            _spares.ReturnObject(last);
            return isCounted;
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

    /// <summary>Ends the sound for one of those who share its record. A loop goes on.</summary>
    internal void StopFor(ReleaseSoundClasssHandler listener, SoundClass record)
    {
        if (record.isLoop)
            return;

        foreach (var play in _loading)
            play.IsUnwanted |= play.Record == record && play.Ended == listener;

        foreach (var group in _groups)
        {
            foreach (var play in group.Plays)
            {
                if (play.Record == record && play.Ended == listener)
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
}
