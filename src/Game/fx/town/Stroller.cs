/*
 * Moves a node along the places of Way and back to the first, frame by frame. Each frame does one
 * thing: it counts down the rest, takes a step while turning towards the next place, or arrives
 * and starts to rest. Without places the node stays where it is.
 */
namespace Meridel;

/// <summary>Goes its round for ever, with a rest at each place. Its clips are "Run" and "Idle".</summary>
public sealed class Stroller : Component, IEveryFrame
{
    private const float TurnSpeed = 240; // degrees a second
    private const float FadeTime = 0.2f;

    /// <summary>Places in the parent's space.</summary>
    public Vector3[] Way = [];
    /// <summary>Metres a second.</summary>
    public float Speed = 0.9f;
    /// <summary>Seconds.</summary>
    public float Rest = 3;

    private ClipPlayer? _clips;
    private int _next;
    private float _restLeft;

    protected override void OnStarted() => _clips = Node.Get<ClipPlayer>();

    void IEveryFrame.EveryFrame()
    {
        if (_restLeft > 0)
        {
            _restLeft -= Clock.Delta;
            return;
        }

        if (Way.Length == 0)
            return;

        var way = Way[_next] - Node.LocalPosition;
        var distance = way.Length();
        var step = Speed * Clock.Delta;
        // At 0.9 metres a second and a frame of 0.02 seconds a step is 0.018 metres. A place no
        // farther than that is reached exactly below, so the node can't overshoot it.
        if (distance > step)
        {
            Turn(way);
            Node.LocalPosition += way * (step / distance);
            _clips?.FadeTo("Run", FadeTime);
            return;
        }

        Node.LocalPosition = Way[_next];
        _next = (_next + 1) % Way.Length;
        _restLeft = Rest;
        // Without a rest the "Run" clip goes on through the place.
        if (Rest > 0)
            _clips?.FadeTo("Idle", FadeTime);
    }

    private void Turn(Vector3 way)
    {
        var most = TurnSpeed * Clock.Delta;
        var yaw = float.RadiansToDegrees(MathF.Atan2(way.X, way.Z));
        // Brings the difference into -180 to 180, so the turn takes the short way: from -170 to
        // 170 degrees is 340, which becomes -20.
        var left = MathF.IEEERemainder(yaw - Node.LocalAngles.Y, 360);
        Node.LocalAngles = new(0, Node.LocalAngles.Y + Math.Clamp(left, -most, most), 0);
    }
}
