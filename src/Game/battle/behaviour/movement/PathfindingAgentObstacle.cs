namespace Meridel;

/// <summary>
/// The hidden obstacle of a standing unit. Its volume stays on, so that walking units see it in their way:
/// it has nothing to do when the grid is updated, and does not listen for that.
/// </summary>
public class PathfindingAgentObstacle : DynamicGridObstacleEx
{
    protected override void OnCreated()
    {
        base.OnCreated();

        // What has a body turns paths aside, but leaves the ground open to step on.
        if (Node.Get<Body>() is null)
            Node.Add<Body>();
    }

    protected override void DoUpdateGraphs(Bounds cBounds) => PathGrid.Active?.RequestUpdate(cBounds);
}
