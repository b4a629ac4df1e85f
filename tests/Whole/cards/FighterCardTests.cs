/*
 * Sends the walking cards against dummies and armed foes and checks their reach, damage, rhythm
 * and special tricks. Most tests run in InBothLives, so a state or timer that the toy keeps from
 * its first life shows up as a failure in the second. The card starts at the higher z and walks
 * towards -z, and the positions of the others decide whom it meets first and who stands within a
 * blast. Expected damage is mostly a multiple of Attack(card), so tuning the table does not break
 * the tests.
 */
namespace Whole.Tests;

/// <summary>The cards that walk and fight.</summary>
public sealed class FighterCardTests : CardTest
{
    /// <summary>
    /// Rows of npcdata, as Spawn and TableTool.GetNpcData take them.
    /// </summary>
    private const int Captain = 103, Piper = 104, Lancer = 105, Sapper = 107, Ram = 111, Catapult = 112, Tank = 113;
    private const int Boar = 122, Bear = 123, Fox = 124;
    private const int Frozen = 2, March = 12, Plating = 16; // states

    /// <summary>
    /// The last two values bound the distance in metres after the third blow, when the fighter has
    /// found its place.
    /// </summary>
    [Theory]
    [InlineData(Pikeman, 1, 2.2f)]
    [InlineData(Archer, 6, 7.4f)]
    [InlineData(Captain, 0.8f, 1.9f)]
    [InlineData(Hound, 0.6f, 1.8f)]
    [InlineData(Boar, 0.7f, 1.9f)]
    public void A_fighter_walks_into_reach_and_each_blow_takes_its_attack(int card, float nearest, float farthest) => InBothLives(() =>
    {
        var foe = Dummy(0, -4);
        var fighter = Play(card, 0, 6);

        Assert.Equal([Attack(card), Attack(card), Attack(card)], Losses(foe, 3));
        Assert.InRange(Distance(fighter, foe), nearest, farthest);
    });

    [Fact]
    public void Each_toy_hits_as_often_as_its_panel_says()
    {
        var foe = Dummy(0, -3);
        foreach (var card in TableTool.GetAllBaseCardData())
        {
            if (TableTool.GetNpcData(card.NpcId) is not { AtkSpeed: > 0 } unit)
                continue;

            // One attack of the tank lowers the dummy's hit points three times. Waiting for a
            // single loss would measure the gap between balls and not between attacks.
            var hits = unit.IDNPC == Tank ? 3 : 1; // in one attack
            var toy = Spawn(Home, unit.IDNPC, 0, 0);
            // The first attack is waited out, so birth and approach do not count. The time runs
            // from the last hit of one attack to the last hit of the next, which makes AtkSpeed a
            // number of seconds.
            Losses(foe, hits);
            var since = Clock.Now;
            Losses(foe, hits);

            Assert.Equal(unit.AtkSpeed, Clock.Now - since, tolerance: 0.02f);
            Kill(toy);
            Battle.Run(2);
        }
    }

    [Fact]
    public void The_captain_cheers_after_a_kill() => InBothLives(() =>
    {
        var foe = Dummy(0, 0);
        // With one hit point left, the first blow is the kill.
        foe.HP = 1;
        var captain = Play(Captain, 0, 2);

        Until(() => captain.AnimManager.IsPlaying("Cheer"), "the cheer", 6);

        Assert.False(foe.IsAlive);
        Until(() => captain.Position.Z < -2, "that he goes on", 6);
    });

    [Fact]
    public void The_ram_hits_buildings_three_times_as_hard() => InBothLives(() =>
    {
        // The foe stands in front of the wall, so the ram strikes it first at the plain attack and
        // turns to the wall only after the foe's death.
        var foe = Dummy(0, 0);
        var wall = Spawn(Enemy, Palisade, 0, -4);
        Play(Ram, 0, 3);

        Assert.Equal([Attack(Ram)], Losses(foe, 1));
        Kill(foe);
        Assert.Equal([3 * Attack(Ram)], Losses(wall, 1));
    });

    [Theory]
    [InlineData(Catapult, 4)]
    [InlineData(Catapult, 10)]
    [InlineData(Bear, 2)]
    public void Stone_and_paw_also_hit_who_stands_beside_the_target(int card, float distance) => InBothLives(() =>
    {
        // The second dummy is about 0.8 m from the target and the third about 3.6 m, so the blast
        // must reach the one and miss the other.
        var (target, beside, apart) = (Dummy(0, 0), Dummy(0.7f, -0.4f), Dummy(3, -2));
        Play(card, 0, distance);

        Losses(target, 1);
        Battle.Run(0.4f);

        Assert.Equal([Attack(card), Attack(card), 0], [Lost(target), Lost(beside), Lost(apart)]);
    });

    /// <summary>
    /// The wait in seconds ends after the attack has begun but before it lands, which the check for
    /// no loss confirms. In the second case the catapult dies as well, so the hit can only come
    /// from the stone already on its way.
    /// </summary>
    [Theory]
    [InlineData(Catapult, 9, 1.1f, false)]
    [InlineData(Catapult, 9, 1.1f, true)]
    [InlineData(Bear, 1.5f, 0.1f, false)]
    public void Stone_and_paw_hit_who_stands_beside_a_target_that_falls_before(int card, float distance, float wait, bool fallsToo) =>
        InBothLives(() =>
        {
            var (target, beside, apart) = (Dummy(0, 0), Dummy(0.7f, -0.4f), Dummy(3, -2));
            var toy = Play(card, 0, distance);
            Until(() => toy.AnimManager.IsPlaying("Attack"), "the shot", 5);
            Battle.Run(wait); // the stone is in the air
            Assert.Equal(0, Lost(target));
            Kill(target);
            if (fallsToo)
                Kill(toy);

            Losses(beside, 1, seconds: 1.2f);
            Battle.Run(0.4f);

            Assert.Equal([Attack(card), 0], [Lost(beside), Lost(apart)]);
        });

    [Fact]
    public void A_ball_flies_on_over_a_target_that_falls_before() => InBothLives(() =>
    {
        // The second dummy stands in the line of fire, 1.4 m behind the target.
        var (target, behind) = (Dummy(0, 0), Dummy(0, -1.4f));
        var tank = Play(Tank, 0, 5);
        Until(() => tank.AnimManager.IsPlaying("Attack"), "the shot", 5);
        Kill(target);

        Assert.Equal([Attack(Tank)], Losses(behind, 1, seconds: 2));
    });

    [Fact]
    public void The_piper_heals_and_hastens_the_friends_around_him() => InBothLives(() =>
    {
        var (near, far) = (Dummy(2, 0, Home), Dummy(-6, 0, Home));
        var foe = Dummy(0, -5);
        // At full health the healing would not show. The near friend at 2 m gains 50, the far one
        // at 6 m nothing.
        near.HP = far.HP = 1000;
        Play(Piper, 0, 0);

        Assert.Equal([Attack(Piper)], Losses(foe, 1));
        Until(() => near.IsHaveState(March), "the tune", 8);
        Battle.Run(0.6f);

        Assert.Equal((1050, 1000), (near.HP, far.HP));
        Assert.False(foe.IsHaveState(March));
    });

    [Fact]
    public void Blows_spoil_the_pipers_tune_but_not_his_fight() => InBothLives(() =>
    {
        // Hounds that hit for 1 interrupt the piper without killing him, and their many hit points
        // let them outlast all the notes.
        Own.Row("npcdata", 51, like: Hound, ("HPmax", 20_000), ("AtkValue", 1));
        var friend = Dummy(3, 0, Home);
        Play(Piper, 0, 0);
        Agent[] pack = [Spawn(Enemy, 51, 0, -1), Spawn(Enemy, 51, -1, 0), Spawn(Enemy, 51, 0, 1), Spawn(Enemy, 51, -1, -1)];

        // Eight notes take longer than the rest between two tunes.
        for (var notes = 1; notes <= 8; notes++)
        {
            // The piper may pick any of the four, so their losses are added up. After note 3 they
            // must come to at least three times his attack.
            Until(() => pack.Sum(Lost) >= notes * Attack(Piper), $"note {notes}", 4);
            Assert.False(friend.IsHaveState(March));
        }
    });

    [Fact]
    public void The_lancer_charges_for_double_damage_and_throws_his_foe_back() => InBothLives(() =>
    {
        var foe = Dummy(0, -6);
        // Leaves a run-up of 20 m, and the charge must begin while more than 4 m of it remain.
        var lancer = Play(Lancer, 0, 14);

        Until(() => lancer.AnimManager.IsPlaying("Charge"), "the charge", 12);
        Assert.True(Distance(lancer, foe) > 4);
        Assert.Equal([2 * Attack(Lancer)], Losses(foe, 1, seconds: 1));
        Battle.Run(0.6f);

        // The foe stood at z = -6, so it has been thrown back 1.5 to 2.3 m. The blow after that is
        // worth the plain attack again.
        Assert.InRange(foe.Position.Z, -8.3f, -7.5f);
        Assert.Equal([Attack(Lancer)], Losses(foe, 1));
    });

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_sappers_keg_goes_off_at_a_foe_or_when_he_is_killed_and_leaves_burns(bool isKilled) => InBothLives(() =>
    {
        var (first, second, friend) = (Dummy(0, 0), Dummy(1, 0), Dummy(-1, 1, Home));
        // When he is to be killed he starts 1.5 m from the first dummy, near enough for the keg to
        // reach it from where he falls.
        var sapper = Play(Sapper, 0, isKilled ? 1.5f : 6);
        if (isKilled)
            Kill(sapper);

        Assert.Equal([Attack(Sapper)], Losses(first, 1));
        Assert.False(sapper.IsAlive);
        Battle.Run(4);

        // On top of the blast come three burns of 20 each within the four seconds, and the friend
        // beside them takes neither.
        Assert.Equal([Attack(Sapper) + 3 * 20, Attack(Sapper) + 3 * 20, 0], [Lost(first), Lost(second), Lost(friend)]);
    });

    [Fact]
    public void The_tank_fires_a_fan_of_balls_that_pierce() => InBothLives(() =>
    {
        // 12 degrees to the side are 1.3 m at 6 m from the muzzle.
        Agent[] foes = [Dummy(0, 0), Dummy(0, -1.5f), Dummy(1.3f, -1), Dummy(-1.3f, -1), Dummy(3, 0)];
        Play(Tank, 0, 6);

        // The first hit only marks the time; a second later each ball has passed. The dummy 1.5 m
        // behind the first shows that balls pierce, and a loss of exactly one attack shows that
        // nobody is hit twice.
        Losses(foes[0], 1);
        Battle.Run(1);

        Assert.Equal([Attack(Tank), Attack(Tank), Attack(Tank), Attack(Tank), 0], foes.Select(Lost));
    });

    [Fact]
    public void The_tanks_plating_turns_eight_blows_and_humans_hurt_it_less() => InBothLives(() =>
    {
        // The archer's script counts its blows in G.blows, including those that take nothing. Its
        // attack of 100 makes the loss readable as a percentage.
        Own.Row("npcdata", 51, like: Archer, ("HPmax", 20_000), ("AtkValue", 100), ("ScriptFile", "counter"));
        Own.Script("Game.RoomUnit.counter", "function OnHit() G.blows = G.blows + 1 end");
        Lua("G.blows = 0");
        var tank = Play(Tank, 0, 3);
        Until(() => tank.IsBorned, "its birth");
        Assert.True(tank.IsHaveState(Plating));
        Spawn(Enemy, 51, 0, -2);

        // Eight blows are turned without a loss, so the first loss seen is the ninth blow, and it
        // takes 70 of 100.
        Assert.Equal([70], Losses(tank, 1));
        Assert.Equal(9, Lua("return G.blows").Read<int>());
    });

    [Fact]
    public void The_fox_is_unseen_until_its_first_bite_which_counts_most_and_bites_heal_it() => InBothLives(() =>
    {
        var foe = Dummy(0, -3);
        var fox = Play(Fox, 0, 8);
        Spawn(Enemy, 131, 5, -4); // a watchtower
        // Far below its maximum, so that healing has room. A shot from the tower before the bite
        // would spoil the sum checked below.
        fox.HP = 100;

        // Losses rounds to whole points, and two and a half times an odd attack ends in a half,
        // hence the tolerance.
        Assert.Equal(2.5f * Attack(Fox), Losses(foe, 1)[0], tolerance: 0.6f);
        // With an attack of 40 the first bite takes 100 and heals 40, so the fox would stand at
        // 140.
        Assert.Equal(100 + Attack(Fox), fox.HP, tolerance: 1); // two fifths of the bite
        Assert.Equal([Attack(Fox)], Losses(foe, 1));
        // Having bitten, the fox can be seen, and the tower must hit it within three seconds.
        Losses(fox, 1, seconds: 3);
    });

    [Fact]
    public void Who_freezes_the_fox_in_its_first_bite_sees_it() => InBothLives(() =>
    {
        var foe = Dummy(0, -3);
        var fox = Play(Fox, 0, 8);

        Losses(foe, 1);
        // Frozen right after the first bite lands. The fox must be visible at once, and its next
        // bite must not count extra again.
        fox.AddState(Frozen);
        Battle.Run(0.1f);
        Assert.False(fox.IsHaveStatus(StatusType.EffectSwitchStatusCannotBeSearch));

        Assert.Equal([Attack(Fox)], Losses(foe, 1));
    });

    [Fact]
    public void A_kill_of_the_fox_leaves_a_marble_that_a_friend_picks_up() => InBothLives(() =>
    {
        // Counted anew in each life, since the marble of the first life is still in the pack
        // during the second.
        var before = Marbles();
        var foe = Dummy(0, 0);
        foe.HP = 1;
        Play(Fox, 0, 4);

        Until(() => Scenes.First<SpdItem>() is not null, "the marble", 6);
        Until(() => Scenes.First<SpdItem>() is null, "that the fox runs over it", 4);

        Assert.Equal(before + 1, Marbles());
    });

    [Fact]
    public void In_a_replay_it_leaves_none()
    {
        var (fox, foe) = (Play(Fox, 0, 4), Dummy(0, 0));
        TestReplay.Pretend(true);
        try
        {
            // Calls the kill directly, so no fight is needed and only the pretended replay decides
            // about the marble.
            fox.OnKill(foe);
        }
        finally
        {
            // The pretence is reset even if OnKill throws, or later tests would run as replays.
            TestReplay.Pretend(false);
        }

        Battle.Run(0.5f);
        Assert.Null(Scenes.First<SpdItem>());
    }

    private static int Marbles() => ItemPanelMng.Panel(ItemPanelType.ItemPanelPack)!.ItemCountById(10001);
}
