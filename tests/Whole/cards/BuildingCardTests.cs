/*
 * Sets up buildings against dummies and walking foes and checks the watchtower's aim, the
 * palisade's lifetime, the lighthouse's growing damage and the ruin of a base. The card tests run
 * in InBothLives, so a building that comes back from the pool must behave as it did the first
 * time.
 */
namespace Whole.Tests;

public sealed class BuildingCardTests : CardTest
{
    private const int Watchtower = 131, Lighthouse = 134, Base = 801;

    [Fact]
    public void The_watchtower_turns_on_its_plinth_and_shoots_whoever_is_near_enough() => InBothLives(() =>
    {
        // One dummy stands 6 m away and the other 10 m, so the second must stay unhurt even when
        // it is the only one left.
        var (near, far) = (Dummy(6, 0), Dummy(0, -10));
        var tower = (AgentBuilding)Play(Watchtower, 0, 0);
        var plinth = tower.BuildingBase!.Forward;

        Assert.Equal([Attack(Watchtower), Attack(Watchtower)], Losses(near, 2));
        // The near dummy stands towards +x, so the tower must face that way while the plinth keeps
        // its direction.
        Assert.True(tower.Forward.X > 0.99f);
        Assert.True(Vector3.Distance(plinth, tower.BuildingBase.Forward) < 0.01f);
        Kill(near);
        Battle.Run(4);
        Assert.Equal(0, Lost(far));
    });

    [Fact]
    public void The_palisade_holds_foes_up_until_its_time_is_over() => InBothLives(() =>
    {
        var wall = Play(Palisade, 0, 0);
        var foe = Spawn(Enemy, Pikeman, 0, -5);

        // Stops one second before the lifetime ends, when the foe coming from z = -5 must still be
        // held up.
        Battle.Run(TableTool.GetNpcData(Palisade)!.LifeCycle - 1);
        Assert.True(wall.IsAlive && Lost(wall) > 0 && foe.Position.Z < 0);
        Until(() => wall.AnimManager.IsPlaying("Suicide"), "its end", 4);
        Until(() => foe.Position.Z > 1, "that the foe goes on", 5);
    });

    [Fact]
    public void The_longer_the_lighthouse_shines_on_a_foe_the_more_it_hurts() => InBothLives(() =>
    {
        // With an attack of 100 the losses read as percentages: 15 more with each hit, up to 160.
        Own.Row("npcdata", Lighthouse, like: Lighthouse, ("AtkValue", 100));
        var foe = Dummy(0, -6);
        Play(Lighthouse, 0, 0);

        Assert.Equal([115, 130, 145, 160, 160], Losses(foe, 5));
    });

    [Fact]
    public void A_fallen_base_shows_its_ruin_alone()
    {
        var castle = Spawn(Enemy, Base, 0, -20);
        var (whole, ruin) = (castle.Node.Find("main")!, castle.Node.Find("ruin")!);
        Battle.Run(2);
        Assert.Equal((true, false), (whole.Active, ruin.Active));

        castle.Unit!.OnDestroy(DeathType.Default, -1, -1);
        Battle.Run(4);

        Assert.Equal((false, true), (whole.Active, ruin.ActiveInTree));
    }
}
