/*
 * Times the layout pass alone, after all, one or none of the texts have changed. Start builds a
 * column of 50 rows with 5 labels each, which with the column makes 301 nodes.
 */
namespace Benchmarks;

/// <summary>
/// The layout of a panel of 301 nodes with 250 texts. Goals: 0.2 ms when all texts change, 0.03 ms for one, next to
/// nothing for none; 0 bytes.
/// </summary>
[MemoryDiagnoser]
public class LayoutBenchmark
{
    private readonly List<Label> _cells = [];
    private readonly string[] _texts = ["Some other text", "And another one"];
    private BenchWorld _world = null!;
    private int _frames;

    [GlobalSetup]
    public void Start()
    {
        _world = new BenchWorld();
        var list = BenchUi.Add<ColumnLayout>(BenchUi.AddCanvas(), 0, 0, 600, 2000);
        for (var i = 0; i < 50; i++)
        {
            var row = BenchUi.Add<RowLayout>(list.Node, 0, 0, 600, 30);
            row.Spacing = new(4, 0);
            for (var cell = 0; cell < 5; cell++)
            {
                _cells.Add(BenchUi.Add<Label>(row.Node, 0, 0, 100, 30));
                _cells[^1].Style = new() { Size = 18, Wrap = true };
            }
        }

        // Two calls bring both texts through the layout once, so no measured call is the first to
        // meet one.
        AllTexts();
        AllTexts();
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    [Benchmark]
    public void AllTexts()
    {
        _frames++;
        foreach (var cell in _cells)
            cell.Text = _texts[_frames % 2];

        Layouts.Run();
    }

    [Benchmark]
    public void OneText()
    {
        // Cell 77 is the third in the sixteenth row. The counter shared with AllTexts grows by
        // one, so the text differs from the last one set.
        _cells[77].Text = _texts[++_frames % 2];
        Layouts.Run();
    }

    [Benchmark]
    public void NoText() => Layouts.Run();
}
