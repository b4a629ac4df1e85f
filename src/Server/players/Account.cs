namespace Meridel.Server;

/// <summary>A deck as it is stored.</summary>
internal sealed record Deck(string Name, int[] Cards);

/// <summary>How a battle has ended for a player.</summary>
internal sealed record BattleEnd(long Room, Outcome Outcome, int Gained);

/// <summary>
/// A player. The secret that signs him in is known to his game alone; here is only its hash. A change makes a new
/// record, so that a worker can write the old ones meanwhile.
/// </summary>
internal sealed record Account
{
    public required int Id { get; init; }

    /// <summary>The same in all accounts of a file.</summary>
    public string? Server { get; init; }

    public required string Login { get; init; }
    public required string SecretHash { get; init; }
    public required string Name { get; init; }
    public long Experience { get; init; }
    public required Deck[] Decks { get; init; }

    /// <summary>Of his last battle, until he knows of it.</summary>
    public BattleEnd? UnseenEnd { get; init; }

    /// <summary>He has neither changed a deck nor asked for a battle: he has nothing to lose.</summary>
    public bool IsBlank { get; init; }
}
