/*
 * Times DrawLoop.Frame alone on 800 nodes that share one mesh and one material to start with.
 * Start builds them in a BenchWorld and runs some frames.
 */
namespace Benchmarks;

/// <summary>The render list of 800 drawables. Goal: 1 ms and 0 bytes.</summary>
[MemoryDiagnoser]
public class RenderListBenchmark
{
    private BenchWorld _world = null!;

    [GlobalSetup]
    public void Start()
    {
        _world = new BenchWorld();
        new Node("Camera") { Position = new(0, 30, -40), Angles = new(35, 0, 0) }.Add<Camera>();
        var mesh = new Mesh();
        mesh.Set([default, new() { Position = Vector3.UnitY }, new() { Position = Vector3.UnitX }], [0, 1, 2]);
        var look = new Material(Shader.FromSource("Plain", "// property: _Color color 1 1 1 1\nlit( fogged("));
        for (var i = 0; i < 800; i++)
        {
            // 40 in a row and 20 rows: number 799 stands at x = 19, z = 9.
            var drawable = new Node("Unit") { Position = new(i % 40 - 20, 0, i / 40 - 10) }.Add<MeshDrawable>();
            (drawable.Mesh, drawable.Shared) = (mesh, look);
            // The value is dropped; the property is read only for what its getter does.
            _ = drawable.Own;
        }

        // Work of the first frames is done here and stays out of the measurement.
        _world.Frame(30);
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    [Benchmark]
    public void Frame() => DrawLoop.Frame(_world.Front);
}
