/*
 * Draws the same number of triangles in two ways: as two large still meshes, and as 200 skinned
 * models that share one small mesh and have ten bones each. Fill builds both under the nodes
 * _still and _crowd; each benchmark turns one on and the other off, then calls Frame. Towers makes
 * the geometry for both, so only the way of drawing differs.
 */
using Engine.Desktop;

namespace Benchmarks;

/// <summary>
/// 200 models of ten moving parts, 96,000 triangles, drawn in a real window. Goal: at most 1.2 times as long as the same
/// triangles that lie still in two buffers.
/// </summary>
public class CrowdBenchmark
{
    /// <summary>
    /// A tower has 10 boxes of 6 sides with 9 vertices, so 540. A hundred towers make 54,000, which
    /// 16-bit indices can reach; all 200 would make 108,000, which they cannot.
    /// </summary>
    private const int Models = 200, Parts = 10, ModelsInBuffer = 100;

    private static readonly Vector3[] Sides =
        [Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ];

    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly List<Node> _bones = [];
    private readonly byte[] _pixel = new byte[4];
    private VirtualScreen _screen = null!;
    private DesktopFront _front = null!;
    private World _world = null!;
    private Node _still = null!, _crowd = null!;
    private int _frames;

    [GlobalSetup]
    public void Fill()
    {
        _screen = new VirtualScreen();
        var package = new BundleWriter();
        package.Add("project.json", "{}"u8.ToArray());
        package.Write(Path.Combine(_folder, "start.bundle"));
        _front = new DesktopFront("Crowd", 1280, 720, _folder);
        _world = new World(new WorldOptions(_front, [], _folder, _folder));

        new Node("Sun") { Angles = new(50, 40, 0) }.Add<Light>();
        var camera = new Node("Camera") { Position = new(0, 14, -20), Angles = new(38, 0, 0) }.Add<Camera>();
        camera.IsMain = true;

        var source = System.Text.Encoding.UTF8.GetString(BenchWorld.ContentFile("shaders/toon_basic.glsl"));
        var look = new Material(Shader.FromSource("toon", source));
        _still = new Node("Still");
        for (var first = 0; first < Models; first += ModelsInBuffer)
        {
            var drawable = new Node("Buffer", _still).Add<MeshDrawable>();
            (drawable.Mesh, drawable.Shared) = (Towers(first, ModelsInBuffer), look);
        }

        _crowd = new Node("Crowd");
        // One tower serves all models; only their nodes and bones differ.
        var tower = Towers(0, 1, isMoving: true);
        tower.BindPoses = new Matrix4x4[Parts];
        // Identity fits because the vertices are already given relative to the model.
        Array.Fill(tower.BindPoses, Matrix4x4.Identity);
        for (var i = 0; i < Models; i++)
        {
            var model = new Node("Model", _crowd) { Position = PlaceOf(i) };
            var bones = new Node[Parts];
            // Each bone is kept twice: in its model's array for drawing and in the flat list that
            // MovingModels goes through.
            for (var part = 0; part < Parts; part++)
                _bones.Add(bones[part] = new Node("Bone", model));

            var drawable = model.Add<SkinDrawable>();
            (drawable.Mesh, drawable.Bones, drawable.Shared) = (tower, bones, look);
        }
    }

    [GlobalCleanup]
    public void Close()
    {
        // Reverse order of creation: the window must close while its display server still runs.
        _world.Dispose();
        _front.Dispose();
        _screen.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Benchmark(Baseline = true)]
    public void StillBuffers()
    {
        (_still.Active, _crowd.Active) = (true, false);
        Frame();
    }

    [Benchmark]
    public void MovingModels()
    {
        (_still.Active, _crowd.Active) = (false, true);
        // The counter moves on with each call, so the bones get a new place within 0.02 of their
        // origin and the matrices change from frame to frame.
        var swing = new Vector3(MathF.Sin(_frames++ * 0.2f) * 0.02f, 0, 0);
        foreach (var bone in _bones)
            bone.LocalPosition = swing;

        Frame();
    }

    private void Frame()
    {
        _world.Frame(Clock.StepLength);
        _front.Gpu.ReadPixels(0, new(0, 0, 1, 1), _pixel); // waits until all is drawn
        _front.Show();
    }

    /// <summary>
    /// Ten rows of 20, by whole division: model 25 is in row 1 at x = -5, z = -4.8.
    /// </summary>
    private static Vector3 PlaceOf(int model) => new(model % 20 - 10, 0, model / 20 * 1.2f - 6);

    /// <summary>Stacks of ten boxes, 48 triangles each. Moving ones stand at the origin, and each box has its bone.</summary>
    private static Mesh Towers(int first, int count, bool isMoving = false)
    {
        var vertices = new List<Vertex>();
        var indices = new List<ushort>();
        for (var model = first; model < first + count; model++)
        {
            for (var part = 0; part < Parts; part++)
            {
                // Centres are 0.2 apart, which is the height of a box, so the stack has no gaps:
                // part 0 is at 0.1, part 9 at 1.9.
                var center = (isMoving ? default : PlaceOf(model)) + new Vector3(0, part * 0.2f + 0.1f, 0);
                foreach (var side in Sides)
                    AddSide(vertices, indices, center, side, isMoving ? (uint)part : 0);
            }
        }

        var mesh = new Mesh();
        mesh.Set(vertices.ToArray(), indices.ToArray());
        return mesh;
    }

    /// <summary>
    /// Adds one side as a grid of 3 by 3 vertices and four squares of two triangles, so 8 triangles
    /// a side and 48 a box.
    /// </summary>
    private static void AddSide(List<Vertex> vertices, List<ushort> indices, Vector3 center, Vector3 side, uint bone)
    {
        // Up must not be parallel to the side, or the cross product would be zero; top and bottom
        // therefore take Z.
        var up = side.Y == 0 ? Vector3.UnitY : Vector3.UnitZ;
        var right = Vector3.Cross(up, -side);
        var first = vertices.Count;
        for (var i = 0; i < 9; i++)
        {
            // The grid runs from -1 to 1 both ways: i = 5 gives right 1, up 0. The factor makes
            // the box 0.2 wide.
            var place = center + (side + right * (i % 3 - 1) + up * (i / 3 - 1)) * 0.1f;
            vertices.Add(new() { Position = place, Normal = side, Color = uint.MaxValue, Bones = bone, Weights = 255 });
        }

        for (var i = 0; i < 4; i++)
        {
            // The lower corner of each square: 0, 1, 3 and 4 from the first vertex. The third
            // column and row start no square, so corner + 4 is at most 8, the last vertex.
            var corner = first + i / 2 * 3 + i % 2;
            foreach (var index in (ReadOnlySpan<int>)[corner, corner + 3, corner + 4, corner, corner + 4, corner + 1])
                indices.Add((ushort)index);
        }
    }
}
