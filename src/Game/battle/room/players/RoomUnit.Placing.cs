/*
 * Gives a freshly loaded unit its place and facing. Buildings only turn where they stand, other
 * prepared units only face the enemy, and the remaining soldiers are also moved by their record's
 * offset to free ground. A unit with a creator is then shifted once more from there. Facing is set
 * before the offset is applied, because the offset is read in the node's own frame.
 */
namespace Meridel;

// Where a new unit stands, and which way it looks.
public sealed partial class RoomUnit
{
    private const float AboveGround = 0.02f, AboveAll = 100; // metres
    private const float Scatter = 0.1f; // metres, so that units of one creator never stand on the very same spot

    /// <summary>Just above the ground below; without any, the point itself.</summary>
    public Vector3 GetWorldPosition(Vector3 position) =>
        FindGround(position) is { } ground ? ground + new Vector3(0, AboveGround, 0) : position;

    internal static Vector3? FindGround(Vector3 position)
    {
        // Ignores the height given: the ray runs from y = 100 down to y = -100, and ground outside
        // that span counts as none.
        var down = new Ray(position with { Y = AboveAll }, -Vector3.UnitY);
        if (Space.CastRay(down, out var hit, 2 * AboveAll, Layers.Mask("Ground")))
            return hit.Point;

        Repo.LogWarningFormat("Get world position failed, {0}", position);
        return null;
    }

    private static void Pose(Agent agent, RoomPlayer player, UnitCreateData record)
    {
        var node = agent.Node;
        if (agent.IsBuild())
            PoseBuilding(node, player, record);
        else if (record.IsPrepareObj)
            FaceEnemy(node, player);
        else
            PoseSoldier(node, player, record);
    }

    private static void PoseBuilding(Node node, RoomPlayer player, UnitCreateData record)
    {
        if (record.IsPrepareObj && !player.Room.IsImageMode)
        {
            node.Rotation = record.Turn;
            return;
        }

        // The side at greater z turns round. A producer on the other side shows its door to the camera.
        var isAtHomeSide = player.Team.IsLocalTeam == Room.IsLocalSideAtGreaterZ;
        var isProducer = !record.IsPrepareObj && TableTool.GetArmoryData(record.ExcelId) is not null;
        // With the local side at smaller z, an enemy building gives false == false and turns by
        // 180, while a local one gives true == false and turns by -90 only if it is a producer.
        if (isAtHomeSide)
            AddYaw(node, 180);
        else if (isProducer)
            AddYaw(node, -90);
    }

    private static void PoseSoldier(Node node, RoomPlayer player, UnitCreateData record)
    {
        // An identity turn counts as none given, so the unit faces the enemy.
        if (record.HasCreator && !record.Turn.IsIdentity)
            node.Rotation = record.Turn;
        else
            FaceEnemy(node, player);

        if (Room.IsOpenImageMode && !Room.IsHomeGame)
            record.OffsetPosition = record.OffsetPosition with { X = -record.OffsetPosition.X };

        PutOnFreeGround(node, StageConfig.ClampToStage(node.ToWorld(record.OffsetPosition)));
    }

    private static void StepOutOfCreator(Agent agent, RoomPlayer player, int creatorId)
    {
        var position = agent.Node.Position;
        if (Room.Current?.StageConfig is { stageAreaConfig: { } area } stage)
            stage.ReCalculatePos(ref position, player, area.AreaGridSize, area.AreaGridSize, -1);

        position.X += Chance.Range(0, Scatter);
        // Comes after the scatter, so that the grid has the last word on the spot.
        PutOnFreeGround(agent.Node, position);
        agent.IsPrepareObj = true;

        // GetUnit gives null for a creator that has been destroyed, and then only the animation is
        // left out.
        if (player.GetUnit(creatorId) is { Agent: { } creator } producer
            && TableTool.GetArmoryData(producer.ExcelId)?.BuildAnim is { Length: > 0 } clip)
            creator.PlayAnim(clip);
    }

    private static void PutOnFreeGround(Node node, Vector3 position) =>
        node.Position = PathGrid.Active?.NearestFree(position) ?? position;

    /// <summary>
    /// The target takes the node's own height, so the unit turns without tilting.
    /// </summary>
    private static void FaceEnemy(Node node, RoomPlayer player) =>
        node.LookAt(player.Team.GetDestination() with { Y = node.Position.Y });

    private static void AddYaw(Node node, float degrees) => node.Angles += new Vector3(0, degrees, 0);
}
