/*
 * Tests the unit's body: the ground a building takes, the pushes between bodies, forced moves such
 * as pulls and knockbacks, and the loose parts of a tower. Units are set into place directly,
 * often overlapping, and then some steps run or the result is asked for at once. Expected
 * positions follow from radii, a step of 0.1 m and the given distances.
 */
namespace Whole.Tests;

public sealed class UnitBodyTests : UnitsOnMeadow
{
    // The drop grid begins at (-8, -22) and has 33 columns of half a metre. A palisade is 3 by 0.8 m.
    [Theory]
    [InlineData(0.1f, 13, 19)]
    [InlineData(7.6f, 28, 32)]
    [InlineData(-7.6f, 0, 3)]
    public void A_building_blocks_card_drops_on_its_own_cells_until_it_dies(float x, int firstColumn, int lastColumn)
    {
        var grid = Battle.Room.StageConfig!.AreaGridData!;
        var free = Cells(grid);

        var wall = Battle.Spawn(0, Palisade, x, 10);
        var columns = Enumerable.Range(firstColumn, lastColumn - firstColumn + 1);
        // Cells are numbered row by row, 33 to a row. At z = 10 the wall covers 9.6 to 10.4, which
        // is rows 63 and 64; at x = 0.1 it covers -1.4 to 1.6, columns 13 to 19. At 7.6 and -7.6
        // it sticks out over the edge and is cut off at column 32 or 0.
        Assert.Equal(columns.Select(c => 63 * 33 + c).Concat(columns.Select(c => 64 * 33 + c)), free.Except(Cells(grid)));

        Hit(wall, wall.MaxHP);
        Assert.Equal(free, Cells(grid));
    }

    [Fact]
    public void Soldiers_push_each_other_apart_and_a_building_stands_firm()
    {
        var left = Standing(0, Pikeman, -3, 4);
        var right = Standing(1, Pikeman, 3, 4);
        var wall = Standing(0, Palisade, 0, 10);
        var walled = Standing(0, Pikeman, 0, 14);
        left.Position = new Vector3(-0.1f, 0, 4);
        right.Position = new Vector3(0.1f, 0.02f, 4);
        walled.Position = new Vector3(0, 0, 10.5f);

        Run(1);

        // 0.1 m a step, until the 0.7 m of two radii and the 0.75 m of wall and radius are passed.
        AssertAt(-0.4f, 4, left.Position);
        // Both give way, so their distance grows from 0.2 through 0.4 and 0.6 to 0.8, the first
        // value beyond 0.7. The one at the wall moves alone: 10.7 is still too close, 10.8 is not.
        AssertAt(0.4f, 4, right.Position);
        Assert.Equal(0.02f, right.Position.Y, 0.0001f);
        AssertAt(0, 10.8f, walled.Position);
        AssertAt(0, 10, wall.Position);
    }

    [Fact]
    public void Pushes_add_up_to_one_short_move_without_those_of_the_dead()
    {
        var unit = Standing(0, Pikeman, 0, 4);
        var others = new[] { Standing(0, Pikeman, 3, 4), Standing(0, Pikeman, -3, 4), Standing(0, Pikeman, 0, 8) };
        unit.AddExtrude(others[0], new Vector3(3, 0, 0));
        // A second push from the same unit does not count; the first stands.
        unit.AddExtrude(others[0], new Vector3(-50, 0, 0));
        unit.AddExtrude(others[1], new Vector3(0, 0, 4));
        unit.AddExtrude(others[2], new Vector3(0, 0, -50));
        // He dies after his push was added, so the dead must be sorted out when the sum is made.
        Hit(others[2], 300);

        // (3, 4) has length 5 and is shortened to 0.1, which gives (0.06, 0.08). Asking uses the
        // pushes up, so the next answer is zero.
        AssertAt(0.06f, 0.08f, unit.CalculateExtrude(), within: 0.0001f);
        Assert.Equal(Vector3.Zero, unit.CalculateExtrude());
    }

    [Theory]
    [InlineData(true, 2, 2)]
    [InlineData(false, 2, 2)]
    [InlineData(false, 9, 3)]
    public void A_pull_beats_a_knockback_of_the_same_step_and_ends_at_its_pivot(bool pullFirst, float distance, float endX)
    {
        var unit = Standing(0, Pikeman, 0, 4);
        Frame(3);
        Action pull = () => unit.SetPullData("Injury", 0.3f, distance, new Vector3(3, 0, 4));
        // The blow comes from z = 5 and would drive the unit along z, so an end at z = 4 shows
        // that it had no effect. The pull of 9 m stops at the pivot, 3 m away.
        Action knock = () => unit.SetKnockbackData("Injury", 0.3f, 2, new Vector3(0, 0, 5));

        (pullFirst ? pull + knock : knock + pull)();
        Run(1);

        AssertAt(endX, 4, unit.Position);
    }

    [Fact]
    public void Nothing_moves_a_unit_that_is_being_born_or_a_building()
    {
        var wall = Standing(0, Palisade, 0, 10);
        var unit = Battle.Spawn(0, Pikeman, 0, 4);
        // Keeps it from walking off by itself, which would look like a knockback.
        unit.BlackBoard.Destination = Vector3.Zero;
        Until(() => unit.IsVisible, "the start of the birth");

        unit.SetKnockbackData("Injury", 0.3f, 2, Vector3.Zero);
        wall.SetPullData("Injury", 0.3f, 2, Vector3.Zero);
        wall.AddChargeData("Run", 0.3f, 2);
        Run(2);

        AssertAt(0, 4, unit.Position);
        AssertAt(0, 10, wall.Position);
    }

    [Fact]
    public void A_tower_turns_on_its_plinth_and_has_its_parts_in_place_in_its_next_life()
    {
        var template = Battle.Spawn(0, Watchtower, 5, 5).Node.Clone();
        // Inactive, so that the clone can be given its rotation before it wakes with its parts.
        template.Active = false;
        var parts = template.Get<AgentBuilding>()!;
        parts._buildingFence = new Node("Fence", template) { LocalPosition = new Vector3(1, 0, 0) };
        var tower = template.Clone().Get<AgentBuilding>()!;
        tower.Node.Rotation = Quaternion.Identity;
        tower.Node.Active = true;
        tower.HP = 1;

        tower.Rotation = Quaternion.CreateFromYawPitchRoll(MathF.PI / 2, 0, 0);
        // A quarter turn carries the fence from (1, 0) to (0, -1) beside the tower at (5, 5).
        AssertAt(5, 4, tower.BuildingFence!.Position);
        tower.BreakChildObj();
        var plinth = tower.BuildingBase!.Rotation;
        tower.Rotation = Quaternion.Identity;
        // Once broken off, fence and base no longer follow the tower's rotation.
        AssertAt(5, 4, tower.BuildingFence.Position);
        Assert.Equal(plinth, tower.BuildingBase.Rotation);

        tower.CompChildObj();
        // Switching off and on stands for the next life: the fence is back at 5 + 1, and the base
        // hangs on the tower again.
        tower.Enabled = false;
        tower.Enabled = true;
        AssertAt(6, 5, tower.BuildingFence.Position);
        Assert.Same(tower.Node, tower.BuildingBase.Parent);
        tower.Node.DestroyNow();
    }

    private static List<int> Cells(BitGrid grid) => [.. Enumerable.Range(0, grid.Length).Where(cell => grid[cell])];
}
