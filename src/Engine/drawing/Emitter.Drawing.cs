/*
 * Bounds the live particles for culling and turns them into triangles. Once a frame Measure bakes
 * the curves into _lives and sets Bounds; Write reads the same tables for a camera that sees the
 * emitter, so Measure must have run first. Quads depend on the view and are laid out anew for each
 * one, while meshes ignore it. Either way the node's matrix places the particles, unless InWorld
 * says that they are in world space already.
 */
namespace Engine;

public sealed partial class Emitter
{
    public Color Color = Color.White;
    public Curve? SizeOverLife, AlphaOverLife;
    public ParticleLook Look;
    /// <summary>Seconds of flight that a stretched particle is long, beside its size.</summary>
    public float Stretch;
    public Mesh? Mesh;
    /// <summary>The pictures of the texture, from the top left, shown one after another over a life.</summary>
    public int SheetColumns = 1, SheetRows = 1;
    /// <summary>Shows this one all its life, so that many effects can share a texture; -1 = all in turn.</summary>
    public int SheetPicture = -1;

    private readonly LifeTable _lives = new();

    private protected override bool Measure()
    {
        // False keeps the emitter out of the frame, and Write relies on that: it uses Mesh without
        // a test.
        if (Count == 0 || (Look == ParticleLook.Mesh && !Mesh.Exists()))
            return false;

        _lives.Bake(SizeOverLife, AlphaOverLife);
        // The box holds only the middles. A square's corner lies about 0.71 of its size away, so a
        // margin of one whole size covers it at any turn.
        var margin = _largest * _lives.HighestSize;
        if (Look == ParticleLook.Mesh)
            margin *= Mesh!.Bounds.Center.Length() + Mesh.Bounds.Extents.Length();
        else if (Look == ParticleLook.Stretched)
            margin += HighestSpeed() * Stretch;
        var bounds = _box.Bounds with { Extents = _box.Bounds.Extents + new Vector3(margin) };
        Bounds = InWorld ? bounds : Frustum.Moved(in bounds, in Node.Matrix);
        return true;
    }

    private float HighestSpeed()
    {
        var highest = 0f;
        // Squares compare like the speeds themselves, so one root at the end is enough.
        foreach (ref readonly var particle in _particles.AsSpan(0, Count))
            highest = MathF.Max(highest, particle.Velocity.LengthSquared());
        return MathF.Sqrt(highest);
    }

    internal override void Write(RenderListBuilder list, in Viewpoint view, ref DrawItem item)
    {
        item.First = list.TriangleCount;
        if (Look == ParticleLook.Mesh)
            WriteMeshes(list);
        else
            WriteQuads(list.AddTriangles(Count * 6), in view);
        // Counted in vertices: six for each quad, or one for each index of each mesh copy.
        item.Count = list.TriangleCount - item.First;
    }

    private void WriteQuads(Span<Vertex> into, in Viewpoint view)
    {
        var (right, up) = Look switch
        {
            ParticleLook.Upright => (Vector3.Normalize(new(view.Right.X, 0, view.Right.Z)), Vector3.UnitY),
            ParticleLook.Flat => (Vector3.UnitX, Vector3.UnitZ),
            _ => (view.Right, view.Up),
        };
        var matrix = InWorld ? Matrix4x4.Identity : Node.Matrix;
        // Particles in the world took the node's scale into their size at birth; using it here too
        // would count it twice.
        var halfScale = InWorld ? 0.5f : Node.WorldScale.X / 2;
        var sheet = new Vector2(1f / Math.Max(SheetColumns, 1), 1f / Math.Max(SheetRows, 1));
        var (isStretched, isSheet) = (Look == ParticleLook.Stretched, sheet != Vector2.One);
        // Alpha is packed as 0, so that each particle can set its own in the top byte.
        var (color, alpha) = (Vertex.Pack(Color with { A = 0 }), Math.Clamp(Color.A, 0, 1) * 255);
        var quads = new FacingQuads(-view.Forward, sheet);
        foreach (ref readonly var particle in _particles.AsSpan(0, Count))
        {
            // Stays below 1, since a particle that reaches its Life is removed when it moves; Life
            // is at least 0.001, so the division holds.
            var life = particle.Age / particle.Life;
            var (share, opacity) = _lives.At(life);
            var half = particle.Size * share * halfScale;
            var place = Vector3.Transform(particle.Place, matrix);
            var (x, y) = isStretched
                ? Along(Vector3.TransformNormal(particle.Velocity, matrix), view.WayTo(place), half)
                : Turned(right * half, up * half, particle.Turn);
            // With alpha at 127.5 and opacity 0.5 this gives 64.25, so 64. Without the limit of
            // 255, a curve above 1 would spill out of the byte and wrap round.
            var tint = color | float.ConvertToIntegerNative<uint>(MathF.Min(alpha * opacity + 0.5f, 255)) << 24;
            quads.Write(into, place, x, y, isSheet ? PictureAt(life, sheet) : default, tint);
            into = into[6..];
        }
    }

    /// <summary>
    /// Turns both axes by a ready cosine and sine: (0, 1) makes x into y and y into -x.
    /// </summary>
    private static (Vector3 X, Vector3 Y) Turned(Vector3 x, Vector3 y, Vector2 turn) =>
        (x * turn.X + y * turn.Y, y * turn.X - x * turn.Y);

    // Its height lies along the flight and is longer by it; its width turns to the eye.
    private (Vector3 X, Vector3 Y) Along(Vector3 velocity, Vector3 sight, float half)
    {
        var speed = velocity.Length();
        // At rest there is no direction to lie along, so the quad shrinks to nothing.
        if (speed < 1e-6f)
            return default;

        var way = velocity / speed;
        var side = Vector3.Cross(way, sight);
        var length = side.Length();
        // Seen end-on, the cross product vanishes and the width becomes 0. With half 0.5, speed 10
        // and Stretch 0.1 the half height is 1: size 1 plus 1 metre of flight.
        return (length < 1e-6f ? default : side * (half / length), way * (half + speed * Stretch / 2));
    }

    private Vector2 PictureAt(float life, Vector2 sheet)
    {
        var count = Math.Max(SheetColumns, 1) * Math.Max(SheetRows, 1);
        // On a sheet of 4 by 2, life 0.7 gives picture 5: column 1, row 1, corner (0.25, 0). Rows
        // count from the top but v from the bottom, hence the 1 - below.
        var at = Math.Clamp(SheetPicture >= 0 ? SheetPicture : (int)(life * count), 0, count - 1);
        var row = at / Math.Max(SheetColumns, 1);
        return new(at % Math.Max(SheetColumns, 1) * sheet.X, 1 - (row + 1) * sheet.Y);
    }

    private void WriteMeshes(RenderListBuilder list)
    {
        var vertices = Mesh!.Vertices;
        var indices = Mesh.Indices;
        var place = InWorld ? Matrix4x4.Identity : Node.Matrix;
        foreach (ref readonly var particle in _particles.AsSpan(0, Count))
        {
            var life = particle.Age / particle.Life;
            var (share, opacity) = _lives.At(life);
            var into = list.AddTriangles(indices.Length);

            // Splinters tumble, each about an axis of its own.
            var axis = Vector3.Normalize(new(particle.Turn, 0.5f));
            // Starts at the particle's own angle; a Spread.W of 0.5 adds half a turn over its
            // life.
            var angle = Spread.W * MathF.Tau * life + MathF.Atan2(particle.Turn.Y, particle.Turn.X);
            // Scale and turn come before the move, or the splinter would swing around the origin
            // instead of its own middle.
            var matrix = Matrix4x4.CreateScale(particle.Size * share)
                * Matrix4x4.CreateFromAxisAngle(axis, angle)
                * Matrix4x4.CreateTranslation(particle.Place) * place;
            var color = Vertex.Pack(Color with { A = Color.A * opacity });
            for (var i = 0; i < indices.Length; i++)
            {
                // Indices are resolved here, since the list takes plain triangles: a shared vertex
                // is written once for each use.
                ref readonly var vertex = ref vertices[indices[i]];
                into[i] = vertex with
                {
                    Position = Vector3.Transform(vertex.Position, matrix),
                    Normal = Vector3.Normalize(Vector3.TransformNormal(vertex.Normal, matrix)),
                    Color = color,
                };
            }
        }
    }
}
