namespace Meridel;

// Taps and drags select the card. At most one is raised at a time.
public sealed partial class SelectCardGridItem
{
    private const float RaisedBy = 20;
    private const float ReadingTime = 0.6f; // seconds that its text is shown; a slow click shows it for less

    private static bool _isLockCard;

    private ENUM_CARD_STATE CARDSTATE;
    private Vector2 originPos; // x: the height at which it rests
    private bool isOriginPos = true;
    private float? _readSince; // while it is held down
    private bool _wasRead;     // before it was let go

    /// <summary>Every tap on a card, also in a locked hand; a long press.</summary>
    public static Action<RoomCard?, Node>? ClickCard = (_, _) => { }, LongPre = (_, _) => { };

    /// <summary>The press is over.</summary>
    public static Action<Node>? LongPreUp = _ => { };

    /// <summary>No card can be picked up: a script says so, or the battle is paused.</summary>
    public static bool isLockCard
    {
        get => _isLockCard || Room.Current is not null && TsTime.IsPause;
        set => _isLockCard = value;
    }

    /// <summary>The pointer has moved since it was last released.</summary>
    public static bool IsHandlerOtherCard { get; set; }

    private bool IsSelected => CardId != -1 && CardId == NpcCardManager.GetSelectCardId();

    private bool CanBePickedUp => !isNextCard && !isLockCard && roomCard is not { IsUsingHandCard: true };

    public static void SetLockCard(bool value) => isLockCard = value;

    public static bool IsSelectCard() => NpcCardManager.IsSelectCard();

    public void OnClick(Node go)
    {
        if (isNextCard)
            return;

        ClickCard?.Invoke(roomCard, Node);
        if (CanBePickedUp && !_wasRead)
            Select(CARDSTATE == ENUM_CARD_STATE.NORMAL);
    }

    /// <summary>A card that is dragged out of the hand is being placed at once.</summary>
    public void BeginDrag(Node go, PointerData? eventData)
    {
        if (!CanBePickedUp)
            return;

        if (!IsSelected)
        {
            LongPreUp?.Invoke(Node);
            if (CARDSTATE == ENUM_CARD_STATE.NORMAL)
                Select(true);
        }

        BattleSelectPanel.Instance?.TouchState = ENUM_TOUCH_STATE.ENUM_TOUCH_MOVE;
    }

    public void OnLongPres(Node go)
    {
        _readSince = Clock.RealNow;
        LongPre?.Invoke(roomCard, Node);
    }

    /// <summary>A click may follow, which does not pick up a card that was held only to be read.</summary>
    public void OnLongUp(Node go)
    {
        _wasRead = Clock.RealNow - _readSince > ReadingTime;
        _readSince = null;
        LongPreUp?.Invoke(Node);
    }

    /// <summary>Raises or lowers the card and tells the battle. One that is no longer in the hand goes.</summary>
    public void ValueChange(bool value)
    {
        if (!IsAaivalCard())
        {
            Node.Destroy();
            return;
        }

        SelectStateChange(value);
        if (roomPlayerId == -1 || roomCard is null || !Enabled)
            return;

        if (!isOriginPos)
            NpcCardManager.ChangeCardState(roomPlayerId, CardId, ENUM_CARD_STATE.SETLECT);
        else if (IsSelected)
            NpcCardManager.ChangeCardState(roomPlayerId, CardId, ENUM_CARD_STATE.NORMAL);
    }

    /// <summary>Whether the local player holds this card.</summary>
    public bool IsAaivalCard()
    {
        if (roomCard is not { CardId: not -1, ExcelId: not -1 } || Room.Current?.LocalPlayer is not { } player)
            return false;

        return player.GetHandCardByCardId(roomCard.CardId)?.ExcelId == roomCard.ExcelId;
    }

    /// <summary>The look alone.</summary>
    public void SelectStateChange(bool isSelect)
    {
        if (isSelect)
            GameGuideData.Instance.ClickUICallBack(Node);

        Node.Anchored = new Vector3(Node.Anchored.X, isSelect ? originPos.X + RaisedBy : originPos.X, 0);
        isOriginPos = !isSelect;
        springPosition?.ignoreXoffset = false;
        springPosition?.ignoreYoffset = isSelect;
    }

    private void Select(bool isSelected)
    {
        CARDSTATE = isSelected ? ENUM_CARD_STATE.SETLECT : ENUM_CARD_STATE.NORMAL;
        ValueChange(isSelected);
    }

    /// <summary>Another card is selected, or none.</summary>
    private void GiveWay()
    {
        if (CARDSTATE != ENUM_CARD_STATE.SETLECT)
            return;

        CARDSTATE = ENUM_CARD_STATE.NORMAL;
        SelectStateChange(false);
    }

    private void ListenToPointer()
    {
        UIEventTrigger.Get(Node).onClickOnce += OnClick;
        if (RecPlay.Instance.IsPlaying)
            return;

        var trigger = UIEventTriggerT.Get(Node);
        trigger.onBeginDrag += BeginDrag;
        trigger.onLongPress += OnLongPres;
        trigger.onUp += OnLongUp;
    }

    private void IgnorePointer()
    {
        Node.Get<UIEventTrigger>()?.onClickOnce -= OnClick;
        if (Node.Get<UIEventTriggerT>() is not { } trigger)
            return;

        trigger.onBeginDrag -= BeginDrag;
        trigger.onLongPress -= OnLongPres;
        trigger.onUp -= OnLongUp;
    }
}
