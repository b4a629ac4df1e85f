/*
 * Runs whole battles through TestBattle to check two things: the room's steps allocate no managed
 * memory once they are warm, and the same orders give the same messages byte for byte.
 */
namespace Whole.Tests;

public sealed class RoomLifeTests : WholeGame
{
    [Fact]
    public void An_idle_step_of_the_room_allocates_nothing()
    {
        using var battle = TestBattle.Start(buildings: true, cards: [132]);
        var computer = battle.Room.GetPlayer(1)!;
        // The hand card, the death of a unit 99 that does not exist and the birth at frame 30000
        // below give the steps waiting work to look through.
        computer.AddHandCard(new RoomCard { CardId = 1, ExcelId = 141, TableData = TableTool.GetBaseCardData(141) }, -1);
        computer.RecordDestroyUnit(new UnitDestroyData(99, DeathType.Default));
        for (var i = 0; i < 20; i++)
            battle.Add(i % 2, 132, i / 2 - 5, i % 2 == 0 ? 23 : -23);

        battle.Add(0, 132, 0, 0, record => record.BirthFrameNum = 30000);
        battle.Run(5);
        battle.NotesSent = false;
        // Steps once unmeasured, so that what is made on first use is not counted.
        Step(300);

        var before = GC.GetAllocatedBytesForCurrentThread();
        Step(300);

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        // The room alone, with its clock.
        static void Step(int count)
        {
            for (var step = 0; step < count; step++)
            {
                TsTime.Update();
                for (var tier = FPS_INTERVAL.FPS_INTERVAL_30; tier <= FPS_INTERVAL.FPS_INTERVAL_990; tier++)
                    Room.Update(tier);
            }
        }
    }

    [Fact]
    public void Three_battles_in_a_row_go_the_same_way()
    {
        var reports = new List<string>();
        // The second and third rounds start with the pools and static state that an earlier battle
        // has left.
        for (var i = 0; i < 3; i++)
        {
            using var battle = TestBattle.Start(buildings: true, cards: [101, 102, 103, 141]);
            for (var player = 0; player < 2; player++)
            {
                foreach (var row in new[] { 101, 102, 103 })
                    battle.Add(player, row, row - 102 + player * 0.3f, 3 - 7 * player);
            }

            battle.Run(4);
            battle.Cast(0, 141, 0, -2);
            battle.Run(16);

            // Without a death the reports might agree only because little happened.
            Assert.Contains(battle.Sent, message => message.Id == KillUnit.Id);
            reports.Add(string.Join('\n', battle.Sent.Select(message => $"{message.Id} {Convert.ToHexString(message.Body)}")));
        }

        Assert.Equal(reports[0], reports[1]);
        Assert.Equal(reports[0], reports[2]);
    }
}
