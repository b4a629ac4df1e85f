/*
 * Measures one MotionLoop.Tweens call over 500 tweens that Start creates and sets playing in a
 * world of its own.
 */
namespace Benchmarks;

/// <summary>A frame of 500 tweens. Goal: 0.05 ms and 0 bytes.</summary>
[MemoryDiagnoser]
public class TweenBenchmark
{
    private BenchWorld _world = null!;

    [GlobalSetup]
    public void Start()
    {
        _world = new BenchWorld();
        for (var i = 0; i < 500; i++)
        {
            // Declared inside the loop, so that each tween's lambda moves a card of its own.
            var card = new Node("Card");
            var tween = Tween.Create(card, 0.2f + i * 0.01f, way => card.LocalPosition = new(way, 0, 0));
            (tween.Ease, tween.Loops, tween.LoopKind) = (Ease.OutBack, -1, LoopKind.Yoyo);
            tween.Play();
        }

        _world.Frame(30);
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    [Benchmark]
    public void Frame() => MotionLoop.Tweens();
}
