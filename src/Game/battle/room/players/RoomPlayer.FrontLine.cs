namespace Meridel;

// A player may drop cards from his own edge of the map up to his front line; all values here are z in the world.
// The line jumps forward with his team's foremost unit and falls back slowly, between two fixed ends near the bases.
// A selected card adds its own reach for as long as it is selected.
public sealed partial class RoomPlayer
{
    private float mFrontLineMoveSpeed; // metres per second, falling back
    private float mFrontLineSelfBaseSpace, mFrontLineEnemyBaseSpace;
    private bool mHasFrontLine;
    private float mEnemyDir;
    private float mNearestFrontLinePosition, mFarthestFrontLinePosition;
    private float mMinFrontLinePosition, mMaxFrontLinePosition;
    private float mFrontLinePositionImpl; // what the units have earned, without a card

    /// <summary>+1 when the enemy lies towards greater z, else -1.</summary>
    public float EnemyDir => mEnemyDir;

    /// <summary>The line in force, with the reach of the selected card.</summary>
    public float FrontLinePosition { get; private set; }

    public float NearestFrontLinePosition => mNearestFrontLinePosition;
    public float FarthestFrontLinePosition => mFarthestFrontLinePosition;

    /// <summary>How far the line can move.</summary>
    public float FrontLineSpace { get; private set; }

    /// <summary>The edge of the drop area on his own side.</summary>
    public float NearestPlayCardPosition { get; private set; }
    public float FarthestPlayCardPosition => FrontLinePosition;

    /// <summary>Once all teams are placed. Only the two teams that face each other have a line.</summary>
    public void CreateFrontLine()
    {
        var enemy = mTeam.GetDestination();
        if (enemy == Vector3.Zero)
            return;

        var home = mTeam.Position;
        mHasFrontLine = true;
        mEnemyDir = enemy.Z > home.Z ? 1 : -1;
        mNearestFrontLinePosition = home.Z + mEnemyDir * mFrontLineSelfBaseSpace;
        mFarthestFrontLinePosition = enemy.Z - mEnemyDir * mFrontLineEnemyBaseSpace;
        mMinFrontLinePosition = MathF.Min(mNearestFrontLinePosition, mFarthestFrontLinePosition);
        mMaxFrontLinePosition = MathF.Max(mNearestFrontLinePosition, mFarthestFrontLinePosition);
        FrontLinePosition = mFrontLinePositionImpl = mNearestFrontLinePosition;
        FrontLineSpace = Advance(mFarthestFrontLinePosition);

        var dropArea = mRoom.StageConfig?.stageAreaConfig?.PlayCardBounds ?? default;
        NearestPlayCardPosition = dropArea.Center.Z - mEnemyDir * dropArea.Extents.Z;

        if (Repo.IsLog)
        {
            Repo.AssertFormat(FrontLineSpace > 0,
                "Player{0} front line invalid, NearestFrontLine : {1}, FarthestFrontLine : {2}, Space : {3}",
                PlayerId, mNearestFrontLinePosition, mFarthestFrontLinePosition, FrontLineSpace);
        }
    }

    public void UpdateFrontLine(float deltaTime)
    {
        if (!mHasFrontLine)
            return;

        FollowUnits(deltaTime);
        FrontLinePosition = mFrontLinePositionImpl;
        if (GetSelectedHandCard()?.TableData is not { } card)
            return;

        FrontLinePosition = ReachOf(card, mFrontLinePositionImpl);
        if (card.BornRange > 0)
            FrontLineSpace = Advance(LimitOf(card));
    }

    /// <summary>How far a card may be dropped when the line stands there.</summary>
    internal float ReachOf(SBaseCardData card, float frontLine)
    {
        var limit = LimitOf(card);
        var reach = frontLine + mEnemyDir * card.BornRange;
        return card.BornRange <= 0 || Advance(reach) > Advance(limit) ? limit : reach;
    }

    // Skills reach the enemy's base itself.
    private float LimitOf(SBaseCardData card) =>
        card.CardType == CardType.Skill ? mTeam.GetDestination().Z : mFarthestFrontLinePosition;

    private float Advance(float z) => MathF.Abs(z - mNearestFrontLinePosition);

    private void FollowUnits(float deltaTime)
    {
        var foremost = mNearestFrontLinePosition;
        foreach (var player in mRoom.Players)
        {
            if (player.mTeam == mTeam)
                foremost = Foremost(player.mUnits, foremost);
        }

        var earned = Advance(foremost);
        var held = Advance(mFrontLinePositionImpl);
        if (MathF.Abs(earned - held) < 1e-6f * MathF.Max(earned, held))
            return;

        if (earned > held)
            mFrontLinePositionImpl = foremost;
        else
            mFrontLinePositionImpl -= mEnemyDir * MathF.Min(held, mFrontLineMoveSpeed * deltaTime);
    }

    // Runs over all units on every step, so the cheap test of the place comes first.
    private float Foremost(List<UnitWrapper> units, float best)
    {
        var start = mNearestFrontLinePosition;
        foreach (var entry in units)
        {
            if (entry.Unit is not { mHasDestroyed: false, mAgent: { } agent } unit)
                continue;

            var z = Math.Clamp(agent.Node.Position.Z, mMinFrontLinePosition, mMaxFrontLinePosition);
            if (MathF.Abs(z - start) > MathF.Abs(best - start) && agent.IsAlive && !unit.IsStockadeType())
                best = z;
        }

        return best;
    }
}
