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

            isPlaced = CreateAt(FindPlace(createPosition, layer, isSkillCard: card.SkillId != -1));
        }

        HideMarker();
        if (!isPlaced)
            PutCardBack();

        return true;
    }

    /// <summary>True when the point takes the card, which may yet be too dear.</summary>
    public bool CreateUnitAtPosition(Vector3 _createPosition, bool isSkillCard) =>
        CreateAt(FindPlace(_createPosition, isSkillCard));

    /// <summary>Looks for ground in rings around a point beside it, and plays the card on the first that is found.</summary>
    public bool CheckPosition(Vector3 position) => CreateAt(FindGroundBeside(position));

    /// <summary>Whether the selected card could be let go at this point of that layer.</summary>
    public bool TakesCard(Vector3 point, int layer) =>
        TableTool.GetBaseCardData(NpcCardManager.GetSelectedCardExcelId()) is { } card
        && FindPlace(point, layer, isSkillCard: card.SkillId != -1) is not null;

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

    private Vector3? FindPlace(Vector3 point, int layer, bool isSkillCard)
    {
        if (layer == m_canLayer)
            return FindPlace(point, isSkillCard);

        return layer == m_lineLayer && !isSkillCard ? FindGroundBeside(point) : null;
    }

    private Vector3? FindPlace(Vector3 point, bool isSkillCard)
    {
        if (LocalPlayer is not { } player)
            return null;

        var depth = DepthBehindFrontLine(player, point.Z);
        if (depth >= 0)
            return point;

        return isSkillCard || -depth > extendDistance ? null : point with { Z = player.FrontLinePosition };
    }

    private Vector3? FindGroundBeside(Vector3 point)
    {
        const int Directions = 8;
        const float RayHeight = 100;
        if (LocalPlayer is not { } player || Room.Current!.StageConfig?.stageAreaConfig is not { AreaGridSize: > 0 and var cell })
            return null;

        var rings = (int)(extendDistance / cell);
        for (var i = 0; i < rings * Directions; i++)
        {
            var (ring, direction) = Math.DivRem(i, Directions);
            var (sin, cos) = float.SinCosPi(direction * 2f / Directions);
            var above = new Vector3(point.X + cell * ring * sin, RayHeight, point.Z + cell * ring * cos);
            if (DepthBehindFrontLine(player, above.Z) >= 0
                && Space.CastRay(new Ray(above, -Vector3.UnitY), out var hit, RayLength, m_canLayer))
                return hit.Point;
        }

        return null;
    }

    private bool CreateAt(Vector3? place)
    {
        if (place is { } point)
            CreateUnit(point);

        return place is not null;
    }

    private void PutCardBack()
    {
        LocalPlayer?.DeselectHandCard(NpcCardManager.GetSelectCardId());
        SendTouchStateNormal();
    }
}
