namespace Meridel;

/// <summary>One run of a sound, from the request to its end.</summary>
internal sealed class SoundPlay : NewObject
{
    public SoundClass Record = null!;
    /// <summary>For a sound without a place in space only once its clip is there.</summary>
    public SoundSource? Source;
    /// <summary>The object that gets a source for it, or -1.</summary>
    public int OwnerId;
    public AudioLengthCallBack? Starts;
    public ReleaseSoundClasssHandler? Ended;

    /// <summary>The record may name another clip by the time this one ends.</summary>
    public string ClipName = "";
    /// <summary>It is not to start once its clip is there.</summary>
    public bool IsUnwanted;
    /// <summary>The play still counts towards the limit of its clip.</summary>
    public bool IsCounted;
    /// <summary>It waits to be started: it is new, or muting has interrupted it.</summary>
    public bool IsWaiting;
    /// <summary>Change of volume that is still to come.</summary>
    public float Fade;

    /// <summary>An object made for this sound waits in the scene until it is told that the sound is over.</summary>
    public bool HoldsObject => Record is { autoRelease: true, is2D: false, isBG: false };

    public bool IsOver => IsSilent || Record is { destoryTime: < 0, isLoop: false };

    // A source at pitch 0 stands still, and would do so for ever.
    private bool IsSilent => !IsWaiting && Source is ({ IsPlaying: false } or { Pitch: <= 0 });

    public override void Init() { }

    public override void Clear()
    {
        (Record, Source, Starts, Ended) = (null!, null, null, null);
        (IsUnwanted, IsCounted, IsWaiting, Fade) = (false, false, false, 0);
    }
}
