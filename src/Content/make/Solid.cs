namespace Meridel.Content;

/// <summary>A point of a surface, in the space of its shape.</summary>
internal readonly record struct SurfacePoint(Vector3 Position, Vector3 Normal);

/// <summary>
/// Triangles of one toy block. Sharp edges would look like computer graphics: faces shrink a little and strips join
/// them, whose normals run from face to face, so that edges and corners catch the light as if sanded round.
/// </summary>
internal sealed class Solid
{
    private const float Tiny = 1e-4f;

    private readonly List<Vector3> _corners = [];
    private readonly List<int[]> _faces = [];

    public List<SurfacePoint> Points { get; } = [];
    public List<int> Triangles { get; } = [];

    /// <summary>A block whose upper side may be smaller and shifted; one without width makes a wedge.</summary>
    public static Solid Box(Vector3 size, Vector2 top, Vector2 lean, float round)
    {
        var box = new Solid();
        var (lower, upper) = (new int[4], new int[4]);
        for (var i = 0; i < 4; i++)
        {
            var (x, z) = (i is 1 or 2 ? 0.5f : -0.5f, i >= 2 ? 0.5f : -0.5f);
            lower[i] = box.AddCorner(new Vector3(x * size.X, -size.Y / 2, z * size.Z));
            upper[i] = box.AddCorner(new Vector3(x * size.X * top.X + lean.X, size.Y / 2, z * size.Z * top.Y + lean.Y));
        }

        box.AddFace(lower);
        box.AddFace(upper);
        for (var i = 0; i < 4; i++)
            box.AddFace([lower[i], lower[(i + 1) % 4], upper[(i + 1) % 4], upper[i]]);

        box.Round(round);
        return box;
    }

    /// <summary>A turned piece of wood, upright.</summary>
    public static Solid Cylinder(Vector3 size, Vector2 top, Vector2 lean, int sides, float round)
    {
        var turned = new Solid();
        var radius = new Vector2(size.X, size.Z) / 2;
        var slope = (1 - (top.X + top.Y) / 2) * (radius.X + radius.Y) / 2 / size.Y;
        var inset = Vector2.One * MathF.Min(round, MathF.Min(radius.X, radius.Y) * 0.5f);
        var rim = MathF.Min(round, size.Y * 0.3f);
        turned.AddRing(sides, Vector2.Max(radius - inset, Vector2.Zero), Vector2.Zero, -size.Y / 2, 0, -1);
        turned.AddRing(sides, radius, Vector2.Zero, -size.Y / 2 + rim, 1, slope);
        turned.AddRing(sides, radius * top, lean, size.Y / 2 - rim, 1, slope);
        turned.AddRing(sides, Vector2.Max(radius * top - inset, Vector2.Zero), lean, size.Y / 2, 0, 1);
        turned.AddPolygon([.. Enumerable.Range(0, sides)]);
        turned.JoinRings(sides);
        turned.AddPolygon([.. Enumerable.Range(3 * sides, sides)]);
        return turned;
    }

    public static Solid Ball(Vector3 size, int sides)
    {
        var ball = new Solid();
        var rings = Math.Max(3, sides * 3 / 5);
        for (var ring = 0; ring <= rings; ring++)
        {
            var (sin, cos) = MathF.SinCos(ring * MathF.PI / rings);
            ball.AddRing(
                sides,
                new Vector2(size.X, size.Z) * sin / 2,
                Vector2.Zero,
                -size.Y * cos / 2,
                sin,
                -cos * (size.X + size.Z) / 2 / size.Y);
        }

        ball.JoinRings(sides);
        return ball;
    }

    /// <summary>Lies flat and shows upwards.</summary>
    public static Solid Sheet(Vector3 size)
    {
        var sheet = new Solid();
        for (var i = 0; i < 4; i++)
        {
            var corner = new Vector3(i is 1 or 2 ? 0.5f : -0.5f, 0, i >= 2 ? 0.5f : -0.5f);
            sheet.Points.Add(new SurfacePoint(corner * size, Vector3.UnitY));
        }

        sheet.AddPolygon([0, 1, 2, 3]);
        return sheet;
    }

    /// <summary>A round sheet.</summary>
    public static Solid Disc(Vector3 size, int sides)
    {
        var disc = new Solid();
        disc.AddRing(sides, new Vector2(size.X, size.Z) / 2, Vector2.Zero, 0, 0, 1);
        disc.AddPolygon([.. Enumerable.Range(0, sides)]);
        return disc;
    }

    /// <param name="outward">The normal's share sideways, beside its share upwards.</param>
    private void AddRing(int sides, Vector2 radius, Vector2 middle, float height, float outward, float upward)
    {
        for (var i = 0; i < sides; i++)
        {
            // A flat side to the front.
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / sides);
            var position = new Vector3(middle.X + sin * radius.X, height, middle.Y + cos * radius.Y);
            Points.Add(new SurfacePoint(position, Vector3.Normalize(new Vector3(sin * outward, upward, cos * outward))));
        }
    }

    private void JoinRings(int sides)
    {
        for (var ring = 0; ring < Points.Count - sides; ring += sides)
        {
            for (var i = 0; i < sides; i++)
            {
                var next = (i + 1) % sides;
                AddPolygon([ring + i, ring + next, ring + sides + next, ring + sides + i]);
            }
        }
    }

    // Corners that fall together become one: so a box turns into a wedge.
    private int AddCorner(Vector3 corner)
    {
        var known = _corners.FindIndex(other => Vector3.Distance(other, corner) < Tiny);
        if (known >= 0)
            return known;

        _corners.Add(corner);
        return _corners.Count - 1;
    }

    private void AddFace(int[] corners)
    {
        var face = corners.Distinct().ToArray();
        if (face.Length < 3)
            return;

        // All faces turn the same way, seen from outside.
        var middle = Average(_corners);
        if (Vector3.Dot(NormalOf(face), Average(face.Select(i => _corners[i])) - middle) < 0)
            Array.Reverse(face);

        _faces.Add(face);
    }

    private void Round(float width)
    {
        // The shrunken corners of each face.
        var places = new Dictionary<(int Face, int Corner), int>();
        for (var f = 0; f < _faces.Count; f++)
        {
            var face = _faces[f];
            var normal = NormalOf(face);
            for (var i = 0; i < face.Length; i++)
            {
                var corner = _corners[face[i]];
                var before = _corners[face[(i + face.Length - 1) % face.Length]] - corner;
                var after = _corners[face[(i + 1) % face.Length]] - corner;
                var (a, b) = (Vector3.Normalize(before), Vector3.Normalize(after));

                // This far along both edges is the wanted width away from each. Small faces keep a part of themselves.
                var way = MathF.Min(width / Vector3.Cross(a, b).Length(), 0.3f * MathF.Min(before.Length(), after.Length()));
                places.Add((f, face[i]), Points.Count);
                Points.Add(new SurfacePoint(corner + (a + b) * way, normal));
            }
        }

        for (var f = 0; f < _faces.Count; f++)
            AddPolygon([.. _faces[f].Select(corner => places[(f, corner)])]);

        if (width == 0)
            return;

        // A strip along each edge, from the face that has it forwards to the one that has it backwards.
        for (var f = 0; f < _faces.Count; f++)
        {
            foreach (var (a, b) in Edges(_faces[f]))
            {
                var g = _faces.FindIndex(face => Edges(face).Contains((b, a)));
                if (f < g)
                    AddPolygon([places[(f, a)], places[(f, b)], places[(g, b)], places[(g, a)]]);
            }
        }

        for (var corner = 0; corner < _corners.Count; corner++)
            AddPolygon([.. FacesAround(corner).Select(f => places[(f, corner)])]);
    }

    /// <summary>The faces that meet in a corner, in order.</summary>
    private List<int> FacesAround(int corner)
    {
        var around = new List<int>();
        for (var f = _faces.FindIndex(face => face.Contains(corner)); f >= 0 && !around.Contains(f);)
        {
            around.Add(f);
            var before = Edges(_faces[f]).First(edge => edge.To == corner).From;
            f = _faces.FindIndex(face => Edges(face).Contains((corner, before)));
        }

        return around;
    }

    private static IEnumerable<(int From, int To)> Edges(int[] face) =>
        face.Select((corner, i) => (corner, face[(i + 1) % face.Length]));

    /// <summary>Triangles that turn clockwise seen from outside, and none without an area.</summary>
    private void AddPolygon(int[] points)
    {
        for (var i = 2; i < points.Length; i++)
        {
            var (a, b, c) = (points[0], points[i - 1], points[i]);
            var normal = Vector3.Cross(Points[b].Position - Points[a].Position, Points[c].Position - Points[a].Position);
            if (normal.Length() < Tiny * Tiny)
                continue;

            var outside = Points[a].Normal + Points[b].Normal + Points[c].Normal;
            Triangles.AddRange(Vector3.Dot(normal, outside) > 0 ? [a, b, c] : [a, c, b]);
        }
    }

    private Vector3 NormalOf(int[] face)
    {
        // Newell's sum also holds for faces with corners in a line.
        var sum = Vector3.Zero;
        foreach (var (from, to) in Edges(face))
            sum += Vector3.Cross(_corners[from], _corners[to]);

        return Vector3.Normalize(sum);
    }

    private static Vector3 Average(IEnumerable<Vector3> points) =>
        points.Aggregate(Vector3.Zero, (sum, point) => sum + point) / points.Count();
}
