namespace Meridel.Server;

/// <summary>The cards of one player and his energy. A played card goes to the end of the deck, and the next takes its place.</summary>
internal sealed class Hand(IEnumerable<SBaseCardData> deck, float energy)
{
    public const int Size = 4;
    public const float MostEnergy = 10, FirstEnergy = 5, EnergyPerSecond = 0.5f;

    private const float Tolerance = 0.5f; // the game's clock is not ours

    private readonly Queue<SBaseCardData> _deck = new(deck);
    private float _energy = energy; // below 0 while he owes what he was spared
    private int _energyFrame;

    /// <param name="Number">It is new each time the card is drawn.</param>
    public readonly record struct Card(int Number, SBaseCardData Row);

    public List<Card> Cards { get; } = [];

    /// <summary>His game has been told to stop counting.</summary>
    public bool IsToldFull { get; set; }

    public float EnergyAt(int frame) =>
        Math.Min(_energy + (float)BattleClock.TimeOf(frame - _energyFrame).TotalSeconds * EnergyPerSecond, MostEnergy);

    public bool CanPay(int place, int frame) => EnergyAt(frame) + Tolerance >= Cards[place].Row.Cost;

    public void Fill(Func<int> nextNumber)
    {
        while (Cards.Count < Size && _deck.TryDequeue(out var row))
            Cards.Add(new Card(nextNumber(), row));
    }

    public void Play(int place, int frame, int nextNumber)
    {
        _energy = EnergyAt(frame) - Cards[place].Row.Cost;
        _energyFrame = frame;
        _deck.Enqueue(Cards[place].Row);
        Cards[place] = new Card(nextNumber, _deck.Dequeue());
    }
}
