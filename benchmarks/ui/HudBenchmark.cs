/*
 * Times one frame of a crowded overlay against a loop that only writes as many corners. Start lays
 * out 200 bars in rows of 20, each with a filling and one or two numbers, and runs frames until
 * the texts have been seen. Frame then changes the value, place and text of everything and runs
 * the layout. The counter _frames drives all changes, so each call differs from the one before.
 */
namespace Benchmarks;

/// <summary>
/// A frame of the signs above units: 200 bars that move and change, and 300 new numbers. Goal: 1 ms and 0 bytes.
/// </summary>
[MemoryDiagnoser]
public class HudBenchmark
{
    private readonly List<Slider> _bars = [];
    private readonly List<Label> _numbers = [];
    private readonly string[] _texts = [.. Enumerable.Range(100, 100).Select(number => $"{number}")];
    /// <summary>
    /// 200 bars with 2 rectangles and 300 numbers with 3 digits make 1,300 rectangles of 6 corners:
    /// 7,800.
    /// </summary>
    private readonly Vertex[] _corners = new Vertex[(200 * 2 + 300 * 3) * 6];
    private BenchWorld _world = null!;
    private int _frames;

    [GlobalSetup]
    public void Start()
    {
        _world = new BenchWorld();
        var canvas = BenchUi.AddCanvas();
        for (var i = 0; i < 200; i++)
        {
            var bar = BenchUi.Add<Slider>(canvas, i % 20 * 60, i / 20 * 60, 50, 20);
            bar.Node.Add<Picture>();
            bar.Bar = BenchUi.Add<UiRect>(bar.Node, 0, 0, 0, 0);
            bar.Bar.Node.Add<Picture>();
            _bars.Add(bar);
            // Even bars get one number and odd bars two, which gives 100 + 200 = 300.
            for (var number = 0; number < 1 + i % 2; number++)
                AddNumber(bar.Node, number);
        }

        // Each text is shaped once.
        for (var i = 0; i < _texts.Length; i++)
            Frame();
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    /// <summary>Writes two triangles for each bar, its filling and each digit.</summary>
    [Benchmark(Baseline = true)]
    public void BareLoop()
    {
        _frames++;
        for (var i = 0; i < _corners.Length; i++)
            _corners[i] = new() { Position = new(i % 60 + _frames % 2, i / 60, 0), Uv = new(i, 0), Color = uint.MaxValue };
    }

    [Benchmark]
    public void Frame()
    {
        _frames++;
        for (var i = 0; i < _bars.Count; i++)
        {
            // The remainder is taken in whole numbers first, so the value runs from 0 to 0.98 in
            // steps of 0.02.
            _bars[i].Value = (i + _frames) % 50 / 50f;
            // One to the right in odd frames and one back in even ones, so the bars never drift
            // away.
            _bars[i].Node.LocalPosition += new Vector3(_frames % 2 * 2 - 1, 0, 0);
        }

        for (var i = 0; i < _numbers.Count; i++)
            _numbers[i].Text = _texts[(i + _frames) % _texts.Length];

        UiLoop.Layout();
    }

    private void AddNumber(Node bar, int place)
    {
        var number = BenchUi.Add<Label>(bar, place * 25, 0, 30, 20);
        number.Style = new() { Size = 18 };
        _numbers.Add(number);
    }
}
