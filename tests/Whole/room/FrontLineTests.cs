/*
 * Checks the line up to which a player may place cards. Player 0 looks towards negative z and
 * player 1 is its mirror image; a selected card pushes the line forward by its BornRange, and
 * deselecting takes it back.
 */
namespace Whole.Tests;

public sealed class FrontLineTests : RoomTest
{
    [Theory]
    [InlineData(0, -1, 15, -10, 22)]
    [InlineData(1, 1, -15, 10, -22)]
    public void The_line_runs_from_before_the_own_base_to_before_the_enemys(int id, float way, float near, float far, float edge)
    {
        var player = Fight().GetPlayer(id)!;

        Assert.Equal((way, near, far), (player.EnemyDir, player.NearestFrontLinePosition, player.FarthestFrontLinePosition));
        // The space is the way between the two ends: from 15 to -10 makes 25.
        Assert.Equal((near, 25f, edge), (player.FrontLinePosition, player.FrontLineSpace, player.NearestPlayCardPosition));
    }

    [Fact]
    public void A_third_team_has_none()
    {
        Seat(3);
        var player = Create(Record(teams: [0, 1, 2]), RoomStatus.Fighting).GetPlayer(2)!;

        Frame(3);

        Assert.Equal((0f, 0f), (player.FrontLinePosition, player.EnemyDir));
    }

    /// <summary>
    /// Player 0 starts at 15 and the reach is subtracted: 15 - 3 = 12. Units stop at -10 (15 - 30
    /// would be -15), skills at -20 (15 - 40 would be -25), and a reach of 0 goes straight to that
    /// limit.
    /// </summary>
    [Theory]
    [InlineData(CardType.Human, 3, 12)]
    [InlineData(CardType.Human, 30, -10)]
    [InlineData(CardType.Human, 0, -10)]
    [InlineData(CardType.Skill, 30, -15)]
    [InlineData(CardType.Skill, 40, -20)]
    [InlineData(CardType.Skill, 0, -20)]
    public void A_card_adds_its_reach_while_it_is_selected(int type, float range, float line)
    {
        Own.Row("basecard", 9001, like: 101, ("CardType", type), ("BornRange", range));
        var player = Fight().LocalPlayer!;
        Deal(player, 1, 9001);

        player.SelectHandCard(1);
        Assert.Equal(line, player.FrontLinePosition);
        // The farthest play position is read only after some frames, while the front line above
        // has moved at once.
        Frame(3);
        Assert.Equal(line, player.FarthestPlayCardPosition);

        player.DeselectHandCard(1);
        Frame();
        Assert.Equal(15, player.FrontLinePosition);
    }
}
