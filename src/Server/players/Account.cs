namespace Meridel.Server;

/// <summary>A deck as it is stored.</summary>
internal sealed record Deck(string Name, int[] Cards);

/// <summary>A player. The secret that signs him in is known to his game alone; here is only its hash.</summary>
internal sealed class Account
{
    public required int Id { get; init; }
    public required string Login { get; init; }
    public required string SecretHash { get; init; }
    public required string Name { get; init; }
    public long Experience { get; set; }
    public required List<Deck> Decks { get; init; }
}
