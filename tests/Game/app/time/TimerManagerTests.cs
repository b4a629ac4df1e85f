/*
 * Checks a timer manager that calls back with a timer's id when its interval has passed. The tests
 * add timers, let game time run without updating the manager, and then call Update, so several
 * turns can be due at once. The callback records ids in _fired, and in two tests it also changes
 * the manager in the middle of an Update.
 */
namespace Game.Tests;

public class TimerManagerTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly List<int> _fired = [];

    public void Dispose() => _world.Dispose();

    private TimerManager Manager => field ??= new TimerManager(_fired.Add);

    // Game time at 0.1 s a frame; three fixed steps each.
    private void Run(float seconds)
    {
        // The 0.01 s of slack keeps rounding in the summed frame times from adding a frame.
        for (var end = Clock.Now + seconds - 0.01f; Clock.Now < end;)
            _world.Frame(1, 0.1f);
    }

    [Fact]
    public void A_counted_timer_fires_as_often_as_it_missed_and_ends()
    {
        Manager.AddTimer(7, 0.5f, 3);
        Run(0.4f);
        Manager.Update();
        Assert.Empty(_fired);

        // Time is now 1.1 s, so the turns at 0.5 and 1.0 are both due and one Update delivers
        // them.
        Run(0.7f);
        Manager.Update();
        Assert.Equal([7, 7], _fired);

        // Many intervals pass, but the count of 3 leaves one turn to fire.
        Run(5);
        Manager.Update();
        Manager.Update();
        Assert.Equal([7, 7, 7], _fired);
    }

    [Fact]
    public void A_removed_timer_is_silent_even_when_its_own_callback_removes_it()
    {
        // The callback captures the variable, which has to exist before the manager does.
        TimerManager manager = null!;
        manager = new TimerManager(id =>
        {
            _fired.Add(id);
            manager.RemoveTimer(1);
            // A timer added during an Update starts from the present time, so 9 isn't due in that
            // same Update.
            manager.AddTimer(9, 0.1f);
        });
        manager.AddTimer(1, 0.1f);
        // The id is added twice and is several turns behind, yet removing it in its first callback
        // must silence all of that.
        manager.AddTimer(1, 0.1f);
        manager.AddTimer(2, 0.4f, 1);

        Run(0.45f);
        manager.Update();

        Assert.Equal([1, 2], _fired);
    }

    [Fact]
    public void A_callback_may_release_the_manager()
    {
        TimerManager manager = null!;
        manager = new TimerManager(id =>
        {
            _fired.Add(id);
            // Timer 2 is due in the same Update, but must not fire once the manager is released.
            manager.Release();
        });
        manager.AddTimer(1, 0.1f);
        manager.AddTimer(2, 0.1f);

        Run(1);
        manager.Update();
        manager.Update();

        Assert.Equal([1], _fired);
    }

    [Fact]
    public void A_timer_without_interval_fires_once_a_second()
    {
        // An interval of 0 is replaced by 1 s, which gives the turns at 1 and 2 within 2.1 s.
        Manager.AddTimer(3, 0);
        _world.ExpectError("AddTimer invalid trigger interval, set to 1.");

        Run(2.1f);
        Manager.Update();

        Assert.Equal([3, 3], _fired);
    }
}
