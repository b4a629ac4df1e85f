namespace Engine;

/// <summary>
/// Runs its steps one after the other, each with its own delay, ease, loops and callbacks. The steps obey the chain alone.
/// </summary>
public sealed class TweenChain : Tween
{
    private readonly Tween[] _steps;
    private int _next;  // the step to finish; on the way back, those before it are left to undo
    private int _ready; // the loop that the steps stand ready for

    internal TweenChain(EngineObject target, Tween[] steps) : base(target, 0, _ => { })
    {
        _steps = steps;
        foreach (var step in steps)
        {
            step.Join(this);
            Seconds += step.Span;
        }
    }

    private bool RunsBackwards => LoopKind == LoopKind.Yoyo && LoopsDone % 2 == 1;

    private protected override float AdvanceLoop(float seconds)
    {
        if (RunsBackwards)
            return Undo(seconds);

        if (_ready != LoopsDone)
            Prepare();

        var turn = Turn;
        while (_next < _steps.Length)
        {
            seconds = _steps[_next].Advance(seconds);
            if (seconds < 0 || Turn != turn)
                return NotDone;

            _next++;
            if (!GoesOn(turn))
                return NotDone;
        }

        return seconds;
    }

    internal override void Rewind(bool show)
    {
        base.Rewind(show: false);
        _next = _ready = 0;
        for (var i = _steps.Length - 1; i >= 0; i--)
            _steps[i].Rewind(show && _steps[i].HasStarted);
    }

    /// <summary>On the way back the steps only show their values: their callbacks belong to the way there.</summary>
    private float Undo(float seconds)
    {
        TimeInLoop += seconds;
        while (_next > 0)
        {
            var step = _steps[_next - 1];
            if (TimeInLoop < step.Span)
            {
                step.ShowAt(step.Span - TimeInLoop);
                return NotDone;
            }

            step.ShowAt(0);
            TimeInLoop -= step.Span;
            _next--;
        }

        return TimeInLoop;
    }

    private void Prepare()
    {
        // The last step first: where two steps move the same thing, the earlier one has the say at the start.
        for (var i = _steps.Length - 1; i >= 0; i--)
        {
            if (LoopKind == LoopKind.Incremental)
                _steps[i].RewindRaised();
            else
                _steps[i].Rewind(show: LoopKind == LoopKind.Restart);
        }

        _next = 0;
        _ready = LoopsDone;
    }
}
