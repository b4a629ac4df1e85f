/*
 * Tests where hirelings stand around their master and how they catch up with him. Hire links a
 * unit to its master and has its place in the formation assigned; Place asks for that place in
 * world coordinates. The last test plays the same through real walking, with a goose girl and her
 * geese.
 */
using static Meridel.AgentActionGoTo;

namespace Whole.Tests;

// Formations: one at (0, 6); two at (-4, 5), (4, 5); three at (-5, 5), (5, 5), (0, 8). A goose takes a quarter of that.
public sealed class HirelingTests : UnitsOnMeadow
{
    [Fact]
    public void Hirelings_stand_behind_their_master_and_close_ranks_when_one_dies()
    {
        var master = Standing(0, Pikeman, 0, 4);
        master.Node.Angles = new Vector3(0, 90, 0);
        var hirelings = new[] { Hire(master, Pikeman, -3), Hire(master, Pikeman, -5), Hire(master, Tank, -7) };
        // The master looks along +x, so behind him is -x. A quarter of (-5, 5) puts the first 1.25
        // back and 1.25 aside, at z = 4 - 1.25; half of (0, 8) puts the tank 4 back.
        AssertAt(-1.25f, 2.75f, Place(hirelings[0]));
        AssertAt(-4, 4, Place(hirelings[2])); // a tank takes half

        Hit(hirelings[0], 300);

        AssertAt(-1.25f, 3, Place(hirelings[1]));
        AssertAt(-2.5f, 6, Place(hirelings[2]));
    }

    [Fact]
    public void The_farther_from_its_place_the_faster_a_hireling_follows()
    {
        var master = Standing(0, Pikeman, 0, 4);
        master.Node.Rotation = Quaternion.Identity;
        var hireling = Hire(master, Pikeman, -3); // its place is (0, 2.5)

        (float Away, bool IsFighting, EFollwType? Pace)[] cases =
        [
            (1.4f, false, null), (1.5f, false, EFollwType.Speeddown), (5, false, EFollwType.Goto), (5.1f, false, EFollwType.Speedup),
            (7.9f, true, null), (8, true, EFollwType.Speedup), (45, false, EFollwType.Speedup), (50, false, null),
        ];
        // A null pace means that DealFollowType gives false. The cases sit on both sides of each
        // limit: 1.5 and 5 m at peace, 8 m in a fight, and 50 m, where it no longer walks.
        foreach (var (away, isFighting, pace) in cases)
        {
            hireling.Position = new Vector3(away, 0, 2.5f);
            hireling.WorldState.SetWsProperty(PropKey.AttackTarget, isFighting);
            Assert.Equal(pace, Hireling.DealFollowType(hireling) ? hireling.BlackBoard.FollowType : null);
        }

        // No frame has run since the last case put it 50 m away, so DealFollowType itself has set
        // it on its place.
        AssertAt(0, 2.5f, hireling.Position);
    }

    [Fact]
    public void Geese_keep_up_with_their_mistress_in_each_of_their_lives()
    {
        for (var life = 1; life <= 2; life++)
        {
            var girl = Battle.Spawn(0, GooseGirl, 0, 14);
            // Written before the geese are spawned, and relies on their getting the three ids that
            // follow the girl's.
            Own.Run($"for goose = 1, 3 do G.battle.creators[0][{girl.UnitId} + goose] = {girl.UnitId} end");
            var geese = Enumerable.Range(-1, 3).Select(x => Battle.Spawn(0, Goose, x, 16)).ToList();

            Run(10);

            Assert.True(girl.Position.Z < 0);
            // She walks towards -z, so a larger z is behind her.
            Assert.All(geese, goose => Assert.InRange(goose.Position.Z - girl.Position.Z, 0.5f, 6));
            geese.ForEach(goose => Hit(goose, goose.HP));
            Bury(girl);
            Run(1);
        }
    }

    private Agent Hire(Agent master, int npcId, float z)
    {
        var hireling = Standing(0, npcId, 5, z);
        hireling.Master = master;
        // The master has to be set first, as the formation is reckoned from him.
        Hireling.RestHirelingPos(hireling, Del: false);
        return hireling;
    }

    private static Vector3 Place(Agent hireling)
    {
        var place = Vector3.Zero;
        Hireling.GenerateSentryPos(hireling, ref place);
        return place;
    }
}
