namespace Meridel;

/// <summary>Whom a sound belongs to.</summary>
public struct TargetEnum
{
    public bool isSet;
    public Node? target;
}

/// <summary>Turns what happens to an object into sounds.</summary>
public abstract partial class AudioBase : Component, IEveryFrame
{
    /// <summary>Clips that its sounds may load, for whoever edits the template.</summary>
    public List<string> audioClipList = [];

    private SoundSource? _audioSource; // for sounds with a place in space
    private TargetEnum targetEnum;
    private SoundClass? currentSoundClass;
    private ReleaseSoundClasssHandler? _ended;
    private AudioLengthCallBack? _starts;

    /// <summary>Plays the sound that answers the event, if there is one.</summary>
    public abstract void PlaySound(SoundEventType eventType);

    public void PlaySound(SoundClass? soundClass, ReleaseSoundClasssHandler? ReleaseSoundClassEvent, AudioLengthCallBack? LengthCallBack)
    {
        if (soundClass is null)
            return;

        currentSoundClass = soundClass;
        PlayAudio.PlaySound(soundClass, ReleaseSoundClassEvent, LengthCallBack, Node.Id, _audioSource);
    }

    /// <summary>Binds the object to a unit. The sound stays where it is, but may end with the unit.</summary>
    public void SetTarget(Node? target) => targetEnum = new TargetEnum { isSet = true, target = target };

    public virtual SoundClass? IsSelectEventType(SoundEventType eventType) => null;

    /// <summary>The sound has ended.</summary>
    public virtual void ReleaseAudioSource(SoundClass soundClass)
    {
        if (soundClass is { autoRelease: true, is2D: false, isBG: false })
            Release();
    }

    /// <summary>Gives the object back to the pool of sound objects.</summary>
    public void Release() => NewPool.AudioPrefab?.Release(Node);

    public void GetAudioClipLength(SoundClass soundClass, float length) { }

    void IEveryFrame.EveryFrame()
    {
        if (currentSoundClass is not { releaseWithTargetDestroy: true } || !targetEnum.isSet
            || targetEnum.target.OrNull() is { Active: true })
            return;

        AudioManager.Instance?.StopFor(_ended!, currentSoundClass);
        targetEnum = default;
    }

    private protected void Play(SoundClass? soundClass) => PlaySound(soundClass, _ended, _starts);
}
