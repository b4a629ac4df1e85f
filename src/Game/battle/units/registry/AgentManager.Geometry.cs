namespace Meridel;

// Where bodies begin and end, as searches, attacks and pushes measure it.
public sealed partial class AgentManager
{
    private const float SamePointSqr = 9.9999994e-11f;

    public static Vector3 GetTargetPos(Agent self, Agent target) => GetTargetPos(self.Node.Position, target);

    /// <summary>Where the line to the target's centre meets its surface; for who stands right there, the centre.</summary>
    public static Vector3 GetTargetPos(Vector3 selfPos, Agent target)
    {
        var center = target.Node.Position;
        var way = selfPos - center;
        if (way == Vector3.Zero)
            return center;

        var radius = target._baseCollider is BoxVolume
            ? Mathfx.CalcSoleBoxColliderCenterBrim(target.ColliderSize.X, target.ColliderSize.Z, way, target.Node.Forward)
            : target._collideRadius;
        var surface = center + way * (radius / way.Length());
        return Vector3.DistanceSquared(surface, selfPos) < SamePointSqr ? center : surface;
    }

    /// <summary>By how much the two bodies overlap, along the line from the agent to the target.</summary>
    public static Vector3 GetExtrudePower(Agent agent, Agent target)
    {
        var from = Mathfx.NodicalPos(target.Position, agent.Position, PushLength(target));
        var to = Mathfx.NodicalPos(agent.Position, target.Position, PushLength(agent));
        return to - from;
    }

    /// <summary>A position as seen from a base that is turned by so many degrees.</summary>
    public Vector3 TransformRelativePosition(Vector3 vBasePos, float fBaseAngleY, Vector3 vRelativePos)
    {
        var way = vRelativePos - vBasePos;
        var (sin, cos) = SameMath.SinCos(float.DegreesToRadians(-fBaseAngleY));
        return new Vector3(cos * way.X + sin * way.Z, way.Y, cos * way.Z - sin * way.X);
    }

    /// <summary>Width and height are the rectangle's full size along x and z.</summary>
    public bool IsRectangleCircleIntersect(Vector3 vRectCenter, float fRectWidth, float fRectHeight, Vector3 vCircleCenter,
        float fCircleRadius)
    {
        var outsideX = MathF.Max(MathF.Abs(vRectCenter.X - vCircleCenter.X) - fRectWidth / 2, 0);
        var outsideZ = MathF.Max(MathF.Abs(vRectCenter.Z - vCircleCenter.Z) - fRectHeight / 2, 0);
        return outsideX * outsideX + outsideZ * outsideZ <= fCircleRadius * fCircleRadius;
    }

    private static float PushLength(Agent unit) =>
        unit.BaseCollider is BoxVolume ? MathF.Max(unit.ColliderSize.X, unit.ColliderSize.Z) : unit._collideRadius;
}
