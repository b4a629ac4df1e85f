namespace Meridel.Server;

/// <summary>With a ticket the login server sends a player on to the lobby. It holds for a minute and for one use.</summary>
internal sealed class Tickets(Timers timers)
{
    private static readonly TimeSpan Life = TimeSpan.FromMinutes(1);

    private readonly Dictionary<string, int> _players = [];

    public string Issue(int player)
    {
        var ticket = Accounts.NewSecret();
        _players.Add(ticket, player);
        timers.After(Life, () => _players.Remove(ticket));
        return ticket;
    }

    public bool Redeem(int player, string ticket) => _players.Remove(ticket, out var owner) && owner == player;
}
