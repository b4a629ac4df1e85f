namespace Engine;

/// <summary>A clip as one player runs it.</summary>
public sealed class ClipState
{
    private float _fade; // change of the weight in a second

    internal ClipState(Clip clip, int[] slots)
    {
        Clip = clip;
        Slots = slots;
    }

    public Clip Clip { get; }

    public float Length => Clip.Length;

    /// <summary>Passes 1 in loops.</summary>
    public float Progress => Time / Length;

    public float Speed = 1, Time, Weight;

    /// <summary>For each track of the clip, which of the player's values it moves.</summary>
    internal int[] Slots { get; }

    /// <summary>Plays or fades out.</summary>
    internal bool IsActive { get; private set; }

    internal bool IsFadingOut => _fade < 0;

    internal bool IsAtEnd => !Clip.Loops && (Speed < 0 ? Time <= 0 : Time >= Length);

    /// <summary>Changes when the clip stops or jumps back: events of the time before are no longer due.</summary>
    internal int Life { get; private set; }

    /// <summary>The stretch of the last step, whose events are due.</summary>
    internal (float From, float To) Passed { get; private set; }

    /// <summary>Goes on from where it is; only an ended clip begins anew.</summary>
    internal void FadeIn(float seconds)
    {
        if (IsAtEnd)
            Rewind();

        if (!IsActive)
            Passed = (Time, Time);

        IsActive = true;
        _fade = seconds > 0 ? 1 / seconds : 0;
        if (_fade == 0)
            Weight = 1;
    }

    internal void FadeOut(float seconds)
    {
        if (seconds > 0)
            _fade = -1 / seconds;
        else
            Stop();
    }

    internal void Stop()
    {
        IsActive = false;
        Weight = _fade = 0;
        Rewind();
    }

    internal void Rewind()
    {
        Life++;
        Time = Speed < 0 && !Clip.Loops ? Length : 0;
        Passed = (Time, Time);
    }

    internal void Advance(float seconds)
    {
        var from = Time;
        var to = Time + seconds * Speed;
        if (float.IsFinite(to))
            Time = Clip.Loops ? to : Math.Clamp(to, 0, Length);

        Passed = (from, Time);
        if (_fade == 0)
            return;

        Weight = Math.Clamp(Weight + seconds * _fade, 0, 1);
        if (Weight == 1)
            _fade = 0;
    }

    /// <summary>After the step's events. An ended clip that is fading out shows its last pose until it is gone.</summary>
    internal void EndIfDone()
    {
        if (Clip.IsDestroyed || IsFadingOut && Weight == 0)
        {
            Stop();
            return;
        }

        if (IsFadingOut || !IsAtEnd)
            return;

        // The time stays, so that the progress reads 1.
        IsActive = false;
        Weight = _fade = 0;
    }
}
