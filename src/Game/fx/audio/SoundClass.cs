using System.Runtime.CompilerServices;

namespace Meridel;

/// <summary>What happens to an object that has sounds. Each sound answers one of these.</summary>
public enum SoundEventType
{
    Start, Enable, Disable, Visible, Invisible, Destroy, ButtonClick, CollisionEnter, CollisionExit, ToggleChange,
    TriggerEnter, TriggerExit, PointerEnter, PointerDown, Custom, Click, BeginDrag, EndDrag, Drop, None,
}

public enum ClipFrom
{
    /// <summary>The record refers to its clip.</summary>
    Clip,
    /// <summary>The clip is loaded by its name.</summary>
    LoadClip,
}

public enum SoundStopMode { None, Stop, FadeOut }

/// <summary>Hears that a sound has ended or was refused.</summary>
public delegate void ReleaseSoundClasssHandler(SoundClass soundClass);

/// <summary>Hears of a sound right before it starts.</summary>
/// <param name="length">Seconds.</param>
public delegate void AudioLengthCallBack(SoundClass soundClass, float length);

/// <summary>
/// One sound as its designer describes it. Assets share their records, so each play keeps its own state; what stands here
/// of it is that of the last play, for scripts.
/// </summary>
public sealed class SoundClass
{
    // Records are stored data, and these hold no callbacks.
    private static readonly ConditionalWeakTable<SoundClass, ReleaseSoundClasssHandler> Listeners = [];

    public SoundEventType eventType;
    public ClipFrom clipFrom = ClipFrom.LoadClip;
    public Sound? audioClip;
    /// <summary>Tells the clip to load, and which sounds count as the same.</summary>
    public string clipName = "Plase Drag a AudioClip";
    /// <summary>Of the clip's source file; its extension belongs to the asset's name.</summary>
    public string clipPath = "";
    public float volume = 1, volumeOffsetRange;
    public float pitch = 1, pitchOffsetRange;
    public SoundBus? audioMixerGroup;
    /// <summary>Music: muted and turned down with it.</summary>
    public bool isBG;
    /// <summary>Heard alike from everywhere.</summary>
    public bool is2D;
    public bool isLoop;
    /// <summary>How many may play this clip at once.</summary>
    public int maxSimultaneously = 5;
    /// <summary>Sounds of a higher number are softer while one of a lower number plays.</summary>
    public int priority = 1;
    public int minDistance = 1, maxDistance = 50; // metres
    public RollOff rolloffMode;
    /// <summary>Where muting has interrupted it, in seconds.</summary>
    public float currentPlayTime;
    /// <summary>Changes the music when it starts: pauses it, or with stop type None gives it another volume and pitch.</summary>
    public bool isEffectBG;
    public SoundStopMode stopType;
    public float bgVolume = 1, bgPitch = 1;
    public float audioLength;
    /// <summary>When it ends, in seconds since the start of the program. Set to -1 it ends at once, unless it loops.</summary>
    public float destoryTime;
    /// <summary>A sound object goes back to its pool when this has ended.</summary>
    public bool autoRelease;
    /// <summary>Ends with the unit that makes it.</summary>
    public bool releaseWithTargetDestroy;

    /// <summary>How much the volume changes in a step of the running fade.</summary>
    public float FadeVolumeStep { get; set; }

    public ReleaseSoundClasssHandler? ReleaseSoundClassEvent
    {
        get => Listeners.TryGetValue(this, out var listener) ? listener : null;
        set
        {
            if (value is null)
                Listeners.Remove(this);
            else
                Listeners.AddOrUpdate(this, value);
        }
    }

    public void ReleaseCallBack() => ReleaseSoundClassEvent?.Invoke(this);

    /// <summary>All but who waits for the end.</summary>
    public static SoundClass Clone(SoundClass soundClass) => (SoundClass)soundClass.MemberwiseClone();
}
