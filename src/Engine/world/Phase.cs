using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// A moment of the frame at which every running component with the interface <typeparamref name="T"/> is called, in
/// order. What appears or comes back meanwhile waits for the next time.
/// </summary>
/// <param name="bit">Marks the members of this phase in Component.Phases; the world itself uses the lowest five.</param>
internal sealed class Phase<T>(int bit, Action<T> call) where T : class
{
    private readonly List<Component> _arrivals = [];
    private Component[] _members = new Component[64];
    private int _count;

    /// <summary>Told of every component that begins to run.</summary>
    public void Offer(Component component)
    {
        if (component is not T || (component.Phases & bit) != 0)
            return;

        component.Phases |= bit;
        _arrivals.Add(component);
    }

    public void Run()
    {
        TakeArrivals();

        var arrivals = Component.Arrivals;
        var kept = 0;
        for (var i = 0; i < _count; i++)
        {
            var member = _members[i];
            if (!member.IsRunning)
            {
                member.Phases &= ~bit;
                continue;
            }

            if (kept++ != i)
                _members[kept - 1] = member;

            if (member.Arrival <= arrivals)
                Guard.Call(Unsafe.As<T>(member), call); // Offer has checked the type
        }

        Array.Clear(_members, kept, _count - kept);
        _count = kept;
    }

    private void TakeArrivals()
    {
        if (_arrivals.Count == 0)
            return;

        foreach (var arrival in _arrivals)
        {
            if (!arrival.IsRunning)
            {
                arrival.Phases &= ~bit;
                continue;
            }

            if (_count == _members.Length)
                Array.Resize(ref _members, _count * 2);

            var place = PlaceOf(arrival);
            Array.Copy(_members, place, _members, place + 1, _count++ - place);
            _members[place] = arrival;
        }

        _arrivals.Clear();
    }

    /// <summary>The newest belong at the end, but whoever comes back goes where it was.</summary>
    private int PlaceOf(Component arrival)
    {
        var (low, high) = (0, _count);
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (_members[middle].CallOrder < arrival.CallOrder)
                low = middle + 1;
            else
                high = middle;
        }

        return low;
    }
}
