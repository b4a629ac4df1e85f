using TargetType = Meridel.SUseCardData.TargetType;

namespace Meridel;

/// <summary>
/// Plays the computer's cards. Once a second it takes the first card of the hand that is of use, or saves up for it.
/// The card's row of "usecard" names a band behind the front line and whose units count; the card goes where those
/// stand thickest or thinnest. The play is sent like a human's, and the server answers it the same way.
/// </summary>
public sealed class RoomPlayerAI(RoomPlayer player)
{
    private const float LongestWaitForAnswer = 2; // seconds

    private readonly RoomPlayer mPlayer = player;
    private FrameLimiter? mUseCardFrameLimiter = new(1);

    private RoomGridMap Map => mPlayer.WorkingMap;

    public void Release() => mUseCardFrameLimiter = null;

    public void FrameMove()
    {
        if (mPlayer.IsComputer && !RecPlay.Instance.IsPlaying && mUseCardFrameLimiter is { } gate && gate.FramePass())
            CheckUseCard();
    }

    /// <summary>One decision.</summary>
    public void CheckUseCard()
    {
        if (!CheckCard(out var target) || mPlayer.GetSelectedHandCard() is not { } card)
            return;

        if (card.IsUsingHandCard && TsTime.realtimeSinceStartup - card.usingHandCardTime <= LongestWaitForAnswer)
            return;

        card.IsUsingHandCard = false;
        if (TableTool.GetUseCardData(card.ExcelId) is null)
            return;

        // The line keeps the card's reach until the next step.
        mPlayer.UpdateFrontLine(0);
        mPlayer.DeselectHandCard(card.CardId);
        var position = GetUseCardPosition(card, target);
        if (position != Vector3.Zero)
            mPlayer.UseHandCard(card.CardId, position);
    }

    /// <summary>Selects the card to play. One that costs too much is waited for, whatever lies behind it.</summary>
    /// <param name="targUnit">For a skill, a unit in its reach.</param>
    public bool CheckCard(out RoomUnit? targUnit)
    {
        targUnit = null;
        for (var i = 0; mPlayer.GetHandCardByIndex(i) is { } card; i++)
        {
            if (!CheckEnergyEnough(card))
                return false;

            if (IsSkillCard(card))
            {
                targUnit = FindSkillTarget(card);
                if (targUnit is null)
                    continue;
            }

            mPlayer.SelectHandCard(card.CardId);
            return true;
        }

        return false;
    }

    public bool CheckEnergyEnough(RoomCard? card) => card is not null && mPlayer.GetEnergy() >= card.Cost;

    public bool IsSkillCard(RoomCard? card) => card?.TableData?.CardType == CardType.Skill;

    /// <summary>How far it could be dropped now.</summary>
    public float GetFrontLineByCard(RoomCard card) =>
        card.TableData is { } row ? mPlayer.ReachOf(row, mPlayer.FrontLinePosition) : mPlayer.FrontLinePosition;

    /// <summary>The newest unit in these rows of the working map, bases included.</summary>
    public RoomUnit? HasUnitBetweenRows(int row1, int row2, TargetType targetType) =>
        FindUnitBetweenRows(row1, row2, targetType, onlyMovers: false);

    private RoomUnit? FindUnitBetweenRows(int row1, int row2, TargetType targetType, bool onlyMovers)
    {
        foreach (var other in mPlayer.Room.Players)
        {
            if (!Matches(other, targetType))
                continue;

            for (var i = other.UnitCount - 1; i >= 0; i--)
            {
                var unit = other.Units[i].Unit;
                if (unit.Agent is not { } agent || (onlyMovers && !agent.MoveableObject))
                    continue;

                if (IsBetween(Map.GetRow(agent.Position.Z), row1, row2))
                    return unit;
            }
        }

        return null;
    }

    public void UpdateWorkingMap(TargetType target) => UpdateWorkingMap(target, onlyMovers: false);

    private void UpdateWorkingMap(TargetType target, bool onlyMovers)
    {
        Map.CleanGridValue();
        Map.SetValidRow(mPlayer.NearestPlayCardPosition, mPlayer.FarthestPlayCardPosition);
        foreach (var other in mPlayer.Room.Players)
        {
            other.UpdateLocationMap(onlyMovers);
            if (Matches(other, target))
                Map.AddMap(other.LocationMap, 1);
        }

        Map.SetNeedUpdate();
    }

    /// <summary>The cell of a unit in these rows. For a base, the farthest one that a card reaches in its column.</summary>
    public RoomGrid? GetTargetUnitPosition(RoomUnit? unit, int minRow, int maxRow)
    {
        if (unit?.Agent is not { } agent)
            return null;

        var low = Math.Max(Math.Min(minRow, maxRow), 0);
        var high = Math.Min(Math.Max(minRow, maxRow), Map.RowCount);
        var isBase = unit.IsStockadeType();
        var row = Map.GetRow(isBase ? mPlayer.FarthestPlayCardPosition : agent.Position.Z);
        if (row < low || row > high)
        {
            if (!isBase)
                return null;

            row = row > high ? high - 1 : low + 1;
        }

        return Map.GetGrid(row, Map.GetCol(agent.Position.X));
    }

    /// <summary>Zero when there is no place for it.</summary>
    public Vector3 GetUseCardPosition(RoomCard selectCard, RoomUnit? targetUnit)
    {
        if (TableTool.GetUseCardData(selectCard.ExcelId) is not { } hints)
        {
            Repo.LogErrorFormat("卡牌{0}没有使用卡牌数据", selectCard.ExcelId);
            return Vector3.Zero;
        }

        UpdateWorkingMap(hints.Target, SparesBuildings(selectCard));
        var cell = PickInBand(hints);
        if (targetUnit is not null && targetUnit.IsStockadeType() && IsSkillCard(selectCard))
        {
            var nearest = Map.GetRow(mPlayer.NearestPlayCardPosition);
            cell = GetTargetUnitPosition(targetUnit, nearest, Map.GetRow(mPlayer.FarthestPlayCardPosition));
        }

        return cell?.Center ?? Vector3.Zero;
    }

    private RoomGrid? PickInBand(SUseCardData hints)
    {
        var front = Map.GetRow(mPlayer.FrontLinePosition - mPlayer.EnemyDir * hints.FrontLineMin);
        var rear = Map.GetRow(mPlayer.FrontLinePosition - mPlayer.EnemyDir * hints.FrontLineMax);
        return hints.TargetDensity == SUseCardData.TargetDensityType.Many
            ? Map.GetHighestGridBetweenRows(front, rear, mPlayer.EnemyDir > 0)
            : Map.GetLowestGridBetweenRows(front, rear, mPlayer.EnemyDir > 0);
    }

    private RoomUnit? FindSkillTarget(RoomCard card)
    {
        var whose = TableTool.GetUseCardData(card.ExcelId)?.Target ?? TargetType.Opposed;
        var (nearest, farthest) = (Map.GetRow(mPlayer.NearestPlayCardPosition), Map.GetRow(GetFrontLineByCard(card)));
        return FindUnitBetweenRows(nearest, farthest, whose, SparesBuildings(card));
    }

    /// <summary>Such a spell would be wasted on a tower: only what can move counts for it.</summary>
    private static bool SparesBuildings(RoomCard card) =>
        card.TableData is { } row && TableTool.GetSkillDataSub(row.SkillId) is { } spell
        && ResourceLoadManager.Instance.GetBullet(spell.BulletName1) is { IsAtkBuilding: false };

    private bool Matches(RoomPlayer other, TargetType type) => type switch
    {
        TargetType.All => true,
        TargetType.Opposed => RelationTo(other) == RelationType.Opposed,
        TargetType.Allied => RelationTo(other) == RelationType.Allied,
        _ => false,
    };

    private RelationType RelationTo(RoomPlayer other) => mPlayer.Room.RelationManager.GetRelation(mPlayer, other);

    private static bool IsBetween(int row, int one, int other) => row >= Math.Min(one, other) && row <= Math.Max(one, other);
}
