namespace Meridel.Server;

/// <summary>All battles that have not ended. A player has a seat in one at most.</summary>
internal sealed class Battles(PracticeServer server, ReplayShelf replays)
{
    private readonly Dictionary<int, Seat> _seats = []; // by player
    private readonly Dictionary<int, Seat> _late = []; // in battles that have just ended
    private long _lastNumber = replays.NewestBattle;

    /// <summary>A battle is over for this human before it was loaded.</summary>
    public event Action<Seat, CombatRefusal>? CalledOff;

    /// <summary>A battle is over for this human, and has brought him so much experience.</summary>
    public event Action<Seat, Outcome, int>? Ended;

    public bool IsEmpty => _seats.Count == 0;

    public ReplayShelf Replays => replays;

    public Seat? SeatOf(int player) => _seats.GetValueOrDefault(player);

    /// <summary>Null when he may not enter. Who was away when his battle ended may still come to see that.</summary>
    public Seat? SeatFor(EnterRoom request)
    {
        var seat = SeatOf(request.PlayerId) ?? _late.GetValueOrDefault(request.PlayerId);
        return seat?.Admits(request) == true ? seat : null;
    }

    /// <param name="second">Null for the computer.</param>
    public Battle Open(Stage stage, Entrant first, Entrant? second)
    {
        // Replays are named after the number, and outlive the server. A time in milliseconds also fits a number of Lua.
        _lastNumber = Math.Max(_lastNumber + 1, server.Timers.Date.ToUnixTimeMilliseconds());
        var battle = new Battle(server, this, _lastNumber, stage, first, second);
        foreach (var seat in battle.Humans)
            _seats.Add(seat.Entrant.Id, seat);

        server.Log.Add($"room {battle.Number}", $"opened on stage {stage.Id}", 0);
        return battle;
    }

    public void OnLastCall()
    {
        foreach (var seat in _seats.Values)
            seat.Battle.OnLastCall();
    }

    public void CallOff(Seat seat, CombatRefusal reason)
    {
        _seats.Remove(seat.Entrant.Id);
        CalledOff?.Invoke(seat, reason);
    }

    public void End(Seat seat, Outcome outcome, int gained)
    {
        _seats.Remove(seat.Entrant.Id);
        if (seat.Farewell is not null)
            AwaitLate(seat);

        server.Log.Add($"room {seat.Battle.Number}", $"ended for player {seat.Player}: {outcome}", 0);
        Ended?.Invoke(seat, outcome, gained);
    }

    private void AwaitLate(Seat seat)
    {
        var player = seat.Entrant.Id;
        _late[player] = seat;
        server.Timers.After(Battle.LongestFarewell, () =>
        {
            if (_late.GetValueOrDefault(player) == seat)
                _late.Remove(player);
        });
    }
}
