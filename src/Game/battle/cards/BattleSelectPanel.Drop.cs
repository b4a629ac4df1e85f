namespace Meridel;

// The card is let go: where it lands, if anywhere, and the play.
public sealed partial class BattleSelectPanel
{
    /// <summary>Metres by which a unit card may miss: beyond the front line, or beside the ground.</summary>
    public float extendDistance = 1;

    public bool CardTouchUp()
    {
        SelectCardGridItem.IsHandlerOtherCard = false;
        if (m_touchState != ENUM_TOUCH_STATE.ENUM_TOUCH_MOVE)
            return false;

        RebackSelectedState();
        var isPlaced = false;
        if (FindPoint(out var layer))
        {
            var excelId = NpcCardManager.GetSelectedCardExcelId();
            if (excelId == -1 || TableTool.GetBaseCardData(excelId) is not { } card)
                return false;

            isPlaced = Drop(createPosition, layer, isSkillCard: card.SkillId != -1);
        }

        HideMarker();
        if (!isPlaced)
            PutCardBack();

        return true;
    }

    /// <summary>True when the point takes the card, which may yet be too dear.</summary>
    public bool CreateUnitAtPosition(Vector3 _createPosition, bool isSkillCard)
    {
        if (LocalPlayer is not { } player)
            return false;

        var depth = DepthBehindFrontLine(player, _createPosition.Z);
        if (depth >= 0)
        {
            CreateUnit(_createPosition);
            return true;
        }

        if (isSkillCard || -depth > extendDistance)
            return false;

        CreateUnit(_createPosition with { Z = player.FrontLinePosition });
        return true;
    }

    /// <summary>Looks for ground in rings around a point beside it, and plays the card on the first that is found.</summary>
    public bool CheckPosition(Vector3 position)
    {
        const int Directions = 8;
        const float RayHeight = 100;
        if (LocalPlayer is not { } player || Room.Current!.StageConfig?.stageAreaConfig is not { AreaGridSize: > 0 and var cell })
            return false;

        var rings = (int)(extendDistance / cell);
        for (var i = 0; i < rings * Directions; i++)
        {
            var (ring, direction) = Math.DivRem(i, Directions);
            var (sin, cos) = float.SinCosPi(direction * 2f / Directions);
            var above = new Vector3(position.X + cell * ring * sin, RayHeight, position.Z + cell * ring * cos);
            if (DepthBehindFrontLine(player, above.Z) < 0)
                continue;

            if (!Space.CastRay(new Ray(above, -Vector3.UnitY), out var hit, RayLength, m_canLayer))
                continue;

            CreateUnit(hit.Point);
            return true;
        }

        return false;
    }

    /// <summary>Pays for the selected card and sends the play. A card that is too dear stays selected.</summary>
    public void CreateUnit(Vector3 pos)
    {
        if (LocalPlayer is not { } player)
        {
            Repo.LogError(Room.Current is null ? "Room.Current is null" : "LocalPlayer is null");
            return;
        }

        if (player.GetHandCardByCardId(NpcCardManager.GetSelectCardId()) is not { } card)
        {
            Repo.LogError("RoomCard is null");
            return;
        }

        if (player.GetEnergy() < card.Cost)
        {
            FunctionToLua.UseCardEnergyNotEnough?.Invoke();
            return;
        }

        player.ChangeEnergy(-card.Cost);
        NpcCardManager.CallUnit(pos);
        PutCardBack(); // else the next touch would pay for it again before the server has answered
    }

    /// <summary>Metres from the front line into the player's own side; negative beyond the line.</summary>
    private static float DepthBehindFrontLine(RoomPlayer player, float z) =>
        Room.IsLocalSideAtGreaterZ ? z - player.FrontLinePosition : player.FrontLinePosition - z;

    private bool Drop(Vector3 point, int layer, bool isSkillCard)
    {
        if (layer == m_canLayer)
            return CreateUnitAtPosition(point, isSkillCard);

        return layer == m_lineLayer && !isSkillCard && CheckPosition(point);
    }

    private void PutCardBack()
    {
        LocalPlayer?.DeselectHandCard(NpcCardManager.GetSelectCardId());
        SendTouchStateNormal();
    }
}
