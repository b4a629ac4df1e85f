/*
 * Leads the rig to a point, one Move per fixed step while no pinch is going on. SetMovePos begins
 * a new way, and coming within CloseEnough ends it and informs GameGuideData.
 */
namespace Meridel;

// The tutorial leads the camera.
public sealed partial class ZoomCam
{
    private const float CloseEnough = 1; // metres

    private bool isMoveComplete;
    private Vector3 vMoveTargetPos;
    private float vSpeed;

    /// <param name="speed">Metres per fixed step.</param>
    public void SetMovePos(Vector3 vTargetPos, float speed)
    {
        vMoveTargetPos = vTargetPos;
        vSpeed = speed;
        isMoveComplete = false;
    }

    public bool IsMoveComplete() => isMoveComplete;

    /// <summary>One step on the way.</summary>
    public void Move()
    {
        var way = vMoveTargetPos - Node.Position;
        if (vSpeed > 0)
        {
            // A step that would overshoot lands on the target, which also keeps a zero vector from
            // Normalize.
            Node.Position = way.Length() <= vSpeed ? vMoveTargetPos : Node.Position + Vector3.Normalize(way) * vSpeed;
            MoveEar();
        }

        if (Vector3.Distance(Node.Position, vMoveTargetPos) > CloseEnough)
            return;

        // Set before the callback, so that a SetMovePos called from there is not undone.
        isMoveComplete = true;
        GameGuideData.Instance.MoveCameraCallBack();
    }
}
