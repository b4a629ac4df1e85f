namespace Engine;

public enum LoopKind
{
    Restart,
    /// <summary>Every second loop runs backwards.</summary>
    Yoyo,
    /// <summary>Each loop goes on where the one before ended.</summary>
    Incremental,
}

/// <summary>Calls back with a growing fraction. Born paused; lives until Kill or its target's end.</summary>
public sealed class Tween
{
    /// <summary>Keeps a loop without length from running for ever within a frame.</summary>
    private const float ShortestLoop = 0.001f;

    /// <summary>Advance's answer while there is more to do.</summary>
    private const float NotDone = -1;

    private readonly EngineObject _target;
    private readonly Action<float> _apply;
    private readonly Tween[] _steps = [];  // of a chain
    private Tween? _chain;                 // whose step this is

    private float _waited;  // of the delay
    private int _loop;      // loops done
    private float _time;    // in this loop; while a chain runs backwards, in its step
    private int _step;      // the chain's next one to finish; on the way back, those before it are left to undo
    private int _ready;     // the chain's loop that its steps stand ready for
    private float _raised;  // what the earlier loops of an incremental chain have added
    private bool _playing, _started, _done, _killed;
    private int _turn;      // changes with Restart and Kill, so that an advance under way ends

    private Tween(EngineObject target, float seconds, Action<float> apply)
    {
        _target = target;
        _apply = apply;
        Seconds = seconds;
    }

    private Tween(EngineObject target, Tween[] steps) : this(target, 0, _ => { })
    {
        _steps = steps;
        foreach (var step in steps)
        {
            if (step._steps.Length > 0 || step._chain is not null)
                throw new ArgumentException("A chain is made of single tweens that belong to no other chain");

            step._chain = this;
            step._playing = false;
            Seconds += step.Span;
        }
    }

    public static Tween Create(EngineObject target, float seconds, Action<float> apply) => new(target, seconds, apply);

    /// <summary>
    /// Runs the steps one after the other, each with its own delay, ease, loops and callbacks.
    /// From now on they obey the chain alone.
    /// </summary>
    public static Tween Chain(EngineObject target, List<Tween> steps) => new(target, steps.ToArray());

    /// <summary>Before the first loop.</summary>
    public float Delay;

    /// <summary>Length of a loop. A chain is as long as its steps, whatever is written here.</summary>
    public float Seconds;

    /// <summary>Of single tweens; a chain's steps have their own.</summary>
    public Ease Ease = Ease.Linear;

    /// <summary>-1 is endless.</summary>
    public int Loops = 1;

    public LoopKind LoopKind;

    /// <summary>Runs on real time. A chain's setting holds for its steps.</summary>
    public bool Unscaled;

    /// <summary>Once, after the first delay; at the end of each loop; after the last loop.</summary>
    public Action? Started, StepDone, Completed;

    public bool IsPlaying => Root is { _playing: true, IsOver: false };

    /// <summary>Whether the engine walks it. Kept here, so that a tween is never listed twice.</summary>
    internal bool IsListed;

    private Tween Root => _chain ?? this;
    private bool IsOver => _killed || !_target.Exists();
    private bool IsEndless => Loops < 0;
    private float LoopLength => Math.Max(Seconds, ShortestLoop);

    /// <summary>Seconds from the start of the delay to the end of the last loop.</summary>
    private float Span => IsEndless ? float.PositiveInfinity : Math.Max(Delay, 0) + LoopLength * Math.Max(Loops, 1);

    /// <summary>Begins, or goes on after a pause. A completed tween needs Restart.</summary>
    public void Play()
    {
        if (_chain is not null || IsOver || _done)
            return;

        _playing = true;
        MotionLoop.Add(this);
    }

    public void Pause()
    {
        if (_chain is null)
            _playing = false;
    }

    /// <summary>Back to the start, delay included, and play.</summary>
    public void Restart()
    {
        if (_chain is not null || IsOver)
            return;

        _turn++;
        Rewind(show: _started);
        Play();
    }

    /// <summary>Ends it where it is, without a callback.</summary>
    public void Kill()
    {
        if (_chain is not null)
            return;

        _turn++;
        _killed = true;
    }

    internal void Frame() => Advance(Unscaled ? Clock.RealDelta : Clock.Delta);

    /// <summary>Goes on by this time and returns what is left of it after the end, or NotDone.</summary>
    private float Advance(float seconds)
    {
        if (_waited < Delay)
        {
            _waited += seconds;
            if (_waited < Delay)
                return NotDone;

            seconds = _waited - Delay;
        }

        var turn = Root._turn;
        if (!_started)
        {
            _started = true;
            Call(Started);
        }

        while (GoesOn(turn))
        {
            seconds = _steps.Length == 0 ? AdvanceLoop(seconds) : AdvanceSteps(seconds);
            if (seconds < 0 || !GoesOn(turn))
                return NotDone;

            _loop++;
            _time = 0;
            var last = !IsEndless && _loop >= Loops;
            Call(StepDone);
            if (Root._turn != turn)
                return NotDone;

            if (last)
            {
                _done = true;
                if (_chain is null)
                    _playing = false;

                Call(Completed);
                return Root._turn == turn ? seconds : NotDone;
            }

            // The end stays to be seen until time goes on.
            if (seconds == 0)
                return NotDone;
        }

        return NotDone;
    }

    /// <summary>False as soon as a callback has paused, restarted or killed it, or ended its target.</summary>
    private bool GoesOn(int turn) => IsPlaying && Root._turn == turn;

    private float AdvanceLoop(float seconds)
    {
        _time += seconds;
        var over = _time - LoopLength;
        _time = Math.Min(_time, LoopLength);
        Show(_loop, _time / LoopLength);
        return over;
    }

    private void Show(int loop, float part)
    {
        var value = Easing.At(Ease, LoopKind == LoopKind.Yoyo && loop % 2 == 1 ? 1 - part : part);
        if (LoopKind == LoopKind.Incremental)
            value += loop;

        Guard.Call(_raised + value, _apply);
    }

    private static void Call(Action? callback)
    {
        if (callback is not null)
            Guard.Call(callback);
    }

    // The rest serves chains.

    private bool RunsBackwards => LoopKind == LoopKind.Yoyo && _loop % 2 == 1;

    private float AdvanceSteps(float seconds)
    {
        if (RunsBackwards)
            return UndoSteps(seconds);

        if (_ready != _loop)
            PrepareSteps();

        var turn = _turn;
        while (_step < _steps.Length)
        {
            seconds = _steps[_step].Advance(seconds);
            if (seconds < 0 || _turn != turn)
                return NotDone;

            _step++;
            if (!GoesOn(turn))
                return NotDone;
        }

        return seconds;
    }

    /// <summary>On the way back the steps only show their values: their callbacks belong to the way there.</summary>
    private float UndoSteps(float seconds)
    {
        _time += seconds;
        while (_step > 0)
        {
            var step = _steps[_step - 1];
            if (_time < step.Span)
            {
                step.ShowAt(step.Span - _time);
                return NotDone;
            }

            step.ShowAt(0);
            _time -= step.Span;
            _step--;
        }

        return _time;
    }

    private void ShowAt(float time)
    {
        var loops = Math.Max(time - Delay, 0) / LoopLength;
        var loop = Math.Min((int)loops, Math.Max(Loops, 1) - 1);
        Show(loop, loops - loop);
    }

    private void PrepareSteps()
    {
        // The last step first: where two steps move the same thing, the earlier one has the say at the start.
        for (var i = _steps.Length - 1; i >= 0; i--)
        {
            var step = _steps[i];
            var raised = LoopKind == LoopKind.Incremental ? step._raised + step.Reach : 0;
            step.Rewind(show: LoopKind == LoopKind.Restart);
            step._raised = raised;
        }

        _step = 0;
        _ready = _loop;
    }

    /// <summary>The fraction that the last loop ends with.</summary>
    private float Reach => LoopKind switch
    {
        LoopKind.Incremental => Math.Max(Loops, 1),
        LoopKind.Yoyo when Loops > 0 && Loops % 2 == 0 => 0,
        _ => 1,
    };

    private void Rewind(bool show)
    {
        _waited = _time = _raised = 0;
        _loop = _step = _ready = 0;
        _done = false;
        for (var i = _steps.Length - 1; i >= 0; i--)
            _steps[i].Rewind(show && _steps[i]._started);

        if (show && _steps.Length == 0)
            Show(0, 0);
    }
}
