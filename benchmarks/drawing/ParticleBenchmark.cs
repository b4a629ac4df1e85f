/*
 * Compares a frame of 300 emitters with a bare loop that moves as many points and writes six
 * vertices for each. Start builds the scene in a BenchWorld; Frame then calls only the emitters'
 * advance and the draw loop, so the rest of a world frame stays out of the figure.
 */
namespace Benchmarks;

/// <summary>A frame of 10,000 particles in 300 emitters. Goal: 0.2 ms and 0 bytes.</summary>
[MemoryDiagnoser]
public class ParticleBenchmark
{
    private const int Count = 10_000;

    private readonly Vector3[] _places = new Vector3[Count], _speeds = new Vector3[Count];
    private readonly Vertex[] _corners = new Vertex[Count * 6];
    private BenchWorld _world = null!;

    [GlobalSetup]
    public void Start()
    {
        _world = new BenchWorld();
        new Node("Camera") { Position = new(0, 30, -40), Angles = new(35, 0, 0) }.Add<Camera>();
        var look = new Material(Shader.FromSource("Smoke", "// property: _Color color 1 1 1 1\n// blend: alpha"));
        for (var i = 0; i < 300; i++)
        {
            // A grid of 20 by 15: the last, 299, stands at x = 9, z = 7.
            var emitter = new Node("Smoke") { Position = new(i % 20 - 10, 0, i / 20 - 7) }.Add<Emitter>();
            (emitter.Shared, emitter.Loop, emitter.InWorld, emitter.Shape) = (look, true, i % 2 == 0, EmitterShape.Sphere);
            (emitter.Rate, emitter.Life, emitter.Speed) = (31, 1.1f, 1);
        }

        // Lets the emitters fill up first. With 31 born a second that live 1.1, about 34 are alive
        // in each, or some 10,200 in all.
        _world.Frame(100);
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    /// <summary>Moves points and writes two triangles for each.</summary>
    [Benchmark(Baseline = true)]
    public void BareLoop()
    {
        for (var i = 0; i < Count; i++)
        {
            var place = _places[i] += _speeds[i] * Clock.StepLength;
            var corners = _corners.AsSpan(i * 6, 6);
            // The corner's bits give its offset: corner 5 lies at (1, 2).
            for (var corner = 0; corner < 6; corner++)
                corners[corner] = new() { Position = place + new Vector3(corner & 1, corner >> 1, 0), Color = uint.MaxValue };
        }
    }

    [Benchmark]
    public void Frame()
    {
        Emitter.AdvanceAll(Clock.StepLength);
        DrawLoop.Frame(_world.Front);
    }
}
