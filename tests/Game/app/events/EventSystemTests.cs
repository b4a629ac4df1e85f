/*
 * Checks how EventSystem hands an event to the subscribers of its id, by comparing the list of
 * recorded calls as a whole, so that order and number both count.
 */
namespace Game.Tests;

public class EventSystemTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly EventSystem _events = new();
    private readonly List<string> _calls = [];

    public EventSystemTests() => _events.Startup();

    public void Dispose() => _world.Dispose();

    [Fact]
    public void Callbacks_run_in_order_of_subscription_until_they_leave()
    {
        // Named functions, because UnSubscribe needs a delegate equal to the subscribed one; two
        // separate lambdas would not be equal.
        void First(object? o) => _calls.Add($"first {o}");
        void Second(object? o) => _calls.Add($"second {o}");
        _events.Subscribe(18, First);
        _events.Subscribe(18, Second);

        _events.Fire(18, "a");
        _events.UnSubscribe(18, First);
        _events.Fire(18, "b");
        _events.UnSubscribe(18, Second);
        _events.Fire(18, "c");

        Assert.Equal(["first a", "second a", "second b"], _calls);
    }

    [Fact]
    public void A_callback_that_throws_costs_one_line_and_ends_its_firing()
    {
        _events.Subscribe(4, _ => throw new InvalidOperationException("broken"));
        // Subscribed after the one that throws, so an empty list proves that the exception ended
        // the firing.
        _events.Subscribe(4, _ => _calls.Add("never"));

        _events.Fire(4, null);

        _world.ExpectError("EventSystem.Fire : eventId 4 broken");
        Assert.Empty(_calls);
    }
}
