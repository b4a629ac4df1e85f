/*
 * Walks the unit to the board's desired position, and walks anew on the next update after that
 * point changes, without the interval that Chase keeps.
 */
namespace Meridel;

public sealed class GoapActionGoTo(Agent agent) : WalkingAction(GoapActionType.GoTo, agent)
{
    private const float SamePointSqr = 1e-10f;
    /// <summary>
    /// Squared, so the limit is a distance of about 1.41.
    /// </summary>
    private const float AtDestinationSqr = 2;

    private protected override void Begin() => WalkTo(Board.DesiredPosition);

    protected override void Update()
    {
        base.Update();
        if (Vector3.DistanceSquared(_finalPos, Board.DesiredPosition) >= SamePointSqr)
            WalkTo(Board.DesiredPosition);
    }

    public override bool ValidateAction() => base.ValidateAction() && !Facts.Is(PropKey.InFrz);

    public override void Deactivate()
    {
        base.Deactivate();
        // A destination farther away stays on the board when the walk is cut short.
        if (Mathfx.SqrDistance(Agent.Position, Board.Destination) < AtDestinationSqr)
            Board.Destination = Vector3.Zero;
    }
}
