namespace Engine;

using System.Runtime.CompilerServices;

/// <summary>A walker or an obstacle as seen from above: a circle or a turned box. Vectors are x and z of the world.</summary>
internal abstract class Hindrance(Component owner) : Footprint(All, owner)
{
    // A move along a surface, up to rounding, does not go into it.
    public const float Grazing = 1e-3f;

    public static readonly GroundCells All = new();

    public Vector2 Center;

    /// <summary>Of a circle.</summary>
    public float Radius;

    private Vector2 _half, _right; // of a box; zero for a circle

    /// <summary>Walkers with a lower number than this take no notice of it.</summary>
    public virtual int Priority => int.MinValue;

    /// <summary>Its last step, while it is under way.</summary>
    public virtual Vector2 Step => Vector2.Zero;

    /// <summary>Boxes stand still.</summary>
    public bool IsBox => _right != Vector2.Zero;

    /// <summary>Nothing but hindrances is filed in <see cref="All"/>.</summary>
    public static Hindrance At(int place) => Unsafe.As<Hindrance>(All[place]);

    /// <summary>How much of a move, from 0 to 1, a circle can make before it touches. Who touches already may go on out.</summary>
    public float FreeOfBox(Vector2 from, float radius, Vector2 move) =>
        FreeOfBox(Along(from - Center), _half + new Vector2(radius), Along(move));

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

    private static float FreeOfBox(Vector2 way, Vector2 half, Vector2 move)
    {
        var outside = Vector2.Abs(way) - half;
        if (outside.X <= Grazing && outside.Y <= Grazing)
        {
            var inwards = outside.X > outside.Y ? -MathF.Sign(way.X) * move.X : -MathF.Sign(way.Y) * move.Y;
            return inwards > Grazing * move.Length() ? 0 : 1;
        }

        var (first, second) = ((-half - way) / move, (half - way) / move);
        var (enters, leaves) = (Vector2.MinNumber(first, second), Vector2.MaxNumber(first, second));
        var entry = MathF.Max(enters.X, enters.Y);
        return entry >= 0 && entry <= MathF.Min(leaves.X, leaves.Y) ? MathF.Min(entry, 1) : 1;
    }
}
