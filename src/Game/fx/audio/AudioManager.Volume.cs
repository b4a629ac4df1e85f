namespace Meridel;

// Sounds of a lower priority number make the others softer. Volumes change in a fade.
public sealed partial class AudioManager
{
    /// <summary>Of everything that is heard.</summary>
    public float volume = 1;

    /// <summary>What a rank leaves of the volume.</summary>
    public float priorityScale = 0.5f;

    /// <summary>Seconds; 0 changes volumes at once.</summary>
    public float fadeOutTime = 1;

    private float fadeTime; // seconds since the fade began

    public void ChangeVolume(float value)
    {
        volume = value;
        SoundBus.Named("Master").Volume = value;
    }

    /// <summary>Music is a rank louder than sounds.</summary>
    public float GetAudioVolumeByPriority(SoundClass cSoundParam, float fPriorityScale, int nPriority)
    {
        if (cSoundParam.isBG)
            return cSoundParam.volume * MathF.Pow(fPriorityScale, nPriority - 1);

        var offset = Chance.RangeForShow(-cSoundParam.volumeOffsetRange, cSoundParam.volumeOffsetRange);
        return MathF.Max(0, cSoundParam.volume + offset) * MathF.Pow(fPriorityScale, nPriority);
    }

    /// <summary>Ranks all sounds anew and begins the fade to the volumes that follow.</summary>
    public void ResetAllVolume()
    {
        fadeTime = 0;
        var rank = 0;
        var duck = 1f;
        foreach (var group in _groups)
        {
            group.Rank = rank;
            DropLost(group.Plays);
            if (group.Plays.Count == 0)
                continue;

            foreach (var play in group.Plays)
            {
                if (play.Record is { isEffectBG: true, isBG: false })
                    duck = MathF.Min(duck, play.Record.bgVolume);

                BeginFade(play, rank, duck);
                ApplyMute(play);
            }

            rank += StepAfter(group.Priority);
        }
    }

    private void BeginFade(SoundPlay play, int rank, float duck)
    {
        var source = play.Source!;
        var target = TargetOf(play.Record, rank);
        if (fadeOutTime <= 0)
        {
            source.Volume = play.Record.isBG ? duck : target;
            target = source.Volume;
        }

        play.Fade = target - source.Volume;
        play.Record.FadeVolumeStep = play.Fade == 0 ? 0 : play.Fade * Clock.StepLength / fadeOutTime;
    }

    private void Fade(float seconds)
    {
        if (fadeTime >= fadeOutTime)
            return;

        var share = MathF.Min(seconds / (fadeOutTime - fadeTime), 1);
        fadeTime += seconds;
        foreach (var group in _groups)
        {
            foreach (var play in group.Plays)
            {
                play.Source!.Volume += play.Fade * share;
                play.Fade -= play.Fade * share;
            }
        }
    }

    // A source is as loud as it can be at 1; a fade from above would begin with a pause.
    private float TargetOf(SoundClass record, int rank) => MathF.Min(GetAudioVolumeByPriority(record, priorityScale, rank), 1);

    /// <summary>How many ranks lie between a group and the next one.</summary>
    private int StepAfter(int priority) => priority switch
    {
        2 => 4,
        1 => _groups.Exists(static group => group is { Priority: 2, Plays.Count: > 0 }) ? 3 : 7,
        _ => 1,
    };
}
