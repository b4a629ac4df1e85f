using System.Numerics;

/// <summary>The render list of a frame. Goals: 1 ms for 800 drawables, 0.2 ms for 10,000 particles in 300 emitters; nothing allocated.</summary>
[MemoryDiagnoser]
public class RenderListBenchmark
{
    private readonly HeadlessFront _front = new();
    private World _world = null!;

    [Params("drawables", "particles")]
    public string What { get; set; } = "";

    [GlobalSetup]
    public void FillAndWarmUp()
    {
        _world = new World(new WorldOptions(_front, [], Path.GetTempPath(), Path.GetTempPath(), Seed: 1));
        new Node("Camera") { Position = new(0, 30, -40), Angles = new(35, 0, 0) }.Add<Camera>();
        if (What == "drawables")
            AddDrawables();
        else
            AddEmitters();
        for (var i = 0; i < 100; i++)
            _world.Frame(Clock.StepLength);
    }

    [Benchmark]
    public void Frame()
    {
        Emitter.AdvanceAll(Clock.StepLength);
        DrawLoop.Frame(_front);
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    private static void AddDrawables()
    {
        var mesh = new Mesh();
        mesh.Set([default, new() { Position = Vector3.UnitY }, new() { Position = Vector3.UnitX }], [0, 1, 2]);
        var look = new Material(Shader.FromSource("Plain", "// property: _Color color 1 1 1 1\nlit( fogged("));
        for (var i = 0; i < 800; i++)
        {
            var drawable = new Node("Unit") { Position = new(i % 40 - 20, 0, i / 40 - 10) }.Add<MeshDrawable>();
            (drawable.Mesh, drawable.Shared) = (mesh, look);
            _ = drawable.Own;
        }
    }

    private static void AddEmitters()
    {
        var look = new Material(Shader.FromSource("Smoke", "// property: _Color color 1 1 1 1\n// blend: alpha"));
        for (var i = 0; i < 300; i++)
        {
            var emitter = new Node("Smoke") { Position = new(i % 20 - 10, 0, i / 20 - 7) }.Add<Emitter>();
            (emitter.Shared, emitter.Loop, emitter.InWorld, emitter.Shape) = (look, true, i % 2 == 0, EmitterShape.Sphere);
            (emitter.Rate, emitter.Life, emitter.Speed) = (31, 1.1f, 1);
        }
    }
}
