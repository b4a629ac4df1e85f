/*
 * Checks how TableTool joins, filters and sorts rows, and that its look-ups allocate nothing. Each
 * test fills the tables it needs through TestTables.Load, which sets columns that are not given to
 * 0, and mostly compares ids. Rows are loaded out of order, so a result shows whether a method
 * sorts or keeps the order of the table.
 */
using static Meridel.ENUM_TABLE_TYPE;

namespace Game.Tests;

public sealed class TableToolTests : IDisposable
{
    private readonly TestWorld _world = new();

    public void Dispose() => _world.Dispose();

    [Fact]
    public void A_skill_has_one_row_for_each_of_ten_levels()
    {
        // The ten numbers after the id are the sub rows of levels 1 to 10: level 1 names 50, level
        // 5 names 54 and level 10 names 59. Level 4 holds -1, and the other levels name rows that
        // are not loaded.
        TestTables.Load(ENUM_TABLE_SKILL, "5\t50\t51\t52\t-1\t54\t55\t56\t57\t58\t59");
        TestTables.Load(ENUM_TABLE_SKILL_SUB, "50", "54", "59");

        // Levels 0 and 11 lie just outside the range and must give null, not a neighbouring column
        // or an exception.
        int?[] found = [.. Enumerable.Range(0, 12).Select(level => TableTool.GetSkillDataSub(5, level)?.IDSkillSub)];

        Assert.Equal([null, 50, null, null, null, 54, null, null, null, null, 59, null], found);
        Assert.Null(TableTool.GetSkillDataSub(6, 1));
    }

    [Fact]
    public void Cards_come_by_cost_and_then_by_order()
    {
        // id, kind, rarity, cost ... order, open, rank
        static string Card(int id, int kind, int cost, int order, int open) =>
            $"{id}\t{kind}\t0\t{cost}{string.Concat(Enumerable.Repeat("\t0", 18))}\t{order}\t{open}\t0";
        TestTables.Load(ENUM_TABLE_BASE_CARD,
            Card(1, 0, 5, 1, 1), Card(2, 0, 3, 9, 1), Card(3, 0, 3, 2, 1), Card(4, 0, 1, 0, 2), Card(5, 4, 4, 0, 1));

        // Card 5 is of another kind and card 4 has 2 in its open column, so both are left out.
        // Cards 3 and 2 both cost 3 and are told apart by their order, 2 before 9.
        Assert.Equal([3, 2, 1], TableTool.GetOrderByBaseCardData(0).Select(card => card.IDCard));
        // This list takes every kind and open value: the costs are 1, 3, 3, 4 and 5.
        Assert.Equal([4, 3, 2, 5, 1], TableTool.GetAllBaseCardData().Select(card => card.IDCard));
    }

    [Fact]
    public void Lists_keep_the_order_of_the_table_or_sort()
    {
        TestTables.Load(ENUM_TABLE_STAGE, "9\t6", "2\t1", "4\t6");
        TestTables.Load(ENUM_TABLE_CAPTER_AWARD, "8\t2", "3\t1", "5\t2");
        TestTables.Load(ENUM_TABLE_LEVEL_AWARD, "7", "3");
        TestTables.Load(ENUM_TABLE_COMMANDER, "20", "10");
        TestTables.Load(ENUM_TABLE_TREASURE_CHEST, "4\t1", "2\t1", "3\t2");
        TestTables.Load(ENUM_TABLE_SIGNIN_AWARD, "6\t1\t2", "5\t1\t2");

        // Stages 9 and 4 have the type number 6 and come as they stand in the table, unsorted.
        Assert.Equal([9, 4], TableTool.GetStageIdType(StageType.Story));
        Assert.Empty(TableTool.GetStageIdType(StageType.Duel));
        Assert.Equal([8, 5], TableTool.GetCCapterAwardInfodById(2).Select(award => award.Id));
        Assert.Equal([3, 7], TableTool.GetAllLevelArard().Select(award => award.Level));
        Assert.Equal([10, 20], TableTool.GetAllCommanderData());
        Assert.Equal([2, 4], TableTool.GetTreasureChestDataByRank(1).Select(chest => chest.Id));
        // The arguments run against the columns: 2 is matched with the third column and 1 with the
        // second. Both rows fit, and the first in the table wins.
        Assert.Equal(6, TableTool.GetCSignInAwardByRandAndData(2, 1)!.SignId);
        Assert.Null(TableTool.GetCSignInAwardByRandAndData(1, 2));
    }

    [Fact]
    public void A_look_up_allocates_nothing()
    {
        TestTables.Load(ENUM_TABLE_NPC, "101", "102");
        TestTables.Load(ENUM_TABLE_SKILL, "101\t101");
        TestTables.Load(ENUM_TABLE_SKILL_SUB, "101");
        LookUp(); // the first calls are compiled

        // The counter covers this thread alone, so work on other threads does not disturb it.
        var before = GC.GetAllocatedBytesForCurrentThread();
        LookUp();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        static void LookUp()
        {
            for (var i = 0; i < 100; i++)
            {
                // A plain throw is used because an assertion might allocate and be counted.
                if (TableTool.GetNpcData(101 + i % 2) is null || TableTool.GetSkillDataSub(101, 1) is null)
                    throw new InvalidDataException();
                // The ids 0 to 99 are not in the table, so misses are measured as well as hits.
                if (TableTool.GetNpcData(i) is not null)
                    throw new InvalidDataException();
            }
        }
    }
}
