namespace Meridel;

public enum ENUM_CARD_STATE { NORMAL, SETLECT, FIGHT }

/// <summary>The selection of the player at this screen, as his hand and the map see it.</summary>
public static class NpcCardManager
{
    private static RoomPlayer? Player => Room.Current?.LocalPlayer;

    public static bool IsSelectCard() => Player is { } player && player.HasSelectedHandCard();

    public static RoomCard? GetSelectedRoomCard() => Player?.GetSelectedHandCard();

    public static int GetSelectCardId() => GetSelectedRoomCard()?.CardId ?? -1;

    public static int GetSelectedCardExcelId() => GetSelectedRoomCard()?.TableData?.IDCard ?? -1;

    /// <summary>Plays the selected card.</summary>
    public static void CallUnit(Vector3 position)
    {
        if (GetSelectedRoomCard() is { } card)
            Player!.UseHandCard(card.CardId, position);
    }

    /// <summary>While a card is selected, a drag aims it and does not move the camera.</summary>
    public static void ChangeCardState(int playerId, int cardId, ENUM_CARD_STATE state)
    {
        if (ZoomCam.Instance is not { } camera)
        {
            Repo.LogError("ZoomCam.Instance Is Null!");
            return;
        }

        var guide = GameGuideData.Instance;
        switch (state)
        {
            // The server's word on one card may come when the player has picked up the next.
            case ENUM_CARD_STATE.FIGHT when GetSelectedRoomCard() is { } held && held.CardId != cardId:
                break;
            case ENUM_CARD_STATE.NORMAL or ENUM_CARD_STATE.FIGHT:
                camera.CanDrag = !guide.GuideLockCamera;
                guide.IsSelectCard = false;
                Player?.DeselectHandCard(cardId);
                break;
            case ENUM_CARD_STATE.SETLECT:
                camera.CanDrag = false;
                guide.IsSelectCard = true;
                Player?.SelectHandCardByCardId(cardId);
                break;
        }

        EventSystem.Instance.Fire(EventId.EVENT_NPC_CARD_STATE_UPDATE, new object[] { cardId, state, playerId });
    }
}
