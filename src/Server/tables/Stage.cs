namespace Meridel.Server;

/// <summary>
/// A place for two to fight on. A point of the ground is a vector of its x and z. Against the computer the same place has
/// several rows, which differ in what only the server reads.
/// </summary>
/// <param name="id">The first row of this place: older games, too, have it.</param>
internal sealed class Stage(int id, SStageData row, BundleReader layouts, BundleReader areas)
{
    private readonly StageConfig _layout = layouts.ReadData<StageConfigData>(row.DataFile).Config;
    private readonly StageAreaConfig _area = areas.ReadData<StageAreaConfigData>(row.SceneFile).stageAreaConfig;

    public int Id => id;
    public int Type => row.StageType;
    public bool IsTutorial => Type == StageType.Story;
    public bool IsAgainstComputer => Type is StageType.PastimePVE or StageType.Story;

    /// <summary>The row is for players from this level on.</summary>
    public int LowestLevel => row.MiniLevel;

    /// <summary>Energy that comes to the computer in a second.</summary>
    public float ComputersGain => Hand.EnergyPerSecond * row.Difficulty / 100;

    /// <summary>Metres per second at which a front line falls back.</summary>
    public float RetreatSpeed => _layout.FrontLineMoveSpeed;

    public static bool CanHost(SStageData row) =>
        row.StageType is StageType.Sports or StageType.PastimePVP or StageType.PastimePVE or StageType.Story;

    public int RewardFor(Outcome outcome) => outcome switch
    {
        Outcome.Won => row.WinRewardExp,
        Outcome.Lost => row.FailedRewardExp,
        _ => row.DrawRewardExp,
    };

    public byte CampOf(int player) => (byte)_layout.PlayerConfig[player].PlayerCamp;

    /// <summary>What stands there from the beginning, the base first.</summary>
    public List<StageUnitConfig> UnitsOf(int player) => _layout.PlayerConfig[player].UnitConfigList;

    /// <summary>1 when the player's enemy is at greater z, else -1.</summary>
    public float Forward(int player) => HomeOf(1 - player) > HomeOf(player) ? 1 : -1;

    /// <summary>Metres from the player's base towards the enemy's.</summary>
    public float Advance(int player, float z) => (z - HomeOf(player)) * Forward(player);

    /// <summary>The advance of a front line that no unit has pushed forward.</summary>
    public float NearestLine => _layout.FrontLineSelfBaseSpace;

    /// <summary>The advance beyond which no front line goes.</summary>
    public float FarthestLine => MathF.Abs(HomeOf(0) - HomeOf(1)) - _layout.FrontLineEnemyBaseSpace;

    /// <summary>The point, moved back to that advance if it lies beyond.</summary>
    public Vector2 Behind(int player, Vector2 point, float advance) =>
        point with { Y = point.Y - Forward(player) * Math.Max(Advance(player, point.Y) - advance, 0) };

    public bool Contains(Vector2 point) => OnGround(point) == point;

    public Vector2 OnGround(Vector2 point) => Within(_area.Bounds, point);

    public Vector2 InPlayArea(Vector2 point) => Within(_area.PlayCardBounds, point);

    private float HomeOf(int player) => _layout.PlayerConfig[player].PlayerPositionConfigList[0].Position.Z;

    private static Vector2 Within(Bounds bounds, Vector2 point)
    {
        var center = new Vector2(bounds.Center.X, bounds.Center.Z);
        var extents = new Vector2(bounds.Extents.X, bounds.Extents.Z);
        return Vector2.Clamp(point, center - extents, center + extents);
    }
}
