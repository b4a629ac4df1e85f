namespace Engine;

/// <summary>The kinds of waits, as the moments of a frame that end them.</summary>
internal enum RoutineWait { NextFrame, GameTime, RealTime, Waitable, FixedStep, FrameEnd }

/// <summary>All routines, in the order they were started.</summary>
internal sealed class Routines
{
    private readonly List<Routine> _all = [];
    private bool _haveEnded, _haveFreed;

    public int Count => _all.Count;

    public void Add(Routine routine) => _all.Add(routine);

    public void NoteEnd(bool wasAwaited)
    {
        _haveEnded = true;
        _haveFreed |= wasAwaited;
    }

    public void StopAllOf(Component host)
    {
        for (var i = 0; i < _all.Count; i++)
        {
            if (_all[i].IsOf(host))
                _all[i].Stop();
        }
    }

    public void FixedStep() => Continue(RoutineWait.FixedStep);

    /// <summary>Whoever waited for a routine that ends here goes on in the same frame: a chain of ten costs no ten frames.</summary>
    public void EveryFrame()
    {
        do
        {
            _haveFreed = false;
            Continue(RoutineWait.NextFrame);
        }
        while (_haveFreed);
    }

    public void FrameEnd() => Continue(RoutineWait.FrameEnd);

    private void Continue(RoutineWait moment)
    {
        // Those started meanwhile have had their first part.
        var count = _all.Count;
        for (var i = 0; i < count; i++)
            _all[i].ContinueAt(moment);

        if (!_haveEnded)
            return;

        _haveEnded = false;
        _all.RemoveAll(static r => r.IsDone);
    }
}
