namespace Meridel.Server;

/// <summary>Who wants to fight, and with which cards.</summary>
/// <param name="Id">Of his account.</param>
internal sealed record Entrant(int Id, string Name, string Country, int[] Cards)
{
    public const int Computer = -1; // as the id

    /// <summary>Of his game's battles.</summary>
    public string Version { get; init; } = "";
}

/// <summary>One side of a battle. It stays while connections come and go.</summary>
internal sealed class Seat
{
    public Seat(Battle battle, byte player, Entrant entrant, Hand hand, Timers timers)
    {
        Battle = battle;
        Player = player;
        Entrant = entrant;
        Hand = hand;
        Forfeit = new Alarm(timers, () => battle.GiveUp(this));
        Refight = new Alarm(timers, () => battle.LetGoOn(this));
    }

    public Battle Battle { get; }

    /// <summary>0 or 1, which is also his team.</summary>
    public byte Player { get; }

    public Entrant Entrant { get; }
    public Hand Hand { get; }
    public string Token { get; } = Secrets.New();
    public int[] Skins { get; set; } = [];

    /// <summary>Is set while the battle waits for him.</summary>
    public Alarm Forfeit { get; }

    /// <summary>Is set while his game, started anew, sets the stage up.</summary>
    public Alarm Refight { get; }

    /// <summary>His game fights again what the server knows already.</summary>
    public bool IsRefighting { get; set; }

    /// <summary>He has told how it stands on the last step of the battle's time.</summary>
    public bool HasReportedEnd { get; set; }

    public Peer? Peer { get; set; }

    /// <summary>His game stands on the stage, and is sent all that happens there.</summary>
    public bool IsLoaded { get; set; }

    /// <summary>Tells him how the battle has ended. None before, and none when he cannot come back to it.</summary>
    public Action? Farewell { get; set; }

    public bool IsComputer => Entrant.Id == Entrant.Computer;

    /// <summary>He was sent to the stage, and his connection is gone.</summary>
    public bool HasLeft => Peer is null && Battle.Phase != RoomStatus.Connecting;

    public bool Admits(EnterRoom request) => request.Room == Battle.Number && Secrets.AreSame(request.Token, Token);

    /// <summary>What happens on the stage. Who is not there is told how it stands when he comes.</summary>
    public void Tell(ushort id, ByteBuffer body)
    {
        if (IsLoaded)
            Peer?.Send(id, body);
    }

    public void Tell(ushort id, Action<ByteBuffer>? write = null)
    {
        if (IsLoaded)
            Peer?.Send(id, write);
    }
}
