namespace Engine;

/// <summary>Plays clips on the nodes below one node, and blends them by weight.</summary>
internal sealed partial class ClipMixer(Node root)
{
    private readonly List<ClipState> _states = [];
    private readonly List<ClipState> _active = [];
    private readonly List<(ClipState Run, float Fade)> _waiting = [];

    /// <summary>Grows whenever a run may have begun or ended.</summary>
    public int Changes { get; private set; }

    public bool IsPlayingAny
    {
        get
        {
            foreach (var run in _active)
            {
                if (run.IsActive)
                    return true;
            }

            return false;
        }
    }

    /// <summary>The clip's first run, which it keeps.</summary>
    public ClipState StateOf(Clip clip)
    {
        foreach (var state in _states)
        {
            if (state.Clip == clip)
                return state;
        }

        return AddState(clip, Bind(clip));
    }

    /// <summary>The run that plays the clip now; of several the one that is not fading out.</summary>
    public ClipState? Playing(string clip)
    {
        ClipState? playing = null;
        foreach (var run in _active)
        {
            if (run.IsActive && run.Clip.Name == clip && playing is null or { IsFadingOut: true })
                playing = run;
        }

        return playing;
    }

    public void ResetSpeeds()
    {
        foreach (var state in _states)
            state.Speed = 1;
    }

    /// <summary>Fades all others out, also those that wait.</summary>
    public void FadeTo(ClipState run, float seconds)
    {
        _waiting.Clear();
        Begin(run, seconds);
    }

    private void Begin(ClipState run, float seconds)
    {
        foreach (var other in _active)
        {
            if (other != run && other.IsActive)
                other.FadeOut(seconds);
        }

        // With no other run to go on from, the nodes still stand as an earlier life left them.
        if (!IsPlayingAny)
            MotionLoop.PoseBeforeDrawing(this);

        run.FadeIn(seconds);
        if (!_active.Contains(run))
            _active.Add(run);

        NoteChange();
    }

    /// <summary>A second run of the clip from its start, at the speed of the first.</summary>
    public ClipState FadeAgain(Clip clip, float seconds, bool now)
    {
        var first = StateOf(clip);
        var run = SpareRun(first) ?? AddState(clip, first.Slots);
        run.Speed = first.Speed;
        run.Stop();
        if (now || !IsPlayingAny)
            FadeTo(run, seconds);
        else
            _waiting.Add((run, seconds));

        return run;
    }

    /// <summary>Stops and rewinds every run of the clip, or all there are.</summary>
    public void Stop(string? clip = null)
    {
        for (var i = _waiting.Count - 1; i >= 0; i--)
        {
            if (clip is null || _waiting[i].Run.Clip.Name == clip)
                _waiting.RemoveAt(i);
        }

        foreach (var state in _states)
        {
            if (clip is null || state.Clip.Name == clip)
                state.Stop();
        }

        NoteChange();
    }

    public void Rewind(string? clip = null)
    {
        foreach (var state in _states)
        {
            if (clip is null || state.Clip.Name == clip)
                state.Rewind();
        }
    }

    /// <summary>Moves all runs on and writes the pose. Their events follow when every player stands in its pose.</summary>
    public void Advance(float seconds)
    {
        if (_active.Count == 0)
            return;

        foreach (var run in _active)
        {
            if (run.IsActive)
                run.Advance(seconds);
        }

        WritePose();
    }

    /// <summary>The end of a step: raises its events, then lets go of what has ended.</summary>
    public void Finish(IClipEvents? listener)
    {
        // A listener may start others. They stand at the end and have passed nothing yet.
        for (var i = 0; i < _active.Count; i++)
        {
            if (_active[i].IsActive && _active[i].Clip.HasEvents)
                RaiseEvents(_active[i], listener);
        }

        if (_waiting.Count > 0 && AllEnded())
        {
            // They fade out in their last pose.
            var (next, fade) = _waiting[0];
            _waiting.RemoveAt(0);
            Begin(next, fade);
        }

        var kept = 0;
        for (var i = 0; i < _active.Count; i++)
        {
            var run = _active[i];
            run.EndIfDone();
            if (run.IsActive)
                _active[kept++] = run;
        }

        if (kept < _active.Count)
        {
            _active.RemoveRange(kept, _active.Count - kept);
            NoteChange();
        }
    }

    private void NoteChange()
    {
        Changes++;
        _isSettled = false;
    }

    private bool AllEnded()
    {
        foreach (var run in _active)
        {
            if (run is { IsActive: true, IsAtEnd: false })
                return false;
        }

        return true;
    }

    private ClipState? SpareRun(ClipState first)
    {
        foreach (var state in _states)
        {
            if (state != first && state.Clip == first.Clip && !state.IsActive && !IsWaiting(state))
                return state;
        }

        return null;
    }

    private bool IsWaiting(ClipState state)
    {
        foreach (var (run, _) in _waiting)
        {
            if (run == state)
                return true;
        }

        return false;
    }

    private ClipState AddState(Clip clip, int[] slots)
    {
        var state = new ClipState(clip, slots);
        _states.Add(state);
        return state;
    }
}
