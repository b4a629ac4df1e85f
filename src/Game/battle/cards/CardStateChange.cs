namespace Meridel;

/// <summary>What the card-state event carries.</summary>
/// <param name="CardId">-1 is no card.</param>
internal readonly record struct CardStateChange(int CardId, ENUM_CARD_STATE State, int PlayerId)
{
    public static CardStateChange From(object? payload)
    {
        var values = (object[])payload!;
        return new CardStateChange((int)values[0], (ENUM_CARD_STATE)values[1], (int)values[2]);
    }
}
