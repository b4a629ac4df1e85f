namespace Engine;

public enum RollOff { Logarithmic, Linear, Custom }

/// <summary>Plays a sound, in space from the place of its node.</summary>
public sealed class SoundSource : Component
{
    private const float MaxPitch = 16;

    private Sound? _sound;
    private Voice? _voice; // of the run that plays
    private float _time;   // where the next run starts

    /// <summary>Another sound ends the one that plays.</summary>
    [Stored]
    public Sound? Sound
    {
        get => _sound;
        set
        {
            if (value == _sound)
                return;

            Stop();
            _sound = value;
        }
    }

    public float Volume = 1, Pitch = 1;

    /// <summary>Metres. Nearer than the first a sound grows no louder, beyond the second no softer.</summary>
    public float MinDistance = 1, MaxDistance = 50;

    public bool Loop, Mute;

    /// <summary>Plays whenever the source is enabled, a reused one too.</summary>
    public bool PlayOnStart;

    /// <summary>Heard from its place by the ear. Without an ear it is silent.</summary>
    public bool InSpace;

    public RollOff RollOff;

    /// <summary>Gain over metres, for the custom roll-off; without a curve that is linear.</summary>
    public Curve? RollOffCurve;

    /// <summary>Null: "Master".</summary>
    public SoundBus? Bus;

    /// <summary>Seconds from the start of the sound. A source that plays goes on from the new place.</summary>
    public float Time
    {
        get => _voice is null ? _time : MathF.Min(_voice.Time, _sound!.Length);
        set
        {
            var time = float.IsFinite(value) ? Math.Clamp(value, 0, _sound?.Length ?? 0) : 0;
            var plays = IsPlaying;
            Silence();
            _time = time;
            if (plays)
                Begin();
        }
    }

    public bool IsPlaying => _voice is not null;

    /// <summary>Starts at <see cref="Time"/>. A source that plays already goes on.</summary>
    public void Play()
    {
        if (!IsPlaying && IsRunning)
            Begin();
    }

    public void Pause()
    {
        _time = Time;
        Silence();
    }

    public void Stop()
    {
        Silence();
        _time = 0;
    }

    internal override void Entered()
    {
        if (PlayOnStart)
            Begin();
    }

    internal override void Left() => Stop();

    /// <summary>The sound has played to its end.</summary>
    internal void Ended()
    {
        _voice = null;
        _time = 0;
    }

    /// <summary>How the source is to sound now, for a listener at this node.</summary>
    internal Levels LevelsFor(Node? ear)
    {
        var gain = Mute ? 0 : Hold(Volume) * (Bus ?? SoundBus.Named(SoundBus.Master)).Gain;
        var side = 0f;
        if (InSpace)
        {
            var way = ear is null ? Vector3.Zero : Node.Position - ear.Position;
            var distance = way.Length();
            gain *= ear is null ? 0 : GainAt(distance);
            side = distance > 0 ? Vector3.Dot(way, ear!.Right) / distance : 0;
        }

        // The nearer ear hears all of it, the other one less the farther the sound is to the side.
        var pitch = Pitch > 0 ? MathF.Min(Pitch, MaxPitch) : 0;
        return new Levels(gain * Hold(1 - side), gain * Hold(1 + side), pitch, Loop);
    }

    private float GainAt(float distance) => Hold(RollOff switch
    {
        RollOff.Custom when RollOffCurve is not null => RollOffCurve.At(distance),
        RollOff.Linear or RollOff.Custom => (MaxDistance - distance) / (MaxDistance - MinDistance),
        _ => MinDistance / MathF.Max(MathF.Min(distance, MaxDistance), MinDistance),
    });

    /// <summary>0 to 1. Not a number is 0.</summary>
    internal static float Hold(float gain) => gain > 0 ? MathF.Min(gain, 1) : 0;

    private void Begin()
    {
        if (_sound.Exists())
            _voice = SoundLoop.Begin(this, _sound, _time);
    }

    private void Silence()
    {
        if (_voice is not null)
            _voice.Source = null;

        _voice = null;
    }
}
