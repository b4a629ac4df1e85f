/*
 * Tests how a stage moves a drop point to ground that is free, and how it answers whether a point
 * lies in the area or on a blocked cell. Stage turns a drawing of 25 characters into a 5 by 5 grid
 * and puts it into a fresh room, whose config and local player the tests then use. The call
 * groups, set in the constructor, decide how many units must find room together. Most tests hand
 * in a point by reference and compare what comes back.
 */
namespace Whole.Tests;

/// <summary>On a drop area from (0, 0) in cells of one metre, drawn with row 0 first; "#" is blocked.</summary>
public sealed class StageFittingTests : RoomTest
{
    private const int One = 9001, Pair = 9002; // call groups

    public StageFittingTests()
    {
        Own.Row("callgroup", One, like: -1, ("NPCID1", 101));
        // The second unit of Pair stands 2 m along x from the first, so both cells must be free at
        // once.
        Own.Row("callgroup", Pair, like: -1, ("NPCID1", 101), ("NPCID3", 101), ("PositionX3", 2));
    }

    [Theory]
    [InlineData("..... ..... ..... ..... .....", 2.5f, 2.5f)] // fits where it is
    [InlineData("##### ##### ####. ###.# #####", 3.5f, 3.5f)] // the diagonal is nearer than two cells straight
    [InlineData("##### ##.## ####. ##### #####", 4.5f, 2.5f)] // the next cell is never tried
    [InlineData("##### #.#.# ##### #.#.# #####", 1.5f, 1.5f)] // the first among equals
    public void A_unit_moves_to_the_nearest_place_that_is_tried(string ground, float x, float z)
    {
        var (stage, player) = Stage(ground);
        // The height of 7 is there to show that only x and z are changed.
        var point = new Vector3(2.5f, 7, 2.5f);

        Assert.True(stage.ReCalculatePos(ref point, player, 0.5f, 0.5f, One));

        Assert.Equal(new Vector3(x, 7, z), point);
    }

    [Fact]
    public void A_find_in_a_far_corner_is_beaten_by_a_nearer_one_of_the_next_ring()
    {
        // The cell (3.5, 3.5) lies three rings out and (4.5, 0.5) four, so a search that stopped
        // at its first find would give the farther one.
        var (stage, player) = Stage("####. ##### ##### ###.# #####");
        var point = new Vector3(0.5f, 0, 0.5f);

        stage.ReCalculatePos(ref point, player, 0.5f, 0.5f, One);

        Assert.Equal(new Vector3(4.5f, 0, 0.5f), point); // 16 against 18
    }

    [Theory]
    [InlineData(1, 1.5f)] // the second unit stands at +2
    [InlineData(0, 3.5f)] // at home the group is turned round
    public void A_group_moves_as_one(int localPlayer, float x)
    {
        // The point's own cell is free, but the partner's at x 4.5 is not. In row 1, player 1 gets
        // 1.5 with the partner at 3.5, and player 0 the reverse.
        var (stage, player) = Stage("##### #.#.# ##.## ##### #####", localPlayer);
        var point = new Vector3(2.5f, 0, 2.5f);

        Assert.Equal((true, false), (stage.NeedReCalculatePos(player, point, Pair), stage.NeedReCalculatePos(player, point, One)));
        stage.ReCalculatePos(ref point, player, 0.5f, 0.5f, Pair);

        Assert.Equal(new Vector3(x, 0, 1.5f), point);
    }

    [Theory]
    [InlineData(Pair, 2.5f, false)] // the first unit alone would fit
    [InlineData(Pair, 1e30f, false)]
    [InlineData(0, 2.5f, true)]
    public void Without_a_place_or_without_a_group_the_point_stays(int group, float x, bool isFound)
    {
        // Only (1.5, 1.5) is free, which leaves the partner at 3.5 without ground. With group 0
        // the answer is true although the point's own cell is blocked.
        var (stage, player) = Stage("##### #.### ##### ##### #####");
        var point = new Vector3(x, 0, 2.5f);

        Assert.Equal(isFound, stage.ReCalculatePos(ref point, player, 0.5f, 0.5f, group));

        Assert.Equal(new Vector3(x, 0, 2.5f), point);
    }

    [Fact]
    public void A_building_is_played_where_its_whole_footprint_lies_on_the_grid()
    {
        Own.Row("basecard", 9001, like: 131, ("GroupId", One), ("AreaSizeX", 2), ("AreaSizeZ", 2));
        // All ground is free, so the edge of the grid alone forces the move. The straight
        // neighbour (3.5, 2.5) is passed over for a diagonal one.
        var (_, player) = Stage("..... ..... ..... ..... .....");
        Deal(player, 1, 9001);

        player.UseHandCard(1, new Vector3(4.5f, 0, 2.5f));

        Assert.Equal(["01" + "01000000" + "00006040" + "0000C03F"], SentAs(10005)); // 3.5, 1.5
    }

    [Theory]
    [InlineData(5, 5, true, true)] // the edge belongs to the area, but has no cell
    [InlineData(5.01f, 2, false, true)]
    [InlineData(-0.5f, 2, false, false)]
    [InlineData(1.5f, 0.5f, true, true)]
    [InlineData(float.NaN, 2, false, false)]
    public void The_area_ends_at_its_edges(float x, float z, bool isInside, bool isOccupied)
    {
        var (stage, _) = Stage(".#... ..... ..... ..... .....");
        var point = new Vector3(x, 0, z);

        // The two answers are independent: x -0.5 is outside and yet not occupied, while (1.5,
        // 0.5) is inside on the blocked cell of row 0, column 1.
        Assert.Equal((isInside, isOccupied), (stage.IsInPlayCardBounds(point), stage.IsPositionOccupied(point)));
    }

    [Fact]
    public void Scripts_get_the_moved_point_back()
    {
        // The result can be dropped, because the script reaches the same room through
        // Room.Current.
        Stage("##### ##### ##### ###.# #####");

        // A script gets the ref point as a second result after the bool, and the grid place as
        // row, then column.
        var answer = Lua($"""
            local room = Room.Current
            local isFound, point = room.StageConfig:ReCalculatePos(Vector3(2.5, 0, 2.5), room.LocalPlayer, 0.5, 0.5, {One})
            local row, column = room.StageConfig:WorldSpaceToPlayCardGridSpace(point)
            return tostring(isFound) .. row .. column .. tostring(room.StageConfig:IsPositionOccupied(row, column))
            """);

        Assert.Equal("true33false", answer.ToString());
    }

    private static (StageConfig, RoomPlayer) Stage(string ground, int localPlayer = 1)
    {
        var room = Create(Record(localPlayer: localPlayer));
        // The bounds take a centre and half sizes, hence 0 to 5 each way. In the grid true means
        // free, at index row * 5 + column.
        room.StageConfig!.stageAreaConfig = new StageAreaConfig
        {
            PlayCardBounds = new Bounds(new Vector3(2.5f, 0, 2.5f), new Vector3(2.5f, 0, 2.5f)),
            AreaGridMaxRow = 5,
            AreaGridMaxCol = 5,
            AreaGridSize = 1,
            BitAreaGrid = new BitGrid([.. ground.Replace(" ", "").Select(cell => cell == '.')]),
        };
        return (room.StageConfig, room.LocalPlayer!);
    }
}
