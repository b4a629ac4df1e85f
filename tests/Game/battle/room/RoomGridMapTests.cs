/*
 * Checks the grid that lays weights over a room: how places map to cells, how stamps are added and
 * how cells are picked from a band of rows. Cells are half a unit wide, rows run along z and
 * columns along x. SetValidRow limits where weights are added, and decideMinMax leaves a band in
 * the map that GetRandomGrid uses later, so the order of these calls matters.
 */
namespace Game.Tests;

public sealed class RoomGridMapTests : TestGame
{
    [Fact]
    public void Places_in_the_world_find_their_cells()
    {
        var map = new RoomGridMap(4, 6) { Center = new Vector3(10, 0, 20) };

        // Six columns are 3 wide and four rows 2 deep, so the corner lies 1.5 and 1 before the
        // centre.
        Assert.Equal(new Vector3(8.5f, 0, 19), map.MinPosition);
        // The quotient is cut towards zero: 18.8 gives -0.4 and still reads as row 0, and only
        // 18.4 with -1.2 gives -1.
        Assert.Equal([0, 1, 0, -1], new[] { 19.49f, 19.5f, 18.8f, 18.4f }.Select(map.GetRow));
        // The cell spans 9.5 to 10 and 19.5 to 20. Its Center is the far corner, while
        // GetGridPosition gives the middle and keeps the height.
        Assert.Equal(new Vector3(10, 0, 20), map.GetGrid(1, 2)!.Center);
        Assert.Equal(new Vector3(9.75f, 3, 19.75f), map.GetGridPosition(new Vector3(9.6f, 3, 19.6f)));
        Assert.Same(map.GetGrid(1, 2), map.GetGrid(new Vector3(9.6f, 3, 19.6f)));
        Assert.Null(map.GetGrid(0, 6));

        // The limits may come in either order and are held inside the map: 100 becomes row 3 and
        // 19.6 is row 1, which makes 3 rows of 6 cells.
        map.SetValidRow(100, 19.6f);
        Assert.Equal((1, 3, 18), (map.MinValidRow, map.MaxValidRow, map.ValidGridCount));
    }

    [Fact]
    public void A_map_has_1_to_255_rows_and_columns()
    {
        var small = new RoomGridMap(0, -3);
        var large = new RoomGridMap(256, 20);

        ExpectError("256 rows");
        Assert.Equal((1, 1, 255, 20), (small.RowCount, small.ColCount, large.RowCount, large.ColCount));
    }

    /// <summary>
    /// Diameters 9 and 12 give the same template.
    /// </summary>
    [Theory]
    [InlineData(0, 22, 1, 293)]
    [InlineData(9, 40, 349, 1201)]
    [InlineData(12, 40, 349, 1201)]
    public void A_template_is_a_round_blob(int diameter, int side, int full, int aboveZero)
    {
        var template = RoomGridMap.GetTemplate(diameter);
        var cells = template.GetRoomGridList();

        Assert.Equal((side, side), (template.RowCount, template.ColCount));
        Assert.Equal((full, aboveZero), (cells.Count(cell => cell.Value == 10), cells.Count(cell => cell.Value > 0)));
    }

    [Fact]
    public void A_stamp_peaks_on_the_units_cell_and_a_crowd_never_reads_as_empty()
    {
        var map = new RoomGridMap(61, 41);
        var unit = new Vector3(1.1f, 0, -3.4f); // row 23, column 22
        var stamp = RoomGridMap.GetTemplate(0);
        stamp.Center = map.GetGridPosition(unit);

        map.AddMap(stamp, 1);
        // The weight falls by one for each cell of distance: 10 on the unit's cell, 1 nine rows
        // away and 0 at ten.
        Assert.Equal([8, 9, 10, 9, 8], Enumerable.Range(20, 5).Select(col => (int)map.GetGrid(23, col)!.Value));
        Assert.Equal((1, 0), (map.GetGrid(32, 22)!.Value, map.GetGrid(33, 22)!.Value));

        // With the first stamp the peak would be 26 * 10 = 260. It stops at 255, where a byte that
        // wrapped round would show 4. The neighbour has 26 * 9 = 234.
        map.AddMap(stamp, 25);
        Assert.Equal((255, 234), (map.GetGrid(unit)!.Value, map.GetGrid(23, 23)!.Value));
    }

    [Fact]
    public void A_small_map_takes_from_a_large_one_in_its_valid_rows_only()
    {
        var large = new RoomGridMap(10, 10); // from -2.5
        foreach (var cell in large.GetRoomGridList())
            cell.Value = (byte)(cell.Row * 10 + cell.Col);

        var small = new RoomGridMap(2, 2); // from -0.5: its points are 0 and 0.5, the large one's lines 5 and 6
        small.SetValidRow(0.1f, 0.1f);
        small.AddMap(large, 2);

        // Only row 1 is valid, so row 0 stays 0. Row 1 takes the cells 65 and 66 of the large map,
        // each times 2.
        Assert.Equal([0, 0, 130, 132], small.GetRoomGridList().Select(cell => (int)cell.Value));
    }

    [Theory]
    [InlineData(12, 3, 5, 14)]
    [InlineData(3, 12, 3, 12)]
    [InlineData(28, 25, 20, 23)]
    public void A_band_keeps_its_width(int row1, int row2, int first, int last)
    {
        var map = new RoomGridMap(30, 2) { MinPosition = Vector3.Zero };
        map.SetValidRow(2.5f, 10); // rows 5 to 20

        // The second row is the one held inside 5 to 20, and the first moves along by as much. 12
        // and 3 become 14 and 5, 28 and 25 become 23 and 20, but 3 and 12 stay, since 12 is valid.
        map.decideMinMax(row1, row2);

        Assert.Equal((first, last), (map.minRow, map.maxRow));
    }

    [Theory]
    [InlineData(true, 5, 7, 9)]
    [InlineData(false, 5, 2, 1)]
    public void Each_of_the_best_cells_in_the_band_gets_its_turn(bool highest, byte others, byte best, byte outside)
    {
        var map = new RoomGridMap(6, 4);
        map.GetRoomGridList().ForEach(cell => cell.Value = others);
        RoomGrid[] winners = [map.GetGrid(1, 0)!, map.GetGrid(2, 2)!, map.GetGrid(3, 3)!];
        Array.ForEach(winners, cell => cell.Value = best);
        // Better than the winners but in row 4, so it must not be picked from rows 1 to 3.
        map.GetGrid(4, 0)!.Value = outside;

        // With 200 draws each of the three winners should turn up, and a cell that is not a winner
        // would break the comparison. The band may be given in either order.
        var picked = Enumerable.Range(0, 200)
            .Select(_ => highest ? map.GetHighestGridBetweenRows(1, 3, true) : map.GetLowestGridBetweenRows(3, 1, false));

        Assert.Equal(winners, picked.Distinct().OrderBy(cell => cell!.Row));
    }

    [Fact]
    public void A_random_cell_is_at_least_as_good_as_the_given_one_and_lies_in_the_last_band()
    {
        var map = new RoomGridMap(4, 1);
        byte[] weights = [2, 5, 7, 9];
        foreach (var cell in map.GetRoomGridList())
            cell.Value = weights[cell.Row];

        map.decideMinMax(0, 2);

        // The rows 3, 3 passed below do not count; the band 0 to 2 from the call above does. Row 1
        // weighs 5, so row 2 with 7 qualifies, but not row 3 with 9.
        Assert.Equal([1, 2], Rows(given: 1, isBig: true));
        Assert.Equal([0, 1], Rows(given: 1, isBig: false));
        // No cell of the band reaches 9, so the given cell itself comes back, though it lies
        // outside the band.
        Assert.Equal([3], Rows(given: 3, isBig: true));
        Assert.Null(map.GetRandomGrid(0, 2, null, isBig: true));

        IEnumerable<int> Rows(int given, bool isBig) =>
            Enumerable.Range(0, 100).Select(_ => map.GetRandomGrid(3, 3, map.GetGrid(given, 0), isBig)!.Row).Distinct().Order();
    }

    /// <summary>
    /// Red grows to full at weight 5, then green does the same up to 10: 2 gives red 0.4, and 8
    /// gives full red with green 0.6. A row that is not valid is white.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 1, 1, 1)] // outside the valid rows
    [InlineData(1, 0, 0, 0, 0)]
    [InlineData(1, 2, 0.4f, 0, 0)]
    [InlineData(1, 8, 1, 0.6f, 0)]
    [InlineData(1, 200, 1, 1, 0)]
    public void The_debugger_shows_weights_from_black_through_red_to_yellow(int row, byte weight, float r, float g, float b)
    {
        var map = new RoomGridMap(2, 1);
        map.SetValidRow(0.1f, 0.1f);
        map.GetGrid(row, 0)!.Value = weight;
        var node = new Node("Map");

        var color = node.Add<RoomGridMapDebugger>().ColorOf(map, row, 0);
        // Destroyed before the assertion, so that a failure leaves no node behind.
        node.DestroyNow();

        Assert.True(Vector3.Distance(new(r, g, b), new(color.R, color.G, color.B)) < 0.001f, color.ToString());
    }
}
