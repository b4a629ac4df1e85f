namespace Meridel.Server;

/// <summary>
/// With a ticket the login server sends a player on to the lobby. His newest one holds, for a minute and for one use.
/// </summary>
internal sealed class Tickets(Timers timers)
{
    private static readonly TimeSpan Life = TimeSpan.FromMinutes(1);

    private readonly Dictionary<int, (string Text, Timers.Entry End)> _tickets = [];

    public string Issue(int player)
    {
        Void(player);
        var ticket = Secrets.New();
        _tickets[player] = (ticket, timers.After(Life, () => Void(player)));
        return ticket;
    }

    public bool Redeem(int player, string ticket)
    {
        if (!_tickets.TryGetValue(player, out var issued) || !Secrets.AreSame(issued.Text, ticket))
            return false;

        Void(player);
        return true;
    }

    private void Void(int player)
    {
        if (_tickets.Remove(player, out var ticket))
            timers.Cancel(ticket.End);
    }
}
