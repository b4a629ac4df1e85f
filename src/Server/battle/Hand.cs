namespace Meridel.Server;

/// <summary>
/// The cards of one player and his energy. A played card goes to the end of the deck, and the next takes its place. That of
/// the computer goes to the end of its hand: it always tries the first cards first, and would never come to the others.
/// </summary>
internal sealed class Hand(IEnumerable<SBaseCardData> deck, float energy, bool isComputers = false)
{
    public const int Size = 4;
    public const float MostEnergy = 10, FirstEnergy = 5, EnergyPerSecond = 0.5f;

    private const float Tolerance = 0.5f; // the game's clock is not ours

    private readonly Queue<SBaseCardData> _deck = new(deck);
    private float _energy = energy; // below 0 while he owes what he was spared
    private int _energyFrame;

    /// <param name="Number">It is new each time the card is drawn.</param>
    public readonly record struct Card(int Number, SBaseCardData Row);

    /// <summary>Energy that comes in a second.</summary>
    public float Gain { get; init; } = EnergyPerSecond;

    public List<Card> Cards { get; } = [];

    /// <summary>Comes into the hand for the next card that is played. Null when that one comes back itself.</summary>
    public SBaseCardData? Next => _deck.TryPeek(out var row) ? row : null;

    /// <summary>His game has been told to stop counting.</summary>
    public bool IsToldFull { get; set; }

    public float EnergyAt(int frame) =>
        Math.Min(_energy + (float)BattleClock.TimeOf(frame - _energyFrame).TotalSeconds * Gain, MostEnergy);

    public bool CanPay(int place, int frame) => EnergyAt(frame) + Tolerance >= Cards[place].Row.Cost;

    public void Fill(Func<int> nextNumber)
    {
        while (Cards.Count < Size && _deck.TryDequeue(out var row))
            Cards.Add(new Card(nextNumber(), row));
    }

    /// <returns>The place of the new card.</returns>
    public int Play(int place, int frame, int nextNumber)
    {
        _energy = EnergyAt(frame) - Cards[place].Row.Cost;
        _energyFrame = frame;
        _deck.Enqueue(Cards[place].Row);
        Cards.RemoveAt(place);
        var newPlace = isComputers ? Cards.Count : place;
        Cards.Insert(newPlace, new Card(nextNumber, _deck.Dequeue()));
        return newPlace;
    }
}
