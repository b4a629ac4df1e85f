namespace Meridel;

/// <summary>A card in the hand bar: grey while it is too dear, raised while it is selected.</summary>
public sealed partial class SelectCardGridItem : Component
{
    private RoomCard? roomCard;
    private int roomPlayerId = -1;
    private Node? Normal, Gray;
    private UiRect? rectTransform;
    private bool isMoveComplete; // it has arrived in the hand
    private bool _isStarted;     // in a battle
    private RoomPlayer? _followed;

    /// <summary>Moves the card to its place in the hand.</summary>
    public SpringPosition? springPosition;

    /// <summary>Shows the card that comes next, and takes no taps or drags.</summary>
    public bool isNextCard;

    /// <summary>Its owner has played this card.</summary>
    public Action<RoomCard?, Node>? DestroySingleCard = (_, _) => { };

    /// <summary>A card was played in a replay, where the items do not destroy themselves.</summary>
    public static Action<RoomCard?, Node>? DestroyCard = (_, _) => { };

    public RoomCard? RoomCard => roomCard;

    private int CardId => roomCard?.CardId ?? -1;

    /// <summary>Whose energy counts. A replay shows the hands of all.</summary>
    private RoomPlayer? Owner => RecPlay.Instance.IsPlaying ? Room.Current?.GetPlayer(roomPlayerId) : Room.Current?.LocalPlayer;

    public void SetData(RoomCard? rCard)
    {
        roomCard = rCard;
        roomPlayerId = rCard?.PlayerId ?? -1;
    }

    /// <summary>The card has arrived: it rests at this height, and from now on shows whether it can be paid.</summary>
    public void Complete()
    {
        if (Room.Current is null || isMoveComplete)
            return;

        isMoveComplete = true;
        ShowEnergy();
        originPos = new Vector2(Node.Anchored.Y, 0);
    }

    public void OnEnergyUpdate(int energy)
    {
        if (isMoveComplete && roomCard is not null)
            EnableUseCard(energy >= roomCard.Cost);
    }

    public void EnableUseCard(bool _enableUse)
    {
        Normal?.Active = _enableUse;
        Gray?.Active = !_enableUse;
    }

    /// <param name="obj">Card id, its ENUM_CARD_STATE, player id.</param>
    public void OnChangeCardState(object? obj)
    {
        if (Room.Current?.LocalPlayer is null)
            return;

        var change = CardStateChange.From(obj);
        switch (change.State)
        {
            case ENUM_CARD_STATE.NORMAL when change.CardId == -1:
            case ENUM_CARD_STATE.SETLECT when change.CardId != CardId:
                GiveWay();
                break;

            case ENUM_CARD_STATE.FIGHT when roomCard is not null && change.CardId == CardId:
                Leave(isOwners: change.PlayerId == roomPlayerId);
                break;
        }
    }

    protected override void OnCreated()
    {
        Normal = Node.Find("BG/Normal");
        Gray = Node.Find("BG/Gray");
        rectTransform = Node.Get<UiRect>();
        springPosition?.onFinished = Complete;
    }

    protected override void OnStarted()
    {
        if (Room.Current?.LocalPlayer is null)
            return;

        _isStarted = true;
        FollowEnergy();
        EventSystem.Instance.Subscribe(EventId.EVENT_NPC_CARD_STATE_UPDATE, OnChangeCardState);
        if (!isMoveComplete)
            originPos = new Vector2(-0.5f * (rectTransform?.Extra.Y ?? 0), 0);
    }

    protected override void OnEnabled()
    {
        ListenToPointer();
        if (_isStarted)
            FollowEnergy();
    }

    protected override void OnDisabled()
    {
        IgnorePointer();
        _followed?.EnergyChangeEvent -= OnEnergyUpdate;
        _followed = null;
    }

    protected override void OnDestroyed()
    {
        if (_isStarted)
            EventSystem.Instance.UnSubscribe(EventId.EVENT_NPC_CARD_STATE_UPDATE, OnChangeCardState);

        // When the window is closed, the camera may go first, and the whole battle with it.
        if (IsSelected && ZoomCam.Instance is not null)
            NpcCardManager.ChangeCardState(roomPlayerId, CardId, ENUM_CARD_STATE.NORMAL);

        if (RecPlay.Instance.IsPlaying)
            LongPreUp?.Invoke(Node);

        springPosition?.onFinished = null;
        springPosition = null;
        Normal = Gray = null;
        rectTransform = null;
        DestroySingleCard = null;
        SetData(null);
    }

    private void FollowEnergy()
    {
        _followed = Owner;
        _followed?.EnergyChangeEvent += OnEnergyUpdate;
        ShowEnergy();
    }

    private void ShowEnergy()
    {
        if (Owner is { } owner)
            OnEnergyUpdate(owner.GetEnergy());
    }

    private void Leave(bool isOwners)
    {
        if (isOwners)
            DestroySingleCard?.Invoke(roomCard, Node);

        if (!RecPlay.Instance.IsPlaying)
            Node.Destroy();
        else if (isOwners)
            DestroyCard?.Invoke(roomCard, Node);
    }
}
