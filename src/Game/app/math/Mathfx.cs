/*
 * Eases values, measures angles and distances, finds points on lines and passes ray casts on to
 * Space. The Hermite, Sinerp and Coserp curves shape a weight and hand it to Mix, which clamps it;
 * Each runs them on a vector one component at a time, height included. Angle, Distance and
 * SqrDistance drop y through Flat first, while the line methods and NodicalPos work in all three
 * dimensions. Angles are in degrees, except that GetVecAngle returns radians.
 */
namespace Meridel;

/// <summary>Interpolation and geometry on the ground plane (x and z; y is height).</summary>
public static partial class Mathfx
{
    private const float ToDegrees = 57.29578f;
    private const float ToRadians = 0.01745329f;

    /// <summary>
    /// Shared by its callers. An instance of Random made this way is not thread-safe, so calls must
    /// not overlap.
    /// </summary>
    public static readonly Random random = new();

    /// <summary>
    /// Mix clamps the weight and not the value, so value must lie in 0 to 1. At 0.25 the weight is
    /// 0.0625 * 2.5, about 0.156: a slow start.
    /// </summary>
    public static float Hermite(float start, float end, float value) => Mix(start, end, value * value * (3 - 2 * value));
    public static float Sinerp(float start, float end, float value) => Mix(start, end, MathF.Sin(value * MathF.PI * 0.5f));
    public static float Coserp(float start, float end, float value) => Mix(start, end, 1 - MathF.Cos(value * MathF.PI * 0.5f));

    public static Vector3 Hermite(Vector3 start, Vector3 end, float value) => Each(Hermite, start, end, value);
    public static Vector3 Sinerp(Vector3 start, Vector3 end, float value) => Each(Sinerp, start, end, value);
    public static Vector3 Coserp(Vector3 start, Vector3 end, float value) => Each(Coserp, start, end, value);

    /// <summary>A spring that overshoots.</summary>
    public static float Berp(float start, float end, float value)
    {
        var v = Math.Clamp(value, 0, 1);
        // Both factors with 1 - v fade out at v = 1, so the spring comes to rest exactly on end;
        // the cubed v makes it swing faster on the way.
        var swing = MathF.Sin(v * MathF.PI * (0.2f + 2.5f * v * v * v)) * MathF.Pow(1 - v, 2.2f) + v;
        return start + (end - start) * swing * (1 + 1.2f * (1 - v));
    }

    /// <summary>
    /// Not clamped, unlike Mix: a value of 1.5 between 0 and 10 gives 15.
    /// </summary>
    public static float Lerp(float start, float end, float value) => (1 - value) * start + value * end;

    public static float SmoothStep(float x, float min, float max)
    {
        // An empty range becomes a hard step, which keeps the division below from meeting zero; x
        // equal to min gives 1.
        if (max <= min)
            return x < min ? 0 : 1;

        var t = (Math.Clamp(x, min, max) - min) / (max - min);
        return 3 * t * t - 2 * t * t * t;
    }

    /// <summary>
    /// For x from 0 to 1. The factor 1 - x lowers each bounce down to 0 at the end, and the squared
    /// x + 1 brings them closer together.
    /// </summary>
    public static float Bounce(float x) => MathF.Abs(MathF.Sin(6.28f * (x + 1) * (x + 1)) * (1 - x));

    /// <summary>Between two angles in degrees, across the seam at 360.</summary>
    public static float Clerp(float start, float end, float value) => (end - start) switch
    {
        < -180 => start + (360 - start + end) * value,
        > 180 => start - (360 - end + start) * value,
        var difference => start + difference * value,
    };

    /// <summary>
    /// The bound is strict, so a range of 0 rejects even equal values.
    /// </summary>
    public static bool Approx(float val, float about, float range) => MathF.Abs(val - about) < range;
    public static bool Approx(Vector3 val, Vector3 about, float range) => (val - about).LengthSquared() < range * range;

    /// <summary>On the endless line.</summary>
    public static Vector3 NearestPoint(Vector3 lineStart, Vector3 lineEnd, Vector3 point) =>
        OnLine(lineStart, lineEnd, point, float.NegativeInfinity, float.PositiveInfinity);

    /// <summary>Between the two ends.</summary>
    public static Vector3 NearestPointStrict(Vector3 lineStart, Vector3 lineEnd, Vector3 point) =>
        OnLine(lineStart, lineEnd, point, 0, Vector3.Distance(lineStart, lineEnd));

    /// <summary>
    /// The line has no ends here: a point beyond lineEnd is measured to the line's extension.
    /// </summary>
    public static float DistanceFromPointToVector(Vector3 lineStart, Vector3 lineEnd, Vector3 point) =>
        Vector3.Distance(point, NearestPoint(lineStart, lineEnd, point));

    /// <summary>
    /// Atan2 alone would not give a quarter turn for the zero vector, so that case is chosen by
    /// hand.
    /// </summary>
    public static float GetVecAngle(float fx, float fy) => fx == 0 && fy == 0 ? MathF.PI / 2 : SameMath.Atan2(fy, fx);

    /// <summary>
    /// Unsigned, from 0 to 180. A vertical vector is zero once flattened, and the answer is then
    /// 90.
    /// </summary>
    public static float Angle(Vector3 from, Vector3 to) => AngleOf(Flat(from), Flat(to));
    public static float Distance(Vector3 from, Vector3 to) => Vector3.Distance(Flat(from), Flat(to));
    public static float SqrDistance(Vector3 from, Vector3 to) => Vector3.DistanceSquared(Flat(from), Flat(to));
    /// <summary>
    /// Returns a squared distance, not a direction.
    /// </summary>
    public static float SqrDirection(Vector3 Pos1, Vector3 Pos2) => SqrDistance(Pos1, Pos2);

    /// <summary>The unit has not moved.</summary>
    public static bool PositionEqual(Vector3 lastPos, Vector3 nowPos) =>
        MathF.Abs(lastPos.X - nowPos.X) <= 0.1001f && MathF.Abs(lastPos.Z - nowPos.Z) <= 0.1001f;

    /// <summary>Halves go away from zero.</summary>
    public static int Round(float f) => (int)(f >= 0 ? f + 0.5f : f - 0.5f);

    /// <summary>
    /// Not limited by to: an fLen longer than the gap goes past it. When the two points coincide,
    /// the result is from.
    /// </summary>
    public static Vector3 NodicalPos(Vector3 from, Vector3 to, float fLen) => from + Normalized(to - from) * fLen;

    /// <summary>From the centre of a footprint to its edge in a direction.</summary>
    public static float CalcSoleBoxColliderCenterBrim(float width, float length, Vector3 dir, Vector3 forward)
    {
        var angle = AngleOf(dir, forward);
        // The angle from forward to a corner. For width 2 and length 4 it is about 26.6 degrees,
        // so a direction at 45 leaves by a side: 1 / sin 45, about 1.41.
        var corner = SameMath.Atan2(width, length) * ToDegrees;
        var leavesByFrontOrBack = angle < corner || angle > 180 - corner;
        var (sin, cos) = SameMath.SinCos(angle * ToRadians);
        var share = MathF.Abs(leavesByFrontOrBack ? cos : sin);
        var half = (leavesByFrontOrBack ? length : width) * 0.5f;
        // A footprint of width 0 seen along forward has a sine of 0; its half width is returned
        // instead of dividing.
        return share == 0 ? half : half / share;
    }

    public static bool Raycast(Ray ray, out RayHit hit) => Space.CastRay(ray, out hit);
    public static bool Raycast(Ray ray, out RayHit hit, float maxDistance) => Space.CastRay(ray, out hit, maxDistance);
    public static bool Raycast(Ray ray, out RayHit hit, float maxDistance, int layerMask) =>
        Space.CastRay(ray, out hit, maxDistance, layerMask);
    public static bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit) => Space.CastRay(new(origin, direction), out hit);
    public static bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float maxDistance) =>
        Space.CastRay(new(origin, direction), out hit, maxDistance);
    public static bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float maxDistance, int layerMask) =>
        Space.CastRay(new(origin, direction), out hit, maxDistance, layerMask);
    public static bool Raycast(
        Vector3 origin, Vector3 direction, out RayHit hit, float maxDistance, int layerMask, bool queryTriggerInteraction) =>
        Space.CastRay(new(origin, direction), out hit, maxDistance, layerMask, queryTriggerInteraction);

    private static float Mix(float start, float end, float t) => start + (end - start) * Math.Clamp(t, 0, 1);

    /// <summary>
    /// The delegate's type makes a name such as Hermite resolve to the scalar overload, so the
    /// vector overloads do not call themselves.
    /// </summary>
    private static Vector3 Each(Func<float, float, float, float> curve, Vector3 start, Vector3 end, float value) =>
        new(curve(start.X, end.X, value), curve(start.Y, end.Y, value), curve(start.Z, end.Z, value));

    private static Vector3 Flat(Vector3 v) => new(v.X, 0, v.Z);

    // Too short a vector has no direction: its squared length is lost in a float.
    private static Vector3 Normalized(Vector3 v) => v.LengthSquared() < 1e-30f ? Vector3.Zero : Vector3.Normalize(v);

    /// <summary>
    /// Rounding can push the dot product of two unit vectors just past 1, where Acos has no answer;
    /// hence the clamp. A zero vector gives a dot product of 0, so 90 degrees.
    /// </summary>
    private static float AngleOf(Vector3 a, Vector3 b) =>
        SameMath.Acos(Math.Clamp(Vector3.Dot(Normalized(a), Normalized(b)), -1, 1)) * ToDegrees;

    private static Vector3 OnLine(Vector3 start, Vector3 end, Vector3 point, float low, float high)
    {
        // With a unit direction the dot product is a distance along the line, and so are low and
        // high. For a line from x = 0 to 10 and a point at x = 14, the strict form stops at 10.
        // Coinciding ends give start.
        var direction = Normalized(end - start);
        return start + direction * Math.Clamp(Vector3.Dot(point - start, direction), low, high);
    }
}
