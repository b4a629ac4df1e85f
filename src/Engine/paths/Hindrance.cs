using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>A walker or an obstacle as seen from above: a circle or a turned box. Vectors are x and z of the world.</summary>
internal abstract class Hindrance(Component owner) : Footprint(All, owner)
{
    // A move along a surface, up to rounding, does not go into it.
    public const float Grazing = 1e-3f;

    // A pull may leave a body between two buildings that stand too close for it. Of the few directions that a walker tries,
    // one leads out but for this; it is the sine of the angle.
    private const float Sliding = 0.14f, Stuck = 0.005f; // metres that it is inside

    public static readonly GroundCells All = new();

    public Vector2 Center;

    /// <summary>Of a circle.</summary>
    public float Radius;

    /// <summary>Walkers with a lower number than this take no notice of it.</summary>
    public int Priority = int.MinValue;

    private Vector2 _half, _right; // of a box; zero for a circle
    private Vector2 _step;
    private double _stepTime;

    /// <summary>Its last step, while it is under way.</summary>
    public Vector2 Step
    {
        get => Clock.Time - _stepTime < 1.5 * Clock.StepLength ? _step : Vector2.Zero;
        set
        {
            _step = value;
            _stepTime = Clock.Time;
        }
    }

    /// <summary>Boxes stand still.</summary>
    public bool IsBox => _right != Vector2.Zero;

    /// <summary>Nothing but hindrances is filed in <see cref="All"/>.</summary>
    public static Hindrance At(int place) => Unsafe.As<Hindrance>(All[place]);

    /// <summary>How much of a move, from 0 to 1, a circle can make before it touches. Who touches already may go on out.</summary>
    /// <param name="maySlide">Who is stuck in it may also go a little further in.</param>
    public float FreeOfBox(Vector2 from, float radius, Vector2 move, bool maySlide) =>
        FreeOfBox(Along(from - Center), _half, radius, Along(move), maySlide);

    protected void SetCircle(Vector2 center, float radius)
    {
        Radius = MathF.Abs(radius);
        _right = Vector2.Zero;
        SetBounds(center, new Vector2(Radius));
    }

    protected void SetBox(Vector2 center, Vector2 half, Vector2 right)
    {
        _half = half;
        _right = right.LengthSquared() > 1e-6f ? Vector2.Normalize(right) : Vector2.UnitX;
        var slant = Vector2.Abs(_right);
        SetBounds(center, half.X * slant + half.Y * new Vector2(slant.Y, slant.X));
    }

    private void SetBounds(Vector2 center, Vector2 reach)
    {
        Center = center;
        Low = new Vector3(center.X - reach.X, 0, center.Y - reach.Y);
        High = new Vector3(center.X + reach.X, 0, center.Y + reach.Y);
    }

    private Vector2 Along(Vector2 v) => new(Vector2.Dot(v, _right), v.Y * _right.X - v.X * _right.Y);

    private static float FreeOfBox(Vector2 way, Vector2 half, float radius, Vector2 move, bool maySlide)
    {
        var off = way - Vector2.Clamp(way, -half, half);
        if (off == Vector2.Zero)
        {
            var depth = half - Vector2.Abs(way);
            off = depth.X < depth.Y ? new Vector2(way.X, 0) : new Vector2(0, way.Y);
        }
        else if (off.Length() > radius + Grazing)
        {
            return FreeUpToBox(way, half, radius, move);
        }

        var slack = maySlide && off.Length() < radius - Stuck ? Sliding : Grazing;
        return -Vector2.Dot(move, off) > slack * move.Length() * off.Length() ? 0 : 1;
    }

    /// <summary>Where the move enters the box that is wider by the radius; but at a corner, where it enters the round end.</summary>
    private static float FreeUpToBox(Vector2 way, Vector2 half, float radius, Vector2 move)
    {
        var reach = half + new Vector2(radius);
        var (first, second) = ((-reach - way) / move, (reach - way) / move);
        var (enters, leaves) = (Vector2.MinNumber(first, second), Vector2.MaxNumber(first, second));
        var (entry, exit) = (MathF.Max(MathF.Max(enters.X, enters.Y), 0), MathF.Min(leaves.X, leaves.Y));
        if (!(entry <= MathF.Min(exit, 1)))
            return 1;

        var place = way + entry * move;
        if (MathF.Abs(place.X) <= half.X || MathF.Abs(place.Y) <= half.Y)
            return entry;

        var corner = new Vector2(MathF.CopySign(half.X, place.X), MathF.CopySign(half.Y, place.Y));
        var (towards, length) = (Vector2.Dot(corner - way, move), move.LengthSquared());
        var root = towards * towards - length * ((way - corner).LengthSquared() - radius * radius);
        return towards > 0 && root > 0 ? MathF.Min((towards - MathF.Sqrt(root)) / length, 1) : 1;
    }
}
