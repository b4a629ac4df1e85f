namespace Meridel;

public enum ENUM_TOUCH_STATE
{
    ENUM_TOUCH_NORMAL,

    /// <summary>A card is selected; the next touch on the map begins to place it.</summary>
    ENUM_TOUCH_DOWN,

    /// <summary>The card follows the pointer over the map.</summary>
    ENUM_TOUCH_MOVE,
}

/// <summary>
/// Plays the selected hand card on the map. The hand tells of its selection by the card-state event. From then on this
/// follows the pointer: it shows where the card may go, what it would cover and whom it would touch, and on release it
/// applies the drop rules, pays and sends the play. The units come later, with the server's key frame.
/// </summary>
public sealed partial class BattleSelectPanel : Component, IEveryFrame
{
    private const float RayLength = 200;

    private ENUM_TOUCH_STATE m_touchState;
    private Node? m_canWalkArea, m_maskArea, m_GuideProjcetor;

    /// <summary>The layers of the ground that takes cards.</summary>
    public int m_canLayer;

    /// <summary>What the pointer meets where it misses the ground.</summary>
    public int m_lineLayer;

    /// <summary>The ground, then the plane around it.</summary>
    public List<int> layerMaskList = [];

    /// <summary>The last point of the map that was found under the pointer.</summary>
    public Vector3 createPosition;

    public static BattleSelectPanel? Instance { get; private set; }

    public ENUM_TOUCH_STATE TouchState
    {
        get => m_touchState;
        set
        {
            m_touchState = value;
            if (value == ENUM_TOUCH_STATE.ENUM_TOUCH_MOVE)
                CardTouchMove();
        }
    }

    /// <summary>The shine over the ground that takes cards.</summary>
    public Node? CanWalkArea => m_canWalkArea ??= Scenes.Find("MaskLayer")?.Find("WalkArea");

    /// <summary>The shade beyond the front line.</summary>
    public Node? MaskArea => m_maskArea ??= Scenes.Find("MaskLayer")?.Find("MaskArea");

    private static RoomPlayer? LocalPlayer => Room.Current?.LocalPlayer;

    /// <summary>Turns the shade towards the enemy and lays it on the front line.</summary>
    public void InitMaskAreaPosition()
    {
        if (LocalPlayer is not { } player || MaskArea is not { } mask)
            return;

        if (player.EnemyDir == 1)
            mask.Angles = mask.Angles with { X = -mask.Angles.X };

        FollowFrontLine(player);
    }

    /// <param name="obj">Card id, its ENUM_CARD_STATE, player id.</param>
    public void OnChangeNumenState(object? obj)
    {
        switch (CardStateChange.From(obj).State)
        {
            case ENUM_CARD_STATE.NORMAL:
                SetStateNormal();
                ForgetCard();
                break;

            case ENUM_CARD_STATE.SETLECT:
                m_touchState = ENUM_TOUCH_STATE.ENUM_TOUCH_DOWN;
                ShowAreas(true);
                TakeCard(NpcCardManager.GetSelectedRoomCard());
                break;

            // The server's word on one card may come when the player has picked up the next.
            case ENUM_CARD_STATE.FIGHT when !NpcCardManager.IsSelectCard():
                ForgetCard();
                break;
        }
    }

    public void SetStateNormal()
    {
        m_touchState = ENUM_TOUCH_STATE.ENUM_TOUCH_NORMAL;
        HideMarker();
        ShowAreas(false);
    }

    /// <summary>Tells the hand and this panel that no card is selected.</summary>
    public void SendTouchStateNormal()
    {
        if (Room.Current is { } room)
            NpcCardManager.ChangeCardState(room.LocalPlayerId, -1, ENUM_CARD_STATE.NORMAL);
    }

    public bool CardTouchDown()
    {
        if (m_touchState != ENUM_TOUCH_STATE.ENUM_TOUCH_DOWN && !NpcCardManager.IsSelectCard())
            return false;

        if (!FindPoint(out var layer))
            return false;

        _isStartDisplayState = _nEffectType >= 0 && _fEffectRange > LeastRange;
        ShowMarker(layer);
        m_touchState = ENUM_TOUCH_STATE.ENUM_TOUCH_MOVE;
        DisplaySelectedState();
        return true;
    }

    public bool CardTouchMove()
    {
        SelectCardGridItem.IsHandlerOtherCard = true;
        if (m_touchState != ENUM_TOUCH_STATE.ENUM_TOUCH_MOVE || !FindPoint(out var layer))
            return false;

        _isStartDisplayState = true;
        ShowMarker(layer);
        return true;
    }

    void IEveryFrame.EveryFrame()
    {
        if (DebugShapes.AreShown)
            DrawDropGrid();

        if (LocalPlayer is not { } player)
            return;

        var hasCard = player.HasSelectedHandCard();
        if (hasCard && m_touchState == ENUM_TOUCH_STATE.ENUM_TOUCH_MOVE)
            RenewFeedback();
        else
            RebackSelectedState();

        if (hasCard)
            FollowFrontLine(player);
    }

    /// <summary>The point under the pointer, on the first of the masks that has one.</summary>
    public bool GetWorldPosByTouch(out Vector3 positon, out int layerMask, List<int> _layerMaskList)
    {
        foreach (var mask in _layerMaskList)
        {
            if (GetWorldPos(out positon, out layerMask, mask))
                return true;
        }

        positon = Vector3.Zero;
        layerMask = 0;
        return false;
    }

    /// <summary>The point under the pointer. There is none below the interface.</summary>
    public bool GetWorldPos(out Vector3 positon, out int layerMask, int _layerMask)
    {
        positon = Vector3.Zero;
        layerMask = 0;
        if (Camera.Main is not { } camera || ClickIsOverUI.Instance.IsPointerOverUIObject())
            return false;

        var ray = camera.ScreenRay(Gestures.TouchPosition ?? Input.Pointer);
        if (!Space.CastRay(ray, out var hit, RayLength, _layerMask))
            return false;

        positon = hit.Point;
        layerMask = _layerMask;
        return true;
    }

    /// <summary>Puts the tutorial's marker so far along z from the front line of player 0.</summary>
    public Node? DisplayGuidePorjector(float disance)
    {
        const float Height = 0.2f;
        if (Room.Current?.GetPlayer(0) is not { } player)
            return null;

        m_GuideProjcetor?.Position = new Vector3(0, Height, player.FrontLinePosition + disance);
        return m_GuideProjcetor;
    }

    protected override void OnCreated()
    {
        Instance = this;
        m_GuideProjcetor = Node.Find("NpcPosGuide/NpcPosGuidePic");
        FindShaders();
        m_lineLayer = Layers.Mask("LineMask");
        layerMaskList = [m_canLayer, m_lineLayer];
    }

    protected override void OnStarted()
    {
        EventSystem.Instance.Subscribe(EventId.EVENT_NPC_CARD_STATE_UPDATE, OnChangeNumenState);
        InputManager.Instance.TouchDown += CardTouchDown;
        InputManager.Instance.TouchMove += CardTouchMove;
        InputManager.Instance.TouchUp += CardTouchUp;
        ShowAreas(false);
        InitMaskAreaPosition();
        NewPool.Particle?.BuildObj(MarkerTemplate, OnCreateProjcetor, null);
    }

    protected override void OnDestroyed()
    {
        InputManager.Instance.TouchDown -= CardTouchDown;
        InputManager.Instance.TouchMove -= CardTouchMove;
        InputManager.Instance.TouchUp -= CardTouchUp;
        EventSystem.Instance.UnSubscribe(EventId.EVENT_NPC_CARD_STATE_UPDATE, OnChangeNumenState);
        ReturnMarker();
        if (Instance == this)
            Instance = null;
    }

    private bool FindPoint(out int layer)
    {
        if (!GetWorldPosByTouch(out var point, out layer, layerMaskList))
            return false;

        createPosition = point;
        return true;
    }

    private void ShowAreas(bool shown)
    {
        CanWalkArea?.Active = shown;
        MaskArea?.Active = shown;
    }

    private void FollowFrontLine(RoomPlayer player)
    {
        if (m_maskArea is { } mask)
            mask.Position = mask.Position with { Z = player.FrontLinePosition };
    }
}
