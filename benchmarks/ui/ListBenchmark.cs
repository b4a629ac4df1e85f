/*
 * Times a frame of a scrolling list that shows many rows with only eight labels. Start builds the
 * view, gives the list its callback and amount, and scrolls for 1000 frames before anything is
 * measured. Frame moves the content by two rows and lets the world run.
 */
namespace Benchmarks;

/// <summary>
/// A frame of a list that is flung two rows a frame, with what its rows show. Goals: ten thousand rows cost no more
/// than ten, and 0 bytes.
/// </summary>
[MemoryDiagnoser]
public class ListBenchmark
{
    private const int RowHeight = 50, ViewHeight = 300;

    private readonly string[] _texts = [.. Enumerable.Range(100, 100).Select(number => $"{number}")];
    private BenchWorld _world = null!;
    private UiRect _content = null!;
    private int _place;

    [Params(10, 10_000)]
    public int Rows { get; set; }

    [GlobalSetup]
    public void Start()
    {
        _world = new BenchWorld();
        var view = BenchUi.Add<ScrollView>(BenchUi.AddCanvas(), 0, 0, 300, ViewHeight);
        _content = view.Content = BenchUi.Add<UiRect>(view.Node, 0, 0, 300, ViewHeight);
        var grid = _content.Node.Add<GridLayout>();
        (grid.CellSize, grid.Constraint, grid.Count) = (new(300, RowHeight), GridConstraint.Columns, 1);
        for (var i = 0; i < 8; i++)
            BenchUi.Add<Label>(_content.Node, 0, 0, 300, RowHeight).Style = new() { Size = 18 };

        var list = _content.Node.Add<UIInfinityGrid>();
        // Taken from the children, so the labels must have been added before.
        list.minAmount = _content.Node.ChildCount;
        list.updateChildrenCallback = (row, item) => item.Get<Label>()!.Text = _texts[row % _texts.Length];
        list.SetAmount(Rows);
        list.FastInit();
        for (var i = 0; i < 1000; i++)
            Frame();
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    [Benchmark]
    public void Frame()
    {
        // Rows must be more than 6, or the divisor is not positive. With 10 rows it is 200 and the
        // place alternates between 100 and 0; with 10,000 it is 499,700.
        _place = (_place + 2 * RowHeight) % (Rows * RowHeight - ViewHeight);
        _content.Place = new(0, _place);
        _world.Frame();
    }
}
