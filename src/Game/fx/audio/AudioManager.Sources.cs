namespace Meridel;

// From a record to a source that is among those that sound.
public sealed partial class AudioManager
{
    private readonly List<SoundGroup> _groups = []; // by priority, the lowest number first

    /// <summary>Lets the source play the record, whatever the limit of its clip.</summary>
    public SoundSource? SetAudioSourceParameter(SoundSource? audioSource, SoundClass? soundClass)
    {
        if (audioSource is null || soundClass is null)
        {
            Repo.LogError("audioSource  || soundClass is null");
            return null;
        }

        Configure(audioSource, soundClass);
        return AddPriorityAboutAudioSource(audioSource, soundClass);
    }

    /// <summary>The same for a source that is set up already.</summary>
    public SoundSource? AddPriorityAboutAudioSource(SoundSource? audioSource, SoundClass? soundClass)
    {
        if (audioSource is null || soundClass is null)
        {
            Repo.Warn("soundClass is null   or  audioSource is null");
            return null;
        }

        Register(Request(soundClass, audioSource, null, -1));
        return audioSource;
    }

    private static void Configure(SoundSource source, SoundClass record)
    {
        source.Stop();
        source.Sound = record.audioClip ?? source.Sound;
        source.Bus = BusOf(record);
        source.Pitch = MathF.Max(0, record.pitch + Chance.RangeForShow(-record.pitchOffsetRange, record.pitchOffsetRange));
        source.InSpace = !record.is2D;
        source.Loop = record.isLoop;
        source.MinDistance = record.minDistance;
        source.MaxDistance = record.maxDistance;
        source.RollOff = record.rolloffMode;
        source.Volume = record.volume;
        if (!record.isLoop)
            record.destoryTime = Clock.RealNow + (source.Sound?.Length ?? 0) / (source.Pitch > 0 ? source.Pitch : 1);
    }

    // The player turns music and sounds up and down; groups that the game adds follow one of the two.
    private static SoundBus BusOf(SoundClass record)
    {
        var bus = SoundBus.Named(record.isBG ? "Music" : "Sounds");
        if (record.audioMixerGroup is not { } group)
            return bus;

        if (group.Parent == bus.Parent && group.Name is not ("Music" or "Sounds"))
            group.Parent = bus;

        return group;
    }

    private void Register(SoundPlay play)
    {
        var group = GroupOf(play.Record.priority);
        if (group.Plays.Count > 0 && fadeOutTime > 0)
        {
            // The others are on their way already.
            var source = play.Source!;
            source.Volume += (TargetOf(play.Record, group.Rank) - source.Volume) * MathF.Min(fadeTime / fadeOutTime, 1);
        }

        play.IsWaiting = true;
        group.Plays.Add(play);
        ResetAllVolume();
    }

    private SoundGroup GroupOf(int priority)
    {
        var at = 0;
        while (at < _groups.Count && _groups[at].Priority < priority)
            at++;

        if (at == _groups.Count || _groups[at].Priority > priority)
            _groups.Insert(at, new SoundGroup(priority));

        return _groups[at];
    }
}
