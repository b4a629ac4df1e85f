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
public class Tween
{
    /// <summary>Keeps a loop without length from running for ever within a frame.</summary>
    private const float ShortestLoop = 0.001f;

    /// <summary>Advance's answer while there is more to do.</summary>
    private protected const float NotDone = -1;

    private readonly EngineObject _target;
    private readonly Action<float> _apply;
    private TweenChain? _chain; // whose step this is

    private float _waited; // of the delay
    private float _raised; // what the earlier loops of an incremental chain have added
    private bool _playing, _started, _done, _killed;
    private int _turn;     // changes with Restart and Kill, so that an advance under way ends

    private protected Tween(EngineObject target, float seconds, Action<float> apply)
    {
        _target = target;
        _apply = apply;
        Seconds = seconds;
    }

    public static Tween Create(EngineObject target, float seconds, Action<float> apply) => new(target, seconds, apply);

    /// <summary>
    /// Runs the steps one after the other, each with its own delay, ease, loops and callbacks.
    /// From now on they obey the chain alone.
    /// </summary>
    public static Tween Chain(EngineObject target, List<Tween> steps) => new TweenChain(target, steps.ToArray());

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

    private protected int LoopsDone { get; private set; }
    private protected float TimeInLoop { get; set; } // while a chain runs backwards, in its step
    private protected int Turn => _turn;

    private Tween Root => _chain ?? this;
    private bool IsOver => _killed || !_target.Exists();
    private bool IsEndless => Loops < 0;
    private float LoopLength => Math.Max(Seconds, ShortestLoop);

    /// <summary>Seconds from the start of the delay to the end of the last loop.</summary>
    internal float Span => IsEndless ? float.PositiveInfinity : Math.Max(Delay, 0) + LoopLength * Math.Max(Loops, 1);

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
    internal float Advance(float seconds)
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
            seconds = AdvanceLoop(seconds);
            if (seconds < 0 || !GoesOn(turn))
                return NotDone;

            LoopsDone++;
            TimeInLoop = 0;
            var last = !IsEndless && LoopsDone >= Loops;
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
    private protected bool GoesOn(int turn) => IsPlaying && Root._turn == turn;

    /// <returns>What is left of the time after the end of this loop, or NotDone.</returns>
    private protected virtual float AdvanceLoop(float seconds)
    {
        TimeInLoop += seconds;
        var over = TimeInLoop - LoopLength;
        TimeInLoop = Math.Min(TimeInLoop, LoopLength);
        Show(LoopsDone, TimeInLoop / LoopLength);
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

    // What a chain asks of its steps.

    internal bool HasStarted => _started;

    internal void Join(TweenChain chain)
    {
        if (this is TweenChain || _chain is not null)
            throw new ArgumentException("A chain is made of single tweens that belong to no other chain");

        _chain = chain;
        _playing = false;
    }

    /// <summary>Shows the value of this time, without a callback.</summary>
    internal void ShowAt(float time)
    {
        var loops = Math.Max(time - Delay, 0) / LoopLength;
        var loop = Math.Min((int)loops, Math.Max(Loops, 1) - 1);
        Show(loop, loops - loop);
    }

    /// <summary>Back to the start of the delay.</summary>
    internal virtual void Rewind(bool show)
    {
        _waited = _raised = TimeInLoop = 0;
        LoopsDone = 0;
        _done = false;
        if (show)
            Show(0, 0);
    }

    /// <summary>Back to the start, but its values go on from where they have ended.</summary>
    internal void RewindRaised()
    {
        var raised = _raised + Reach;
        Rewind(show: false);
        _raised = raised;
    }

    /// <summary>The fraction that the last loop ends with.</summary>
    private float Reach => LoopKind switch
    {
        LoopKind.Incremental => Math.Max(Loops, 1),
        LoopKind.Yoyo when Loops > 0 && Loops % 2 == 0 => 0,
        _ => 1,
    };
}
