/*
 * Runs an iterator piece by piece across frames. Start runs the first piece at once; after that
 * the passes of Routines call ContinueAt with the moment they stand for, IsDue compares it with
 * the stored wait, and Continue drives the iterator on top of the stack. MustWaitFor turns a
 * yielded value into the next wait or into more work at once. Completion, an exception and Stop
 * lead to End, which takes effect once because it lowers the host's count.
 */
using System.Collections;

namespace Engine;

public interface IWaitable { bool IsDone { get; } }

/// <summary>Work over several frames, hosted by a component.</summary>
public sealed class Routine : IWaitable
{
    private readonly Component _host;
    private readonly Stack<IEnumerator> _steps = new(1); // the innermost on top
    private bool _isMoving, _isStopped, _isAwaited;

    // What it waits for. At first that is any frame, this one too.
    private RoutineWait _wait = RoutineWait.NextFrame;
    /// <summary>
    /// Frame in which the last wait began. Frame numbers count up from 0, so -1 equals none of them
    /// and the first piece is due inside Start.
    /// </summary>
    private int _sinceFrame = -1;
    private double _until;
    private IWaitable? _awaited;

    private Routine(Component host) => _host = host;

    /// <summary>What ended the routine before its time.</summary>
    public Exception? Error { get; private set; }

    public bool IsDone { get; private set; }

    /// <summary>Runs the finally blocks. A routine that stops itself first goes on to its next wait.</summary>
    public void Stop()
    {
        _isStopped = true;
        // An iterator cannot be disposed reliably while it executes, so a stop from inside only
        // leaves the flag, and ContinueAt calls End after the move.
        if (!_isMoving)
            End();
    }

    internal static Routine Start(Component host, IEnumerator steps)
    {
        var routine = new Routine(host);
        if (!host.Exists() || !host.Node.ActiveInTree)
        {
            EngineLog.Write(LogKind.Error, $"Routine not started: {host.Name} is not active");
            // Done without End, because the host's count was not raised. Whoever yields this
            // routine goes straight on.
            routine.IsDone = true;
            return routine;
        }

        host.RoutineCount++;
        routine._steps.Push(steps);
        World.Running.Routines.Add(routine);
        routine.ContinueAt(RoutineWait.NextFrame);
        return routine;
    }

    internal bool IsOf(Component host) => _host == host;

    /// <summary>Goes on to the next wait if this is the moment it has waited for.</summary>
    internal void ContinueAt(RoutineWait moment)
    {
        if (IsDone || _isMoving)
            return;

        _isMoving = true;
        try
        {
            if (IsDue(moment))
                Continue();
        }
        catch (Exception e)
        {
            Error = e;
            EngineLog.Exception(e);
        }

        _isMoving = false;
        if (_isStopped || Error is not null || _steps.Count == 0)
            End();
    }

    /// <summary>
    /// EveryFrame may ask several times in one frame. A wait for the next frame that began in frame
    /// 7 is not due in any of those passes, but is in frame 8.
    /// </summary>
    private bool IsDue(RoutineWait moment) => moment != RoutineWait.NextFrame
        ? _wait == moment
        : _wait switch
        {
            RoutineWait.NextFrame => _sinceFrame != World.Running.FrameNumber,
            RoutineWait.GameTime => Clock.HasCome(_until, isReal: false),
            RoutineWait.RealTime => Clock.HasCome(_until, isReal: true),
            RoutineWait.Waitable => _awaited!.IsDone,
            _ => false,
        };

    private void Continue()
    {
        while (!_isStopped && _steps.TryPeek(out var steps))
        {
            if (!steps.MoveNext())
                (_steps.Pop() as IDisposable)?.Dispose();
            else if (MustWaitFor(steps.Current))
                return;
        }
    }

    /// <summary>What is done already holds nobody up, but time always passes until the next frame.</summary>
    private bool MustWaitFor(object? yielded)
    {
        _awaited = null;
        _sinceFrame = World.Running.FrameNumber;
        switch (yielded)
        {
            case TimedWait time:
                _wait = time.IsDone ? RoutineWait.NextFrame : time.IsReal ? RoutineWait.RealTime : RoutineWait.GameTime;
                _until = time.Until;
                // Its values are copied by now; from here on another routine may be handed this
                // object.
                Wait.GiveBack(time);
                return true;

            case Moment moment:
                _wait = moment.Wait;
                return true;

            case IWaitable waitable:
                _wait = RoutineWait.Waitable;
                _awaited = waitable;
                // Lets End ask for another pass in the same frame, in which this routine finds the
                // awaited one done.
                if (waitable is Routine routine)
                    routine._isAwaited = true;

                return !waitable.IsDone;

            case IEnumerator inner:
                _steps.Push(inner);
                return false;

            default:
                _wait = RoutineWait.NextFrame;
                return true;
        }
    }

    private void End()
    {
        if (IsDone)
            return;

        // Set before the finally blocks run, so that a Stop from one of them returns at once and
        // the count falls only once.
        IsDone = true;
        _awaited = null;
        while (_steps.TryPop(out var steps))
            Guard.Call(steps, static s => (s as IDisposable)?.Dispose());

        _host.RoutineCount--;
        World.Current?.Routines.NoteEnd(_isAwaited);
    }
}
