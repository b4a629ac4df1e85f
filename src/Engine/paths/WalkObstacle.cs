namespace Engine;

public enum ObstacleShape { Capsule, Box }

/// <summary>What walkers go round. It turns and scales with its node, and leaves the grid as it is.</summary>
public sealed class WalkObstacle : Component
{
    private readonly Hindrance _hindrance;

    public WalkObstacle() => _hindrance = new Outline(this);

    [Stored]
    public ObstacleShape Shape { get; set => field = Changed(value); }

    [Stored]
    public Vector3 Center { get; set => field = Changed(value); }

    /// <summary>Of a box.</summary>
    [Stored]
    public Vector3 Size { get; set => field = Changed(value); }

    /// <summary>Of a capsule.</summary>
    [Stored]
    public float Radius { get; set => field = Changed(value); }

    /// <summary>Of a capsule. Nobody walks under or over anything, whatever its height.</summary>
    public float Height;

    internal override void Entered() => Hindrance.All.Add(_hindrance);

    internal override void Left() => Hindrance.All.Remove(_hindrance);

    private T Changed<T>(T value)
    {
        _hindrance.Moved();
        return value;
    }

    private sealed class Outline(WalkObstacle obstacle) : Hindrance(obstacle)
    {
        public override void Measure()
        {
            var node = obstacle.Node;
            var scale = Vector2.Abs(PathGrid.Flat(node.WorldScale));
            var center = PathGrid.Flat(node.ToWorld(obstacle.Center));
            if (obstacle.Shape == ObstacleShape.Capsule)
                SetCircle(center, obstacle.Radius * MathF.Max(scale.X, scale.Y));
            else
                SetBox(center, Vector2.Abs(PathGrid.Flat(obstacle.Size)) * scale / 2, PathGrid.Flat(node.Right));
        }
    }
}
