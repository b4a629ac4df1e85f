/*
 * Plays a battle with buildings in which a pikeman from Z 10 must pass Z -8, after which a
 * `KillUnit` message must be sent.
 */
namespace Whole.Tests;

public sealed class FirstBattleTests : WholeGame
{
    private const int Pikeman = 101;

    [Fact]
    public void A_pikeman_walks_to_the_enemys_tower_and_falls_there()
    {
        using var battle = TestBattle.Start(buildings: true);
        var pikeman = battle.Spawn(0, Pikeman, 0, 10);

        Until(() => pikeman.Position.Z < -8, "the march", 15);
        Until(() => battle.Sent.Exists(sent => sent.Id == KillUnit.Id), "his death", 15);
    }
}
