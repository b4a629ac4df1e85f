namespace Meridel;

// While the unit stands, a hidden node on the obstacle layer blocks its cells of the grid.
public partial class PathfindingAgent
{
    private const float ObstacleHeight = 1;

    private Node? m_cDynamicObstacle;

    /// <summary>On: it stands, and others go round it. Off: it gives way again.</summary>
    public void EnableObstacle(bool bEnable)
    {
        m_cNavMeshAgent?.Priority = bEnable ? NAVMESH_AGENT_AP_STOP : NAVMESH_AGENT_AP_NORMAL;
        if (!bEnable)
        {
            m_cDynamicObstacle?.Active = false;
            return;
        }

        StopMoving();
        if (!IsObstacleEnable())
            PlaceObstacle();
    }

    public bool IsObstacleEnable() => m_cDynamicObstacle is { Active: true };

    /// <summary>It neither walks nor blocks the grid.</summary>
    public void Reset()
    {
        Stop();
        EnableObstacle(false);
    }

    /// <summary>While something else moves the unit.</summary>
    public void StandStill(bool bEnable)
    {
        if (bEnable)
            Reset();
        else
            m_cNavMeshAgent?.Priority = NAVMESH_AGENT_AP_NORMAL;
    }

    /// <summary>Pushes, knockbacks and the server move a standing unit.</summary>
    private void TakeObstacleAlong()
    {
        if (m_cDynamicObstacle is not { Active: true } obstacle || PathGrid.Active is not { } grid)
            return;

        var halfCell = grid.CellSize / 2;
        if (XZSqrMagnitude(obstacle.Position, Node.Position) >= halfCell * halfCell)
            PlaceObstacle();
    }

    /// <summary>The grid hears of an obstacle only as that is switched.</summary>
    private void PlaceObstacle()
    {
        if (m_cDynamicObstacle is not { } obstacle)
            return;

        obstacle.Active = false;
        obstacle.Position = Node.Position;
        obstacle.Rotation = Node.Rotation;
        obstacle.LocalScale = Node.LocalScale;
        obstacle.Active = true;
    }

    private static Node MakeGridObstacle(Agent unit)
    {
        var obstacle = new Node("Obstacle-" + unit.Name)
        {
            Active = false,
            Layer = Layers.Number(Agent.LAYER_NAME_OBSTACLE),
            Position = unit.Position,
        };

        if (unit.Shape == ObstacleShape.Box)
        {
            obstacle.Add<BoxVolume>().Size = unit.Size with { Y = ObstacleHeight };
        }
        else
        {
            var capsule = obstacle.Add<CapsuleVolume>();
            capsule.Radius = unit.Radius;
            capsule.Height = ObstacleHeight;
        }

        obstacle.Get<Volume>()!.Center = unit.Center with { Y = 0 };
        obstacle.Add<Body>();
        obstacle.Add<PathfindingAgentObstacle>();
        return obstacle;
    }
}
