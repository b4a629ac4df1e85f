/*
 * Times five small helpers, each alone and on fields made beforehand, so that any bytes reported
 * come from the helper itself.
 */
namespace Benchmarks;

/// <summary>What battle code calls thousands of times in a step. Goal: 0 bytes.</summary>
[MemoryDiagnoser]
public class HelperBenchmark
{
    private readonly OBB _box = new(Vector2.Zero, 1, 1, 30);
    private readonly OBB _other = new(new(1.5f, 0), 1, 1, 70);
    /// <summary>
    /// Built from characters, so it is another object than the literal and a comparison by
    /// reference cannot succeed by chance.
    /// </summary>
    private readonly string _name = new("effect/arrow".ToCharArray());
    private readonly FrameLimiter _gate = new(2);
    private Vector3 _from = new(1, 2, 3), _to = new(4, 5, 6);

    [GlobalSetup]
    public void Start() => UniqueString.Intern(_name, removable: true);

    [Benchmark]
    public string? Intern() => UniqueString.Intern(_name, removable: true);

    [Benchmark]
    public bool Overlap() => _box.isCollision(_other);

    [Benchmark]
    public float Distance() => Mathfx.SqrDistance(_from, _to);

    [Benchmark]
    public bool Gate() => _gate.FramePass();

    /// <summary>
    /// Gives back what it takes, so repeated calls do not drain the pool.
    /// </summary>
    [Benchmark]
    public void PooledNode() => ClassPool<QuadTreeNode<Agent>>.Delete(ClassPool<QuadTreeNode<Agent>>.Create());
}
