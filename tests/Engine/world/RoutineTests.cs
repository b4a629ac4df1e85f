/*
 * Runs enumerators as routines on a component and checks in which frame, and in which order, their
 * parts are executed. The routines write words into Diary; the tests advance the world by frames
 * and compare what Diary.Read returns, which is what was written since the last read. A read whose
 * result is dropped just clears the words of the start. The constructor begins the diary and makes
 * the host on which most routines run.
 */
using System.Collections;

namespace Engine.Tests;

public class RoutineTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly Component _host;

    public RoutineTests()
    {
        Diary.Begin();
        _host = new Node("host").Add<Host>();
    }

    public void Dispose() => _world.Dispose();

    [Fact]
    public void The_first_part_runs_at_once_and_the_next_one_in_the_next_frame()
    {
        // Two waits divide the routine into three parts. The first is executed inside Run, before
        // any frame, and a yielded null waits for the next frame.
        _host.Run(Parts("r", null, null));
        Assert.Equal("r0", Diary.Read());

        _world.Frame();
        Assert.Equal("r1", Diary.Read());
        _world.Frame();
        Assert.Equal("r2", Diary.Read());
    }

    [Fact]
    public void A_wait_for_the_next_frame_never_ends_in_the_same()
    {
        // Both routines start in the middle of a frame, at different places in it, and neither may
        // resume later in that frame. The brackets are needed: a lone null would be taken as the
        // params array itself, and Parts would fail at its Length.
        MainThread.Post(() => _host.Run(Parts("early", [null])));
        _host.Repeat(() => _host.Run(Parts("late", [null])), 0, 100);

        _world.Frame();
        Assert.Equal("early0, late0", Diary.Read());
        _world.Frame();
        Assert.Equal("early1, late1", Diary.Read());
    }

    [Fact]
    public void Routines_go_on_in_the_order_of_their_start()
    {
        _host.Run(Parts("a", Wait.Seconds(0.01f), null));
        _host.Run(Parts("b", null, Wait.Seconds(0.01f)));
        // A wait that is already over costs no frame, so c gets to c1 at once and stays one part
        // ahead of the others. The waits of a and b are of different kinds in each frame, yet a
        // goes before b both times.
        _host.Run(Parts("c", new Flag { IsDone = true }, null, null));
        Assert.Equal("a0, b0, c0, c1", Diary.Read());

        _world.Frame();
        _world.Frame();
        Assert.Equal("a1, b1, c2, a2, b2, c3", Diary.Read());
    }

    [Fact]
    public void A_yielded_enumerator_runs_in_place()
    {
        _host.Run(Outer());
        // The empty enumerator ends without taking a frame, so "on" follows directly. After the
        // inner one has ended, the outer one also continues in the same frame.
        Assert.Equal("outer, empty0, on, inner0", Diary.Read());

        _world.Frame();
        Assert.Equal("inner1, end", Diary.Read());

        static IEnumerator Outer()
        {
            Diary.Write("outer");
            yield return Parts("empty");
            Diary.Write("on");
            yield return Parts("inner", [null]);
            Diary.Write("end");
        }
    }

    [Fact]
    public void Who_waits_for_a_routine_goes_on_in_the_frame_in_which_it_ends()
    {
        // Three routines wait for one another in a row, and the innermost waits for Last. When
        // that one ends, the whole row must resolve within the frame, from the inside out, and not
        // lose a frame at each link.
        _host.Run(Chain(3));
        Assert.Equal("", Diary.Read());

        _world.Frame();
        Assert.Equal("last1, 1, 2, 3", Diary.Read());

        IEnumerator Chain(int length)
        {
            yield return _host.Run(length == 1 ? Last() : Chain(length - 1));
            Diary.Write($"{length}");
        }

        static IEnumerator Last()
        {
            yield return null;
            Diary.Write("last1");
        }
    }

    [Fact]
    public void An_exception_ends_its_routine_alone_and_can_be_read()
    {
        // The exception leaves Inner, passes through Broken and runs its finally block. The
        // watcher is then resumed as after a normal end and finds the exception in Error, while
        // the third routine goes on undisturbed.
        var broken = _host.Run(Broken());
        _host.Run(Watcher());
        _host.Run(Parts("other", [null]));
        Diary.Read();

        _world.Frame();

        Assert.Equal("cleaned, broken told, other1", Diary.Read());
        Assert.True(broken.IsDone);
        _world.ExpectError("InvalidOperationException: broken");

        static IEnumerator Broken()
        {
            try
            {
                yield return null;
                yield return Inner();
            }
            finally
            {
                Diary.Write("cleaned");
            }
        }

        // Being an iterator, this throws at its first step and not when Broken calls it, so the
        // exception comes out of a nested enumerator.
        static IEnumerator Inner()
        {
            throw new InvalidOperationException("broken");
#pragma warning disable CS0162 // makes this an iterator
            yield break;
#pragma warning restore CS0162
        }

        IEnumerator Watcher()
        {
            yield return broken;
            Diary.Write($"{broken.Error!.Message} told");
        }
    }

    [Fact]
    public void Stopping_runs_the_finally_blocks_from_the_inside_out()
    {
        var routine = _host.Run(Guarded("outer", Guarded("inner", null)));

        routine.Stop();
        // Stopping again has no effect: each finally block has written just once.
        routine.Stop();
        _world.Frame();

        Assert.Equal("inner cleaned, outer cleaned", Diary.Read());
        Assert.True(routine.IsDone);
        // A stopped routine is done but has not failed, so Error stays null.
        Assert.Null(routine.Error);
    }

    [Fact]
    public void A_routine_can_stop_all_of_its_host_and_itself()
    {
        var other = new Node("other").Add<Host>();
        other.Run(Parts("other", [null]));
        _host.Run(Guarded("first", null));
        _host.Run(Stopper());
        Diary.Read();

        // The second frame would bring "never" if the stopped routine were resumed after all.
        _world.Frame(2);

        Assert.Equal("other1, first cleaned, still here, itself cleaned", Diary.Read());

        IEnumerator Stopper()
        {
            try
            {
                yield return null;
                // The routine stops itself in the middle of a step. It therefore runs on to its
                // next yield, and its finally block is executed then, while the other routine of
                // the host is cleaned up at once. The routine on the other node is not touched.
                _host.StopRoutines();
                Diary.Write("still here");
                yield return null;
                Diary.Write("never");
            }
            finally
            {
                Diary.Write("itself cleaned");
            }
        }
    }

    [Fact]
    public void Routines_end_with_the_activity_of_their_node_and_outlive_a_disabled_host()
    {
        var routine = _host.Run(Guarded("it", Parts("r", null, null, null)));
        // Disabling the component leaves the routine running, so r1 still comes. Switching off the
        // node ends it immediately, without waiting for a frame.
        _host.Enabled = false;
        _world.Frame();
        Assert.Equal("r0, r1", Diary.Read());

        _host.Node.Active = false;
        Assert.Equal("it cleaned", Diary.Read());
        Assert.True(routine.IsDone);

        // On an inactive node Run returns a routine that is already done, and not even its first
        // part has been executed.
        var late = _host.Run(Parts("late"));
        Assert.True(late.IsDone);
        Assert.Equal("", Diary.Read());
        _world.ExpectError("host is not active");
    }

    [Fact]
    public void Seconds_count_game_time_and_real_seconds_do_not()
    {
        Clock.Scale = 3;
        _host.Run(Parts("game", Wait.Seconds(0.25f)));
        _host.Run(Parts("real", Wait.RealSeconds(0.25f)));
        Diary.Read();

        // Two frames are 0.2 real seconds but 0.6 game seconds at scale 3, so just the game wait
        // of 0.25 is over. The third frame brings the real time to 0.3.
        _world.Frame(2, 0.1f);
        Assert.Equal("game1", Diary.Read());
        _world.Frame(1, 0.1f);
        Assert.Equal("real1", Diary.Read());
    }

    [Fact]
    public void Waits_of_a_step_end_in_the_step_and_those_of_the_frame_at_its_end()
    {
        // At double speed a frame holds two fixed steps, which is why r1 and r2 share one. The
        // second frame brings r3 in a step and r4 at its end; a wait for the frame's end that
        // begins there lasts until the next one, hence r5 alone.
        Clock.Scale = 2;
        _host.Run(Parts("r", Wait.FixedStep, Wait.FixedStep, Wait.FixedStep, Wait.FrameEnd, Wait.FrameEnd));
        Diary.Read();

        _world.Frame();
        Assert.Equal("r1, r2", Diary.Read());
        _world.Frame();
        Assert.Equal("r3, r4", Diary.Read());
        _world.Frame();
        Assert.Equal("r5", Diary.Read());
    }

    [Fact]
    public void Repeated_calls_keep_their_rhythm_and_survive_an_exception()
    {
        var calls = 0;
        // The first call is due after 0.1 seconds, the others 0.15 apart. The call due at 0.25
        // comes in the frame at 0.3, but the next is still due at 0.4. Counted from the late call
        // instead, there would be five calls and not seven.
        var repeat = _host.Repeat(() => throw new InvalidOperationException($"call {++calls}"), 0.1f, 0.15f);

        _world.Frame(10, 0.1f); // due at 0.1, 0.25, 0.4, 0.55, 0.7, 0.85 and 1

        Assert.Equal(7, calls);
        repeat.Stop();
        _world.Frame(5, 0.1f);
        for (var i = 1; i <= 7; i++)
            _world.ExpectError($"call {i}");
    }

    // Writes name0, then after each wait name1, name2, ...
    private static IEnumerator Parts(string name, params IWaitable?[] waits)
    {
        Diary.Write($"{name}0");
        for (var i = 0; i < waits.Length; i++)
        {
            yield return waits[i];
            Diary.Write($"{name}{i + 1}");
        }
    }

    /// <summary>
    /// With null inside, it waits a frame; with an enumerator, it runs that one first. The last
    /// word is written at a normal end as well as at a stop.
    /// </summary>
    private static IEnumerator Guarded(string name, object? inner)
    {
        try
        {
            yield return inner;
        }
        finally
        {
            Diary.Write($"{name} cleaned");
        }
    }

    private sealed class Host : Component;

    private sealed class Flag : IWaitable
    {
        public bool IsDone { get; set; }
    }
}
