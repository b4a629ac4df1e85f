/*
 * Gives the drawables that share one tread material a single copy of it at the start, so that
 * shifting its texture moves the treads of this vehicle only. After that each frame measures its
 * time and, while the unit's blackboard says it runs, speeds up, scrolls and applies friction.
 */
namespace Meridel;

/// <summary>Scrolls the texture of a vehicle's treads while it runs.</summary>
public sealed class TankTrack : Component, IEveryFrame
{
    private static readonly int MainTexture = Shader.Id(BeamEx.MAIN_TEX_NAME);

    /// <summary>Of the texture's length, in one step at full speed.</summary>
    public float TrailMaterialOffsetSpeed = 0.0075f;
    public float MoveSpeed = 5, MoveFriction = 15, MoveAcceleration = 10;

    /// <summary>The template names the shared one; from the start on it is this vehicle's own.</summary>
    public Material? TrailMaterial;

    private Agent? agent;
    private float _moveSpeed;
    private BattleStopwatch _stopwatch;

    protected override void OnEnabled() => _stopwatch.Lap();

    protected override void OnStarted()
    {
        agent = Node.Get<Agent>() ?? Node.Parent?.Get<Agent>();
        if (TrailMaterial.OrNull() is not { } shared)
            return;

        var parts = new List<Drawable>();
        (agent?.Node ?? Node).GetAllBelow(parts, inactive: true);
        parts.RemoveAll(part => part.Shared != shared);
        TrailMaterial = parts is [var first, ..] ? first.Own : new Material(shared);
        foreach (var part in parts)
            part.Own = TrailMaterial;
    }

    public void EveryFrame()
    {
        // Lapped before the early return, so that time spent standing does not count as one huge
        // step on the next run.
        var seconds = _stopwatch.Lap();
        if (agent?.BlackBoard is not { MotionType: MotionType.Run } || TrailMaterial is not { } tread)
            return;

        // Friction is taken off again below, so with the defaults the gain is 20 - 15 = 5 a
        // second: from rest to full speed in about one second.
        _moveSpeed = MathF.Min(_moveSpeed + 2 * MoveAcceleration * seconds, MoveSpeed);
        var share = MoveSpeed == 0 ? 0 : Math.Clamp(_moveSpeed / MathF.Abs(MoveSpeed), -1, 1);
        var area = tread.GetArea(MainTexture);
        var offset = area.Z + TrailMaterialOffsetSpeed * share * seconds / Clock.StepLength;
        tread.SetArea(MainTexture, new Vector2(area.X, area.Y), new Vector2(offset, area.W));
        _moveSpeed = MathF.CopySign(MathF.Max(MathF.Abs(_moveSpeed) - MoveFriction * seconds, 0), _moveSpeed);
    }
}
