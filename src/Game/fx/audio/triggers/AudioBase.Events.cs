/*
 * Translates the engine's callbacks into values of SoundEventType and passes each to the abstract
 * PlaySound, where the derived class decides whether a sound answers. OnCreated has to run first:
 * it finds the button, toggle and source and makes the two delegates that plays are given.
 */
namespace Meridel;

// What the engine tells of the object.
public abstract partial class AudioBase : ISeen, IContacts, ICollisions, IPointerEntered, IPressed, IClicked
{
    private Button? _button;
    private Toggle? _toggle;
    private bool _startHasRun, _useEnableEventAtStart;

    public bool HasButton => _button is not null;
    public bool HasToggle => _toggle is not null;

    protected override void OnCreated()
    {
        // One delegate is kept for all plays, because EveryFrame hands the same one to StopFor to
        // end the sound.
        _ended = ReleaseAudioSource;
        _starts = GetAudioClipLength;
        _button = Node.Get<Button>();
        _button?.Clicked.Add(_ => ButtonOnClick());
        _toggle = Node.Get<Toggle>();
        _toggle?.Changed.Add(ToggleValueChange);
        _audioSource = Node.Get<SoundSource>();
        // The object's source must stay silent until an event gives it a sound.
        _audioSource?.PlayOnStart = false;
        _audioSource?.Sound = null;
    }

    protected override void OnStarted()
    {
        PlaySound(SoundEventType.Start);
        // An enabling that came before the start is made up for here, so the Start sound is
        // requested first and the Enable sound second. Later enablings play theirs at once in
        // OnEnabled.
        if (_useEnableEventAtStart)
            PlaySound(SoundEventType.Enable);

        _startHasRun = true;
    }

    protected override void OnEnabled()
    {
        if (_startHasRun)
            PlaySound(SoundEventType.Enable);
        else
            _useEnableEventAtStart = true;
    }

    protected override void OnDisabled() => PlaySound(SoundEventType.Disable);

    protected override void OnDestroyed() => PlaySound(SoundEventType.Destroy);

    public void ButtonOnClick()
    {
        if (HasButton)
            PlaySound(SoundEventType.ButtonClick);
    }

    /// <summary>
    /// The new value is ignored, so switching on and switching off give the same event.
    /// </summary>
    public void ToggleValueChange(bool value)
    {
        if (HasToggle)
            PlaySound(SoundEventType.ToggleChange);
    }

    public void BecameVisible() => PlaySound(SoundEventType.Visible);
    public void BecameHidden() => PlaySound(SoundEventType.Invisible);
    public void ContactBegan(Volume other) => PlaySound(SoundEventType.TriggerEnter);
    /// <summary>
    /// Required by the interface; only the beginning and the end of a contact are events.
    /// </summary>
    public void ContactStayed(Volume other) { }
    public void ContactEnded(Volume other) => PlaySound(SoundEventType.TriggerExit);
    public void CollisionBegan(Volume other) => PlaySound(SoundEventType.CollisionEnter);
    public void CollisionStayed(Volume other) { }
    public void CollisionEnded(Volume other) => PlaySound(SoundEventType.CollisionExit);
    public virtual void PointerEntered(PointerData p) => PlaySound(SoundEventType.PointerEnter);
    public virtual void Pressed(PointerData p) => PlaySound(SoundEventType.PointerDown);
    public virtual void Clicked(PointerData p) => PlaySound(SoundEventType.Click);
}
