/*
 * Checks whom a unit attacks: by its own search, by order of a script or the server, or by its
 * list of hate. Seeker units search for themselves and strike for just 1, so their foes last until
 * the test kills them. Dead units' objects are used again for new ones, and several tests make
 * sure that no target or hate crosses over. Tests that need a stage for two players set Battle
 * before the first Stand, which would otherwise start the default one.
 */
namespace Whole.Tests;

/// <summary>The search for a target, and hate.</summary>
public sealed class TargetTests : ShootingRange
{
    // Strikes for 1, as far as 8 m.
    private int Seeker => Npc(("IDNormalSkill1", Skill(101, ("AttackDistance", 8))), ("AtkValue", 1));

    /// <summary>
    /// Three units must be passed over: a friend at 1 m, a nearer foe hidden by effect 508, and a
    /// foe at 9 m, beyond the reach of 8. When near and far are dead, nobody is left to pick.
    /// </summary>
    [Fact]
    public void A_unit_picks_the_nearest_foe_that_it_can_see()
    {
        Stand(0, 1, 0);
        Stand(1, -2, 0).AddState(State("508:1"));
        var near = Stand(1, 0, 4);
        var far = Stand(1, 0, -6);
        Stand(1, 0, 9);
        var unit = Stand(0, 0, 0, Seeker);

        foreach (var expected in (Agent?[])[near, far, null])
        {
            Run(1.1f);
            Assert.Same(expected, unit.TargetManager.DesiredTarget);
            if (expected is not null)
                Kill(expected);
        }
    }

    /// <summary>
    /// A search range of 0 keeps the unit from finding the foe by itself, so a target after the
    /// rebirth could only be a leftover. The new unit stands on the same spot and must keep its
    /// full 1000.
    /// </summary>
    [Fact]
    public void A_target_that_a_script_gave_does_not_follow_its_object_into_the_next_life()
    {
        var foe = Stand(1, 0, 4);
        var unit = Stand(0, 0, 0, Seeker);
        unit.AttributeBasic.SearchRange = 0;
        unit.SetAttackData(-1, foe);

        var reborn = Recycle(foe, 1, 0, 4);
        Run(2);

        Assert.Equal((null, 1000), (unit.TargetManager.DesiredTarget, reborn.HP));
    }

    /// <summary>
    /// The friend at 1 m would serve too, but the unit itself is nearer still.
    /// </summary>
    [Fact]
    public void With_a_skill_for_friends_it_picks_itself()
    {
        Stand(0, 1, 0);
        var unit = Stand(0, 0, 0, Npc(("IDNormalSkill1", Skill(101, ("CanUseToFriend", true)))));

        Assert.Same(unit, unit.TargetManager.FindTarget());
    }

    /// <summary>
    /// Told are changes of a unit of player 0 on the stage for two players; neither the other
    /// player's units nor a battle against the computer send anything.
    /// </summary>
    [Theory]
    [InlineData(TestBattle.TwoPlayers, 0, true)]
    [InlineData(TestBattle.TwoPlayers, 1, false)]
    [InlineData(TestBattle.AgainstComputer, 0, false)]
    public void Between_people_each_change_of_an_own_units_target_is_told(int stage, int player, bool isTold)
    {
        Battle = TestBattle.Start(stage: stage);
        var foe = Stand(1 - player, 0, 4);
        Stand(player, 0, 0, Seeker);

        Run(2);
        Kill(foe);
        Run(2);

        // Unit 5 of player 0 takes unit 4 of player 1, then nobody.
        string[] expected = isTold ? ["00" + "05000000" + "01" + "04000000", "00" + "05000000" + "00" + "00000000"] : [];
        // Bodies are compared byte for byte as hex; the ids take four bytes, lowest first, so
        // 05000000 is 5.
        Assert.Equal(expected, Battle.Sent.Where(message => message.Id == 10004).Select(message => Convert.ToHexString(message.Body)));
    }

    /// <summary>
    /// In a replay the request still sets the target but sends nothing. The second request names
    /// the target already set and is sent all the same.
    /// </summary>
    [Fact]
    public void A_replay_tells_no_change_of_target()
    {
        Battle = TestBattle.Start(stage: TestBattle.TwoPlayers);
        var foe = Stand(1, 0, 4);
        var targets = Stand(0, 0, 0).TargetManager;

        TestReplay.Pretend(true);
        targets.RequestSetDesiredTarget(foe);
        TestReplay.Pretend(false);
        Assert.Same(foe, targets.DesiredTarget);
        Assert.DoesNotContain(Battle.Sent, message => message.Id == 10004);

        targets.RequestSetDesiredTarget(foe);
        Assert.Single(Battle.Sent, message => message.Id == 10004);
    }

    [Fact]
    public void The_unit_of_another_person_keeps_the_target_that_the_server_named_while_it_lives()
    {
        Battle = TestBattle.Start(stage: TestBattle.TwoPlayers);
        var near = Stand(0, 0, 2);
        var far = Stand(0, 0, 6);
        // Stored before the unit exists, under the id it will get: ids run on by one, so the next
        // unit after far has far's id plus 1. No other unit may be spawned in between.
        Battle.Room.GetPlayer(1)!.SetCacherServerTarget(far.UnitId + 1, 0, far.UnitId);

        var unit = Stand(1, 0, 0, Seeker);
        Run(2);
        Assert.Same(far, unit.TargetManager.DesiredTarget);

        // With the named target dead the unit searches again and finds the one at 2 m, which it
        // had passed over until now.
        Kill(far);
        Run(1.1f);
        Assert.Same(near, unit.TargetManager.DesiredTarget);
    }

    [Fact]
    public void The_target_that_the_server_named_is_forgotten_with_the_life()
    {
        Battle = TestBattle.Start(stage: TestBattle.TwoPlayers);
        var near = Stand(0, 0, 2);
        var far = Stand(0, 0, 6);
        var unit = Stand(1, 0, 0, Seeker);
        // Without this order it would take near, so near after the rebirth shows that the order is
        // gone.
        unit.TargetManager.SetDesiredTargetFromGS(far);

        Recycle(unit, 1, 0, 0);
        Run(1.1f);
        Assert.Same(near, unit.TargetManager.DesiredTarget);
    }

    /// <summary>
    /// The foes stand at 4, 2 and 6 m, so their squared distances are 16, 4 and 36. A reach of 20
    /// drops the third, and the second wins with 2; a reach of 1 drops all. Hate of 0 or less
    /// chooses nobody, and the null then gives the index -1.
    /// </summary>
    [Theory]
    [InlineData(1, 2, 3, 100, 2)]
    [InlineData(3, 3, 3, 100, 1)] // of equals the nearest
    [InlineData(1, 2, 3, 20, 1)]
    [InlineData(1, 2, 3, 1, -1)]
    [InlineData(0, -1, 0, 100, -1)]
    public void The_most_hated_unit_in_reach_is_chosen(float first, float second, float third, float sqrReach, int expected)
    {
        var unit = Stand(0, 0, 0);
        Agent[] foes = [Stand(1, 0, 4), Stand(1, 0, 2), Stand(1, 0, 6)];

        foreach (var (foe, hate) in foes.Zip([first, second, third]))
        {
            unit.FirstAddHateIntoRange(foe, hate);
            unit.FirstAddHateIntoRange(foe, 50); // changes nothing
        }

        Assert.Equal(expected, Array.IndexOf(foes, unit.GetTargetFromHateListByDis(sqrReach)));
    }

    /// <summary>
    /// Hate of 5 is passed on, 4.9 is not, and the friend receives it as 1, not as 5. After the
    /// friend has cleared its list, a second call brings nothing back.
    /// </summary>
    [Fact]
    public void Strong_hate_is_passed_on_once()
    {
        var (unit, friend) = (Stand(0, 0, 0), Stand(0, 2, 0));
        var (disliked, hated) = (Stand(1, 0, 4), Stand(1, 0, 6));
        unit.FirstAddHateIntoRange(disliked, 4.9f);
        unit.FirstAddHateIntoRange(hated, 5);

        // The weaker hate was added first, so the order checked below comes from this sort.
        unit.ReHateSort();
        unit.SetPullHate([friend]);

        Assert.Equal([hated, disliked], unit.HateList.HateList.Select(entry => entry.agent));
        Assert.Equal([(hated, 1f)], friend.HateList.HateList.Select(entry => (entry.agent, entry.fValue)));
        friend.ClearHate();
        unit.SetPullHate([friend]);
        Assert.True(friend.IsHateEmpty());
    }

    /// <summary>
    /// Both directions are checked: the unit's hate for the foe and the foe's own list. The object
    /// returns on the unit's side, and new hate for it must be accepted again.
    /// </summary>
    [Fact]
    public void Hate_does_not_follow_an_object_into_its_next_life()
    {
        var unit = Stand(0, 0, 0);
        var foe = Stand(1, 0, 4);
        unit.FirstAddHateIntoRange(foe, 9);
        foe.FirstAddHateIntoRange(unit, 9);

        var reborn = Recycle(foe, 0, 0, 4);

        Assert.Equal((null, true), (unit.GetTargetFromHateList(), reborn.IsHateEmpty()));
        unit.FirstAddHateIntoRange(reborn, 1);
        Assert.Same(reborn, unit.GetTargetFromHateList());
    }
}
