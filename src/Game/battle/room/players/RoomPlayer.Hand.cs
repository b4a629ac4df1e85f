namespace Meridel;

// The server deals the cards and takes them away. A card that is played stays in the hand until it answers.
public sealed partial class RoomPlayer
{
    private const int NoCard = -1;

    public Action<int>? DeckCardCountChangeEvent = NoListener;

    /// <summary>Gets the id of a card that is about to leave the hand.</summary>
    public Action<int>? RemoveHandCardEvent = NoListener;

    private readonly List<RoomCard> mHandCards = new(32);
    private readonly RoomCardGroup mCardGroup = new();
    private int mSelectedHandCard = NoCard;
    private int mDeckCardCount;

    public RoomCardGroup CardGroup => mCardGroup;

    public int DeckCardCount
    {
        get => mDeckCardCount;
        set
        {
            mDeckCardCount = value;
            DeckCardCountChangeEvent?.Invoke(value);
        }
    }

    /// <summary>A card that he holds already is only set free.</summary>
    /// <param name="index">Outside the hand: at its end.</param>
    public void AddHandCard(RoomCard card, int index)
    {
        if (IsDestroyed)
            return;

        if (GetHandCardByCardId(card.CardId) is { } held)
        {
            held.IsUsingHandCard = false;
            return;
        }

        mHandCards.Insert(index >= 0 && index < mHandCards.Count ? index : mHandCards.Count, card);
        PreLoadCallGroup(card);
    }

    /// <summary>The server has accepted its play.</summary>
    public void RemoveHandCard(int cardId)
    {
        if (cardId == NoCard || GetHandCardByCardId(cardId) is not { } card)
            return;

        RemoveHandCardEvent?.Invoke(cardId);

        // The player at this screen has paid when he dropped it.
        var isReplay = RecPlay.Instance.IsPlaying;
        if (IsComputer || isReplay)
            ChangeEnergy(-card.Cost);

        DeselectHandCard(cardId);
        card.IsUsingHandCard = false;
        mHandCards.Remove(card);
        if (IsLocalPlayer || isReplay)
            NpcCardManager.ChangeCardState(PlayerId, cardId, ENUM_CARD_STATE.FIGHT);
    }

    public void ClearHandCard()
    {
        foreach (var card in mHandCards)
            card.IsUsingHandCard = false;

        mHandCards.Clear();
    }

    /// <summary>Marks all cards. The scripts clear the mark of those that the server deals again.</summary>
    public void SetHandCardClearFlag()
    {
        foreach (var card in mHandCards)
            card.IsCheck = true;
    }

    /// <summary>Drops the cards that are still marked.</summary>
    public void CheckHandCardClearFlag() => mHandCards.RemoveAll(card => card.IsCheck);

    /// <summary>The server has refused its play.</summary>
    public void UnLockCard(int cardId) => GetHandCardByCardId(cardId)?.IsUsingHandCard = false;

    /// <summary>Asks the server to play it there, or at the nearest place where its units fit.</summary>
    public void UseHandCard(int cardId, Vector3 position)
    {
        if (GetHandCardByCardId(cardId) is not { } card)
            return;

        card.IsUsingHandCard = true;
        card.usingHandCardTime = TsTime.realtimeSinceStartup;
        if (card.TableData is { } row)
            mRoom.StageConfig?.FitCard(ref position, this, row);

        new PlayHandCard((byte)PlayerId, cardId, position.X, position.Z).Send();
    }

    public int GetHandCardCount() => mHandCards.Count;

    public RoomCard? GetHandCardByIndex(int index) => (uint)index < (uint)mHandCards.Count ? mHandCards[index] : null;

    public RoomCard? GetHandCardByCardId(int cardId)
    {
        foreach (var card in mHandCards)
        {
            if (card.CardId == cardId)
                return card;
        }

        return null;
    }

    public RoomCard? GetHandCardByExcelId(int excelId) => mHandCards.Find(card => card.ExcelId == excelId);

    public bool IsCardExistByCardId(int cardId) => cardId != NoCard && GetHandCardByCardId(cardId) is not null;

    public string GetHandCardsIdStr() => string.Join(',', mHandCards);

    public List<int> GetHandCardsIdList() => mHandCards.ConvertAll(card => card.CardId);

    public bool HasSelectedHandCard() => mSelectedHandCard != NoCard;

    /// <summary>None also when the selected card has left the hand.</summary>
    public RoomCard? GetSelectedHandCard() => mSelectedHandCard < 0 ? null : GetHandCardByCardId(mSelectedHandCard);

    public void SelectHandCardByCardId(int cardId)
    {
        if (GetHandCardByCardId(cardId) is not null)
            SelectHandCard(cardId);
    }

    /// <summary>The front line shows the card's reach at once.</summary>
    public void SelectHandCard(int cardId)
    {
        if (cardId == mSelectedHandCard)
            return;

        mSelectedHandCard = cardId;
        UpdateFrontLine(0);
    }

    public void DeselectHandCard(int cardId)
    {
        if (cardId == mSelectedHandCard)
            mSelectedHandCard = NoCard;
    }

    /// <summary>When the selected card has gone, all cards on screen get their normal look again.</summary>
    public void ClearSelectedHandCard()
    {
        if (HasSelectedHandCard() && GetSelectedHandCard() is null)
            NpcCardManager.ChangeCardState(mRoom.LocalPlayerId, NoCard, ENUM_CARD_STATE.NORMAL);
    }
}
