namespace Meridel.Server;

/// <summary>A deck as it is stored.</summary>
internal sealed record Deck(string Name, int[] Cards);

/// <summary>How a battle has ended for a player.</summary>
internal sealed record BattleEnd(long Room, Outcome Outcome, int Gained);

/// <summary>
/// A player. The secret that signs him in is known to his game alone; here is only its hash. A change makes a new
/// record, so that a worker can write the old ones meanwhile.
/// </summary>
/// <param name="Server">The same in all accounts of a file.</param>
/// <param name="UnseenEnd">Of his last battle, until he knows of it.</param>
/// <param name="IsBlank">He has neither changed a deck nor asked for a battle: he has nothing to lose.</param>
internal sealed record Account(
    int Id,
    string? Server,
    string Login,
    string SecretHash,
    string Name,
    long Experience,
    Deck[] Decks,
    BattleEnd? UnseenEnd,
    bool IsBlank);
